/*
 * Drives BattlepassesManager through a test client that is connected to a server in the same
 * process. Some tests let the server's own battle pass service keep the player's state, while
 * others fix the login reply with `Answer` and send pushes by hand. The config is put into the
 * client's assets and takes effect for the manager with `LoadAssets`, so tests choose whether
 * config or state comes first. `Seen` condenses the active battle pass into a short text. Results
 * that arrive by push are awaited with `WaitFor`, while those that must be there when a call
 * returns are compared at once.
 */
#include "pursuits/battlepasses/BattlepassesManager.h"

#include "base/Files.h"
#include "base/TestFolder.h"
#include "base/Text.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/objectives/ObjectivesManager.h"
#include "economy/testing/EconomyTest.h"
#include "localserver/BattlepassesService.h"
#include "localserver/BrokerageService.h"
#include "localserver/ObjectivesService.h"
#include "localserver/PackConfig.h"
#include "localserver/bulletins.pb.h"
#include "localserver/pursuits.pb.h"
#include "messaging/services/bulletin/common/v1/bulletin.pb.h"
#include "platform/notifications/NotificationsManager.h"
#include "pursuits/assets/battlepasses/client/battlepasses.pb.h"
#include "pursuits/services/battlepasses/common/v1/battlepasses.pb.h"
#include "pursuits/services/battlepasses/game/v1/battlepasses.methods.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/objectives/client/objectives.pb.h"
#include "zek/assets/objectives/common/objectives.pb.h"

namespace pursuits {
namespace {

using platform::Parse;
using services::battlepasses::game::v1::GetActiveBattlepassRequest;
using services::battlepasses::game::v1::GetActiveBattlepassResponse;
using StateMessage = services::battlepasses::common::v1::Battlepass;

class BattlepassesManagerTest : public economy::EconomyTest {
protected:
    BattlepassesManagerTest()
        : EconomyTest({platform::CreateManager<economy::objectives::ObjectivesManager>,
                       platform::CreateManager<BattlepassesManager>}) {}

    /// Adds a season of three levels that need 10 XP each, with a coin on each track.
    void PutSeason(const std::string& id, const std::string& more = "") {
        // The curve has only the constant `e`, so each level costs the same 10 XP. `more` is
        // appended in the same text format and can set further fields of the season.
        std::string text =
            "i_d: '" + id + "' max_level: 3 level_curve {segments {polynomial {e: 10}}} " + more;
        // Three levels with one coin on each of two tracks make 6 coins for a player who claims
        // everything.
        const std::string coin = "{rewards {entries {type: 'rss' i_d: 'coin' quantity: '1'}}} ";
        for (const char* level : {"1", "2", "3"}) {
            text += std::string(" levels {level: ") + level + " free_reward " + coin +
                    "premium_reward " + coin + "}";
        }
        client.Assets.Put("battlepasses", id, Parse<BattlepassWithState::Asset>(text));
    }
    /// Writes a season with a coin at the first level to the folder, and adds it.
    void PutSeasonOfTwoHours(const base::TestFolder& folder) {
        // Only level 1 has a reward, and only on the free track. A player who reaches level 2
        // therefore shows `f1` but no `f2`, unlike with `PutSeason`.
        const auto config = localserver::ReadConfig(R"({
            "pursuits.assets.battlepasses.client.Battlepass": {"spring": {
                "max_level": 3,
                "level_curve": {"segments": [{"polynomial": {"e": 10}}]},
                "levels": [{"level": 1, "free_reward": {"rewards": {
                    "entries": [{"type": "rss", "i_d": "coin", "quantity": "1"}]}}}]}}
        })");
        base::WriteFile(folder / "battlepasses@2h.chunk", config.SerializeAsString());
        // The folder is read during this call, so callers may pass a temporary one. A test that
        // loads the season a second time has to keep the folder itself.
        client.Assets.Load(folder / "");
    }
    /// Adds an objective of the season for 12 XP and 5 gems.
    void PutSeasonObjective(const std::string& more = "") {
        // The category is active immediately, so the objective can be won without a further step.
        // Its 12 XP lift a new player to level 2 with 2 XP left over.
        client.Assets.Put("objectives", "season",
                          Parse<zek::assets::objectives::client::Category>(
                              "name: 'season' activation {mode: ACTIVATION_MODE_IMMEDIATE}"));
        client.Assets.Put("objectives", "win",
                          Parse<zek::assets::objectives::common::Objective>(
                              "category: 'season' name: 'win' active: true objective_type: 'win' "
                              "rewards {entries {type: 'bpx' i_d: 'spring' quantity: '12'} "
                              "entries {type: 'rss' i_d: 'gem' quantity: '5'}} " +
                              more));
    }
    /// Counts a victory of the player.
    void Win() {
        // This changes the player directly on the server, without a request from the client. The
        // predicate accepts everything, so no objective of the type `win` is filtered out.
        client.Server.Players.Run(client.Id, [this](localserver::Player& player) {
            client.Server.Get<localserver::ObjectivesService>().Count(
                player, "win", [](const auto&) { return true; });
        });
    }
    // Waits for the manager's own login too, so the state from the reply is already applied when
    // this returns and `Seen` can be compared without waiting.
    void Login() {
        EconomyTest::Login();
        battlepasses.OnLogin().Get();
    }
    // Replaces the server's reply to the login request with a fixed one. An empty text gives a
    // reply without a battle pass.
    void Answer(const std::string& text) {
        client.Server.Handle(
            services::battlepasses::game::v1::BattlepassesServiceMethods::GetActiveBattlepass,
            [reply = Parse<GetActiveBattlepassResponse>(text)](const auto&, localserver::Call&) {
                return reply;
            });
    }

    /// Returns the level, the XP, whether the premium track is unlocked, and the unclaimed levels
    /// of both tracks.
    std::string Seen() const {
        const auto active = battlepasses.ActiveBattlepass();
        if (!active) return "none";
        // For example, level 2 with 4 of 10 XP, premium, the free reward of level 2 and both
        // premium rewards open reads `2 4/10 premium f2 p1 p2`. At the last level there is no XP
        // left to collect, which reads `0/0`.
        std::string text = std::to_string(active->Progress().Level) + " " +
                           std::to_string(active->Progress().XP) + "/" +
                           std::to_string(active->LevelXPTotal()) +
                           (active->PremiumUnlocked() ? " premium" : "");
        for (const uint32_t level : active->UnclaimedLevels().FreeLevels) {
            text += " f" + std::to_string(level);
        }
        for (const uint32_t level : active->UnclaimedLevels().PremiumLevels) {
            text += " p" + std::to_string(level);
        }
        return text;
    }

    // Initialized after the base class, whose constructor gets the list of managers to create.
    BattlepassesManager& battlepasses = client.Get<BattlepassesManager>();
};

TEST_F(BattlepassesManagerTest, APlayerLevelsUpUnlocksAndClaims) {
    client.Server.Get<localserver::BattlepassesService>();
    PutSeason("spring");
    client.LoadAssets();
    Login();
    EXPECT_EQ(Seen(), "1 0/10 f1");
    // Of the 14 XP, 10 complete level 1 and 4 count towards level 2. Reaching level 2 opens its
    // free reward.
    Give("bpx", "spring", 14);
    WaitFor([&] { return Seen() == "2 4/10 f1 f2"; });
    battlepasses.ClaimRewardsAtLevel("spring", 1).Get();
    WaitFor([&] { return Seen() == "2 4/10 f2"; });
    // The premium track opens for all levels reached so far, including level 1, whose free reward
    // is already claimed.
    Give("bpp", "spring", 1);
    WaitFor([&] { return Seen() == "2 4/10 premium f2 p1 p2"; });
    // A level with rewards on both tracks is listed once, and the free track comes first: `f2 p1
    // p2` becomes 2, 1.
    EXPECT_EQ(battlepasses.ActiveBattlepass()->UnclaimedLevels().Levels(),
              (std::vector<uint32_t>{2, 1}));
    // Five more levels would lead to 7, but the season ends at level 3. The 4 XP towards the next
    // level disappear as well.
    battlepasses.DebugAddLevels(5).Get();
    WaitFor([&] { return Seen() == "3 0/0 premium f2 f3 p1 p2 p3"; });
    // Five coins come from this claim and one from the earlier claim at level 1.
    battlepasses.ClaimAllRewards("spring").Get();
    WaitFor([&] { return Seen() == "3 0/0 premium" && ResourceQuantity("coin") == 6; });

    // The claims are stored as functions, so that each starts inside the `try` block below. The
    // last case has nothing to claim either, yet reports the wrong id, which shows that the id is
    // checked before the rewards.
    const std::pair<std::function<base::Task<economy::ExchangeResultPtr>()>, const char*>
        refused[] = {
            {[&] { return battlepasses.ClaimAllRewards("spring"); },
             "No rewards to claim for battlepass ."},
            {[&] { return battlepasses.ClaimRewards("spring", {}, {}); },
             "No rewards to claim for battlepass spring."},
            {[&] { return battlepasses.ClaimRewardsAtLevel("spring", 2); },
             "No rewards to claim at level 2 for battlepass spring."},
            {[&] { return battlepasses.ClaimAllRewards("autumn"); },
             "Battlepass ID mismatch: expected spring, got autumn"},
        };
    for (const auto& [claim, message] : refused) {
        try {
            claim().Get();
            // Reached only if the claim succeeds. The handler catches the common base class,
            // because the cases throw different exception types.
            ADD_FAILURE() << message;
        } catch (const platform::CustomException& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
    // The reset state must be there as soon as the task completes, so this doesn't wait for a
    // push.
    battlepasses.DebugReset().Get();
    EXPECT_EQ(Seen(), "1 0/10 f1");
}

TEST_F(BattlepassesManagerTest, ARepeatedSeasonStartsFromScratch) {
    const base::TestFolder folder;
    PutSeasonOfTwoHours(folder);
    client.Server.Get<localserver::BattlepassesService>();
    client.LoadAssets();
    Login();
    Give("bpx", "spring", 14);
    WaitFor([&] { return Seen() == "2 4/10 f1"; });
    // Another login during the same run of the season must keep the progress.
    battlepasses.OnLogin().Get();
    EXPECT_EQ(Seen(), "2 4/10 f1");

    // From here on the server's clock stands still at this time, three hours ahead, when the first
    // run is over.
    const auto later = client.Server.Now() + std::chrono::hours(3);
    client.Server.SetClock([later] { return later; });
    client.Assets.Load(folder / "");  // as after a restart of the server
    battlepasses.OnLogin().Get();
    WaitFor([&] { return Seen() == "1 0/10 f1"; });
    // The first run left the coin of level 1 unclaimed. It must arrive as one mail with one entry,
    // since level 2 had no reward.
    client.Server.Players.Run(client.Id, [](localserver::Player& player) {
        const auto& mails = player.State<localserver::SavedBulletins>().bulletins();
        ASSERT_EQ(mails.size(), 1);
        EXPECT_EQ(mails[0].definition().rewards().entries_size(), 1)
            << "contains the unclaimed rewards";
    });
}

TEST_F(BattlepassesManagerTest, ASeasonStartsOverWhileThePlayerIsLoggedIn) {
    PutSeasonOfTwoHours({});
    client.Server.Get<localserver::BattlepassesService>();
    client.LoadAssets();
    client.Clock.Advance(std::chrono::minutes(90));
    Login();
    // The second round shows that a season which has already started over can do so again. There
    // is no new login in between, so the fresh state has to reach the client by itself.
    for (int season = 0; season < 2; ++season) {
        Give("bpx", "spring", 14);
        WaitFor([&] { return Seen() == "2 4/10 f1"; });
        client.Clock.Advance(std::chrono::hours(2));
        client.LoadAssets();
        WaitFor([&] { return Seen() == "1 0/10 f1"; });
    }
}

TEST_F(BattlepassesManagerTest, ASeasonAlsoStartsOverForPlayersWhoLogInDuringTheBreak) {
    PutSeasonOfTwoHours({});
    client.Server.Get<localserver::BattlepassesService>();
    client.LoadAssets();
    Give("bpx", "spring", 14);
    // Calling the mutable accessor is enough to create the field with default values.
    client.Server.Players.Run(client.Id, [](localserver::Player& player) {
        player.State<localserver::SavedSeason>().mutable_ends_at();  // was last here long ago
    });
    // Another player logs in while the season is running, whereas the tested player logs in only
    // during the break.
    platform::TestPlayer other(client.Server, "other",
                               {platform::CreateManager<platform::NotificationsManager>,
                                platform::CreateManager<BattlepassesManager>});
    other.Get<BattlepassesManager>().OnLogin().Get();

    // After 150 minutes the season of two hours is over and the next one hasn't begun. One hour
    // later it is running again, and the 14 XP from before must not carry over.
    client.Clock.Advance(std::chrono::minutes(150));
    client.LoadAssets();
    Login();
    EXPECT_EQ(Seen(), "none");
    client.Clock.Advance(std::chrono::hours(1));
    client.LoadAssets();
    WaitFor([&] { return Seen() == "1 0/10 f1"; });
}

TEST_F(BattlepassesManagerTest, XPGainedBetweenSeasonsCountsForTheNextOne) {
    PutSeasonOfTwoHours({});
    client.Server.Get<localserver::BattlepassesService>();
    client.LoadAssets();
    Login();
    client.Clock.Advance(std::chrono::minutes(150));
    client.LoadAssets();
    EXPECT_EQ(Seen(), "none");
    // XP given during the break is kept: 10 of the 12 XP complete level 1 of the next run and 2
    // remain.
    Give("bpx", "spring", 12);
    client.Clock.Advance(std::chrono::hours(1));
    client.LoadAssets();
    WaitFor([&] { return Seen() == "2 2/10 f1"; });
    // A further login must neither add the saved XP a second time nor reset the progress.
    battlepasses.OnLogin().Get();
    EXPECT_EQ(Seen(), "2 2/10 f1");
}

TEST_F(BattlepassesManagerTest, UnclaimedRewardsOfObjectivesAreSentWhenTheSeasonEnds) {
    PutSeasonOfTwoHours({});
    client.Server.Get<localserver::BattlepassesService>();
    PutSeasonObjective();
    client.LoadAssets();
    Login();
    // The objective is completed but its rewards stay unclaimed until the season is over.
    Win();
    client.Clock.Advance(std::chrono::hours(2));
    std::string sent;
    client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
        // The gem comes from the objective and the coin from level 1, which the objective's 12 XP
        // completed. The XP itself isn't mailed but credited to the season that ends.
        for (const auto& mail : player.State<localserver::SavedBulletins>().bulletins()) {
            for (const auto& reward : mail.definition().rewards().entries()) {
                sent += reward.i_d() + " ";
            }
        }
        EXPECT_EQ(player.State<StateMessage>().progress().level(), 2u)
            << "the XP still counts for this season";
    });
    EXPECT_EQ(sent, "gem coin ");
}

TEST_F(BattlepassesManagerTest, ClaimedObjectivesGiveXP) {
    client.Server.Get<localserver::BattlepassesService>();
    PutSeason("spring");
    PutSeasonObjective();
    client.LoadAssets();
    Login();
    auto& objectives = client.Get<economy::objectives::ObjectivesManager>();
    // `Login` doesn't call this manager's login, so the test does it here before it counts the
    // victory.
    objectives.OnLogin().Get();
    Win();
    WaitFor([&] { return objectives.CanClaimAll(); });
    objectives.ClaimAll().Get();
    WaitFor([&] { return Seen() == "2 2/10 f1 f2"; });
}

TEST_F(BattlepassesManagerTest, XPIsNoRewardAfterTheLastLevel) {
    client.Server.Get<localserver::BattlepassesService>();
    PutSeason("spring");
    // Exactly 20 XP lead from level 1 to level 3, the last one. That gift is still worth showing
    // to the player, but the same gift afterwards has no effect and is marked as not to be
    // presented.
    client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
        const auto xp = Parse<zek::assets::brokerage::common::BrokerageListAsset>(
            "entries {type: 'bpx' i_d: 'spring' quantity: '20'}");
        auto& brokerage = client.Server.Get<localserver::BrokerageService>();
        EXPECT_FALSE(brokerage.Give(player, xp).ledger(0).no_presentation());
        EXPECT_EQ(brokerage.Balance(player, "bpl", "spring"), 3);
        EXPECT_TRUE(brokerage.Give(player, xp).ledger(0).no_presentation());
    });
}

TEST_F(BattlepassesManagerTest, RewardsWithXPCanAlsoBeClaimedBetweenSeasons) {
    client.Server.Get<localserver::BattlepassesService>();
    // No season is in the config here, so the XP has no battle pass to go to. That must not keep
    // the gems in the same list from being given.
    client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
        const auto rewards = Parse<zek::assets::brokerage::common::BrokerageListAsset>(
            "entries {type: 'bpx' i_d: 'spring' quantity: '12'} "
            "entries {type: 'rss' i_d: 'gem' quantity: '5'}");
        auto& brokerage = client.Server.Get<localserver::BrokerageService>();
        brokerage.Give(player, rewards);
        EXPECT_EQ(brokerage.Balance(player, "rss", "gem"), 5);
    });
}

TEST_F(BattlepassesManagerTest, ConfigAndStateMayArriveInAnyOrder) {
    Answer(
        "battlepass {battlepass_i_d: 'spring' progress {level: 2 x_p: 3}} "
        "max_levels_for_claim_all: 2");
    Login();
    // Only the config determines the active battle pass, so the state received at login stays
    // invisible for now. Once the config is loaded it must show up without another login.
    EXPECT_EQ(Seen(), "none");
    EXPECT_THROW(battlepasses.ClaimAllRewards("spring").Get(), NoActiveBattlepassException);
    PutSeason("spring");
    client.LoadAssets();
    EXPECT_EQ(Seen(), "2 3/10");

    // Each push carries one part of the state and must leave the others as they are. Claims may
    // come in any order, and level 1, which has neither flag, adds nothing. The XP omitted in the
    // last push counts as 0.
    const std::pair<const char*, const char*> pushes[] = {
        {"claims {claims {level: 3 unclaimed_premium_reward: true} "
         "claims {level: 2 unclaimed_free_reward: true} claims {level: 1}}",
         "2 3/10 f2 p3"},
        {"unlocks {premium_unlocked: true}", "2 3/10 premium f2 p3"},
        {"progress {level: 3}", "3 0/0 premium f2 p3"}};
    for (const auto& [push, seen] : pushes) {
        // State of another battle pass must not affect the active one, even if it arrives just
        // before.
        client.Pushes.Push(Parse<StateMessage>("battlepass_i_d: 'winter' progress {level: 9}"));
        client.Pushes.Push(Parse<StateMessage>("battlepass_i_d: 'spring' " + std::string(push)));
        WaitFor([&, seen = seen] { return Seen() == seen; });
    }
    // Levels 2 and 3 have unclaimed rewards, which just reaches the limit of 2 from the login
    // reply. They are on different tracks, so the limit counts levels across both.
    EXPECT_EQ(battlepasses.NumLevelsForClaimAll(), 2U);
    // An empty claims message replaces the earlier list, unlike a missing one, which leaves it
    // alone.
    client.Pushes.Push(Parse<StateMessage>("battlepass_i_d: 'spring' claims {}"));
    WaitFor([&] { return Seen() == "3 0/0 premium"; });
    EXPECT_EQ(battlepasses.NumLevelsForClaimAll(), 0U);

    // With spring and autumn both in the config, neither is active.
    PutSeason("autumn");
    client.LoadAssets();
    EXPECT_EQ(Seen(), "none");
}

TEST_F(BattlepassesManagerTest, UnlockingThePremiumTrackRefreshesTheConfig) {
    // No season is in the config, so the refresh must also happen for a battle pass that isn't
    // active.
    WatchConfig("battlepass.premium", 1);
    Answer("");
    Login();
    for (int push = 0; push < 2; ++push) {
        client.Pushes.Push(
            Parse<StateMessage>("battlepass_i_d: 'spring' unlocks {premium_unlocked: true}"));
        // The second push repeats the first and must not refresh again. Waiting for a condition
        // couldn't show that nothing more happens, so all pending work is finished first.
        Settle();
        EXPECT_EQ(ConfigRefreshes(1), 1);
    }
}

TEST_F(BattlepassesManagerTest, ALogoutClearsTheBattlePass) {
    PutSeason("spring");
    client.LoadAssets();
    Answer(
        "battlepass {battlepass_i_d: 'spring' progress {level: 2} "
        "unlocks {premium_unlocked: true}}");
    Login();
    EXPECT_EQ(Seen(), "2 0/10 premium");
    // Holds back the server's reply until `answer` is called, so that the logout happens while the
    // login is still waiting.
    const auto answer = client.Server.HoldNext(pursuits::services::battlepasses::game::v1::
                                                   BattlepassesServiceMethods::GetActiveBattlepass);
    const auto login = battlepasses.OnLogin();
    battlepasses.OnLogout().Get();
    // The config outlives the logout, so the season stays active but shows the defaults of a
    // player without state.
    EXPECT_EQ(Seen(), "1 0/10");
    // The reply belongs to the login before the logout and must be dropped. Otherwise level 2 and
    // premium would come back. Waiting for the login ensures that the reply has been dealt with
    // before the check.
    answer();
    login.Get();
    EXPECT_EQ(Seen(), "1 0/10");
}

TEST_F(BattlepassesManagerTest, ASubscriberMayLogOutDuringANotification) {
    Answer("battlepass {battlepass_i_d: 'spring' progress {level: 2}}");
    PutSeason("spring");
    client.LoadAssets();
    // State and config changes notify subscribers on different paths. The second change adds a
    // field, so that the season really differs from the one already loaded.
    const std::function<void()> changes[] = {
        [&] {
            client.Pushes.Push(
                Parse<StateMessage>("battlepass_i_d: 'spring' unlocks {premium_unlocked: true}"));
        },
        [&] {
            PutSeason("spring", "store_tab: 'spring'");
            client.LoadAssets();
        }};
    for (const auto& change : changes) {
        Login();
        ASSERT_EQ(Seen(), "2 0/10");
        bool isLoggedOut = false;
        // The first notification comes with the subscription itself and is skipped, so the logout
        // runs in the middle of the change. If the manager went on with the old player's data
        // afterwards, level 2 would still be seen.
        const auto logout = battlepasses.ActiveBattlepass()->Changed().Skip(1).Subscribe([&] {
            battlepasses.OnLogout().Get();
            isLoggedOut = true;
        });
        change();
        WaitFor([&] { return isLoggedOut; });
        EXPECT_EQ(Seen(), "1 0/10");
    }
}

TEST_F(BattlepassesManagerTest, XPEntriesUseTheirOwnPresentationOrTheSeasons) {
    // The XP presentation has a name but no icon, so its entry takes the icon from the season:
    // `leaf XP`. Premium uses the season's presentation entirely. Entries for added levels and for
    // unknown seasons have none. No login is needed, since only the config matters.
    PutSeason("spring",
              "presentable {name_localized {translated: 'Spring'} icon: 'leaf'} "
              "xp_presentable {name_localized {translated: 'XP'}}");
    client.LoadAssets();
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"bpx", "spring", "leaf XP"},
        {"bpp", "spring", "leaf Spring"},
        {"bpl", "spring", "none"},
        {"bpx", "winter", "none"}};
    for (const auto& [type, id, expected] : cases) {
        const auto shown = battlepasses
                               .TryGetPresentationEntry(
                                   std::make_shared<economy::SimpleBrokerageEntry>(type, id, 1), 1)
                               .Get();
        EXPECT_EQ(shown ? shown->at(0)->Icon + " " + shown->at(0)->Title : "none", expected);
    }
}

}  // namespace
}  // namespace pursuits
