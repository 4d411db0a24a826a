/*
 * Tests the season's screens against a local server that runs the shipped season. A test creates a
 * TestScreens, calls Follow to connect the managers to the store of that interface, shows a
 * screen, and then changes the progress through the managers or presses buttons. The track is
 * compared as a line of text from Dump, and the screens also as pictures. Several tests move the
 * clock 293 hours on, past the season's end, and check the notice or the way home.
 */
#include "economy/objectives/DebugObjectivesManager.h"
#include "economy/objectives/ObjectivesManager.h"
#include "economy/offers/OffersManager.h"
#include "localserver/BattlepassesService.h"
#include "localserver/GamestoreService.h"
#include "localserver/ObjectivesService.h"
#include "localserver/OffersService.h"
#include "localserver/bulletins.pb.h"
#include "platform/core/ClockManager.h"
#include "pursuits/assets/battlepasses/client/battlepasses.pb.h"
#include "pursuits/battlepasses/BattlepassesManager.h"
#include "screens/ScreensTesting.h"
#include "screens/battlepass/BattlePassButton.h"
#include "screens/battlepass/BattlePassObjectivesScreen.h"
#include "screens/battlepass/BattlePassScreen.h"
#include "screens/battlepass/BattlePassSideMenu.h"
#include "screens/home/HomeMenuScreen.h"
#include "screens/objectives/ReworkedObjectivesScreen.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"

namespace ui {
namespace {

using economy::objectives::DebugObjectivesManager;
using economy::objectives::ObjectivesManager;
using pursuits::BattlepassesManager;

/// Runs the season that ships with the game on a local server.
class BattlePassScreenTest : public HeroCatalogTest {
protected:
    BattlePassScreenTest()
        : HeroCatalogTest({platform::CreateManager<BattlepassesManager>,
                           platform::CreateManager<economy::OffersManager>,
                           platform::CreateManager<ObjectivesManager>,
                           platform::CreateManager<DebugObjectivesManager>},
                          {"battlepasses@292h", "objectives", "offers", "server-offers"}) {
        client.Server.Get<localserver::ObjectivesService>();
        client.Server.Get<localserver::BattlepassesService>();
        client.Server.Get<localserver::GamestoreService>();
        client.Server.Get<localserver::OffersService>();
        Login();
        // Both logins are waited for, so a test can dereference ActiveBattlepass right away.
        Passes().OnLogin().Get();
        Objectives().OnLogin().Get();
    }
    ~BattlePassScreenTest() override { Subs.Clear(); }

    BattlepassesManager& Passes() { return client.Get<BattlepassesManager>(); }
    ObjectivesManager& Objectives() { return client.Get<ObjectivesManager>(); }
    // The debug call may return before ObjectivesManager has the new state, so this waits until
    // the objective that the screens read is claimable.
    void Fulfil(const std::string& id) {
        client.Get<DebugObjectivesManager>().Debug_SetObjectiveToClaimable(id).Get();
        WaitFor([&] { return Objectives().TryGetObjective(id)->CanClaim(); });
    }
    /// Fills the store of the current interface, since each `TestScreens` begins with an empty one.
    void Follow() {
        // Subscriptions from an earlier call hold a reference to the store of that time and must
        // not dispatch to it any more.
        Subs.Clear();
        auto& store = GameUIManager::Instance().Store;
        store.Dispatch(SetZEKRoot(client.Root));
        Subs.Add(Passes().ActiveBattlepassAsObservable().Subscribe(
            [&store](const auto& pass) { store.Dispatch(SetActiveBattlepass(pass)); }));
        Subs.Add(RootSelectors::ObjectivesConnector.RegisterForAddAll(
            store, Objectives().ObjectivesAsObservable()));
        Subs.Add(RootSelectors::ObjectiveCategoriesConnector.RegisterForAddAll(
            store, Objectives().CategoriesAsObservable()));
    }
    // Expects a pass at level 1 without XP, as levels are added and not set: Reach(4, 64) adds 3
    // levels and then 64 XP. The XP must be less than the next level costs, or the awaited
    // progress never comes.
    void Reach(uint32_t level, uint32_t xp) {
        Passes().DebugAddLevels(level - 1).Get();
        Passes().DebugAddXP(xp).Get();
        WaitFor([&] {
            return Passes().ActiveBattlepass()->Progress() == pursuits::Progress{level, xp};
        });
    }

    /// Ends the season and confirms the notice about it, which leads to the home screen.
    void EndSeason(TestScreens& player) {
        client.Clock.SetNow(base::Clock::Now() + std::chrono::hours(293));
        client.Get<platform::ClockManager>().Sync().Get();
        client.Clock.Advance(std::chrono::seconds(1));
        player.Run(1);
        ASSERT_EQ(player.Screens->TopOfOverlayStackID(), "ModalConfirmation");
        player.Press("confirmation-modal__confirm-button");
        player.Run(2);
        // Joining the two IDs lets one comparison check the active screen and also that no overlay
        // is left above it. An offer still open would give "HomeMenuScreenBundleOfferModal".
        EXPECT_EQ(player.Screens->ActiveScreen() + player.Screens->TopOfOverlayStackID(),
                  "HomeMenuScreen");
    }

    base::DisposableCollection Subs;
};

/// Describes the screen: the player's level and XP; for each level its premium and its free card
/// (`!` ready, `v` claimed, `-` neither); the level in the fixed column; and the visible buttons.
std::string Dump(BattlePassScreen& screen) {
    const auto textOf = [&screen](const char* label) {
        return MustQ<toolkit::Label>(screen, label).Text();
    };
    std::string text = textOf("bp-level__level") + " " + textOf("bp-season__current-xp");
    if (screen.Q({}, "bp-season--max-level")) text += " max";
    // Searching inside the track's container leaves out the cards of the fixed column. A column
    // that hasn't been created yet is missing from the text.
    for (auto* const column :
         MustQ(screen, "bp-screen__column-container").All<BattlePassColumn>()) {
        text += "|";
        for (auto* const card : column->All<BattlePassCard>()) {
            text += card->HasClass("bp-card--ready")     ? "!"
                    : card->HasClass("bp-card--claimed") ? "v"
                                                         : "-";
        }
    }
    const auto isShown = [](const toolkit::Element& element) {
        return element.ResolvedStyle().Display != toolkit::Display::None;
    };
    if (isShown(MustQ(screen, "bp-screen__chase-column-container"))) {
        text += " next " + MustQFromInstance<toolkit::Label>(screen, "bp-screen__chase-column",
                                                             "bp-column__label")
                               .Text();
    }
    if (isShown(MustQ(screen, "bp-screen__complete-message-container"))) text += " complete";
    for (auto* const button : screen.All<StandardButton>()) {
        const auto data = button->GetOrCreateData();
        if (!data->IsVisible()) continue;
        // The button that adds levels has an icon and no label, so it is written as "+". At the
        // top level it becomes "[+ off]".
        text += " [" + (data->LabelText().empty() ? "+" : data->LabelText()) +
                (data->IsEnabled() ? "]" : " off]");
    }
    return text;
}

// The steps build on each other, and each runs in the loop just before its expectation. Unlocking
// premium at level 4 turns "-v" into "!v" for four levels. At level 10 one claim covers 5 levels:
// the first takes the premium rewards of 1 to 4 and both of 5, the second takes 6 to 10 and
// completes the season. Level 5 has a major reward too, but it is inside the view, so the fixed
// column shows 10.
TEST_F(BattlePassScreenTest, TheTrackFollowsTheProgress) {
    TestScreens player;
    Follow();
    auto& screen = player.Show<BattlePassScreen>();
    auto& passes = Passes();
    const std::string id = passes.ActiveBattlepass()->BattlepassID();
    const struct {
        std::function<void()> Step;
        std::string Expected;
    } cases[] = {
        {[] {}, "1 0|-!|--|--|--|--|--|--|--|--|-- next 10 [+] [Unlock Heroic] [CLAIM ALL]"},
        {[&] { Reach(4, 64); },
         "4 64|-!|-!|-!|-!|--|--|--|--|--|-- next 10 [+] [Unlock Heroic] [CLAIM ALL]"},
        {[&] { passes.ClaimAllRewards(id).Get(); },
         "4 64|-v|-v|-v|-v|--|--|--|--|--|-- next 10 [+] [Unlock Heroic]"},
        {[&] { passes.DebugUnlockPremium().Get(); },
         "4 64|!v|!v|!v|!v|--|--|--|--|--|-- next 10 [+] [CLAIM ALL]"},
        // More levels than the server lets the player claim at once.
        {[&] { passes.DebugAddLevels(6).Get(); },
         "10 0 max|!v|!v|!v|!v|!!|!!|!!|!!|!!|!! next 10 [+ off] [CLAIM 5 LEVELS]"},
        {[&] { passes.ClaimAllRewards(id).Get(); },
         "10 0 max|vv|vv|vv|vv|vv|!!|!!|!!|!!|!! next 10 [+ off] [CLAIM 5 LEVELS]"},
        {[&] { passes.ClaimAllRewards(id).Get(); },
         "10 0 max|vv|vv|vv|vv|vv|vv|vv|vv|vv|vv complete [+ off]"},
    };
    for (const auto& [step, expected] : cases) {
        step();
        Settle();
        player.Run(0.5f);
        EXPECT_EQ(Dump(screen), expected);
    }
}

// An empty config has max_level 0, so level 1 already counts as the maximum, and without columns
// neither the fixed column nor the completion message appears. In the second season the entry of
// type 'none' shows as claimed, level 2 has no rewards, and the chase flag alone is enough for
// level 3 to appear in the fixed column. No button is visible in either case.
TEST_F(BattlePassScreenTest, HandlesIncompleteSeasons) {
    using Season = pursuits::assets::battlepasses::client::Battlepass;
    const std::pair<const char*, const char*> cases[] = {
        {"", "1 0 max"},
        {R"(max_level: 3 levels {level: 1 free_reward {rewards {entries {type: 'none' i_d: 'x'}}}}
            levels {level: 2} levels {level: 3 premium_reward {is_chase: true}})",
         "1 0|-v|--|-- next 3"},
    };
    for (const auto& [config, expected] : cases) {
        TestScreens player;
        Follow();
        // Follow is needed for the root, but its subscriptions must end here, or the shipped
        // season could replace the one dispatched below.
        Subs.Clear();
        const auto pass = std::make_shared<pursuits::BattlepassWithState>("other");
        pass->OnData({platform::AssetId::Create("other", Season::descriptor()->full_name(), ""),
                      std::make_shared<const Season>(platform::Parse<Season>(config))});
        GameUIManager::Instance().Store.Dispatch(SetActiveBattlepass(pass));
        auto& screen = player.Show<BattlePassScreen>();
        Settle();
        player.Run(0.5f);
        EXPECT_EQ(Dump(screen), expected);
    }
}

TEST_F(BattlePassScreenTest, ShowsDetailsOfAHeroOnTheTrack) {
    TestScreens player;
    Follow();
    auto& screen = player.Show<BattlePassScreen>();
    auto& info = MustQ<InfoButton>(*screen.Q({}, "bp-card--hero"));
    player.Tap(info);
    player.Run(0.5f);
    EXPECT_TRUE(player.Screens->IsShowing("SideDrawerHeroInfo"));
}

TEST_F(BattlePassScreenTest, TheSideMenuClosesWithTheScreenEvenDuringItsTransition) {
    // At 0.2 s the opening, in which the hero slides for 0.5 s, is still running; at 2 s it is
    // over. ShowScreen is called directly so that the test sets this time itself.
    for (const float shownFor : {0.2f, 2.f}) {
        TestScreens player;
        Follow();
        player.Screens->ShowScreen<BattlePassScreen>(std::make_shared<BattlePassScreenData>());
        player.Run(shownFor);
        EXPECT_TRUE(player.Screens->IsShowing<BattlePassSideMenu>());
        player.Show<ReworkedObjectivesScreen>();
        EXPECT_FALSE(player.Screens->IsShowing<BattlePassSideMenu>()) << shownFor;
    }
}

TEST_F(BattlePassScreenTest, HighlightsTheNextMajorRewardOutsideOfTheView) {
    // Levels 5 and 10 have a major reward.
    const auto chase = [this] {
        std::string levels;
        // ChaseFrom counts places from 0, and adding 1 gives the level. A search from place 4
        // still finds level 5, and one from place 5 goes on to level 10. Place 10 is past the last
        // column and falls back to level 10. Once level 5 has been claimed, all four searches give
        // 10.
        for (const int place : {0, 4, 5, 10}) {
            levels += std::to_string(
                          *BattlePassTrack::ChaseFrom(*Passes().ActiveBattlepass(), place) + 1) +
                      " ";
        }
        return levels;
    };
    EXPECT_EQ(chase(), "5 5 10 10 ");
    Reach(6, 0);
    Passes().ClaimRewardsAtLevel(Passes().ActiveBattlepass()->BattlepassID(), 5).Get();
    Settle();
    EXPECT_EQ(chase(), "10 10 10 10 ");
}

// The season is over before the screen opens, so the notice is there at once. The free reward of
// level 1 is ready from the start and hasn't been claimed, so there is one mail to expect.
TEST_F(BattlePassScreenTest, UnclaimedRewardsAreMailedWhenTheSeasonEnds) {
    client.Clock.Advance(std::chrono::hours(293));
    TestScreens player;
    Follow();
    player.Show<BattlePassScreen>();
    EXPECT_TRUE(player.Screens->IsShowing("ModalConfirmation"));
    const auto mails = client.Server.Players.Run("me", [](localserver::Player& me) {
        return me.State<localserver::SavedBulletins>().bulletins();
    });
    ASSERT_EQ(mails.size(), 1);
    EXPECT_EQ(mails[0].definition().rewards().entries(0).quantity(), "100");
}

TEST_F(BattlePassScreenTest, ClosesPurchasesWhenTheSeasonEnds) {
    TestScreens player;
    Follow();
    player.Show<HomeMenuScreen>(std::make_shared<HomeMenuScreenData>());
    player.Show<BattlePassScreen>();
    // The premium button becomes visible only when the offer has arrived.
    Settle();
    player.Press("battle-pass__premium-button");
    player.Run(0.5f);
    ASSERT_EQ(player.Screens->TopOfOverlayStackID(), "BundleOfferModal");
    EndSeason(player);
}

// The track screen isn't opened here, so the notice has to appear without it.
TEST_F(BattlePassScreenTest, LeavesTheObjectivesWhenTheSeasonEnds) {
    TestScreens player;
    Follow();
    player.Show<HomeMenuScreen>(std::make_shared<HomeMenuScreenData>());
    player.Show<BattlePassObjectivesScreen>();
    Settle();
    EndSeason(player);
}

TEST_F(BattlePassScreenTest, MatchesItsPictures) {
    Reach(4, 64);
    Fulfil("season/harbor/duels-5");
    Fulfil("season/harbor/wins-20");
    Objectives().ClaimObjective("season/harbor/wins-20").Get();
    // Claiming an objective gives XP, so the pass is reset and brought to level 4 with 64 XP
    // again. The pictures then have a claimable and a claimed objective beside known progress.
    Passes().DebugReset().Get();
    Reach(4, 64);
    // The second parameter is there just for its type, from which the screen is deduced; the
    // pointers passed are null.
    const auto look = [&]<class Screen>(const char* name, const std::shared_ptr<Screen>&) {
        const std::string path = std::string("screens/battlepass/testing/") + name;
        EXPECT_TRUE(LooksInEachShape(path, [&](float width) {
            TestScreens player({}, TestScreens::Outputs::Offscreen, width);
            const auto ground = std::make_shared<AsyncImage>();
            ground->AddClass("layer");
            ground->AddClass("background");
            ground->SetImageKey("screen_bg_gacha_regular");
            player.Screens->Root()->Insert(0, ground);
            Follow();
            const auto data = Screen().MakeData();
            // Only the objectives screen has tabs; for the track's data the cast gives null.
            if (const auto objectives =
                    std::dynamic_pointer_cast<BattlePassObjectivesScreenData>(data)) {
                objectives->SelectedCategory = "season";
            }
            player.Show<Screen>(data);
            player.Run(2);
            return player.Test.Application.ReadScreen();
        }));
    };
    look("Track", std::shared_ptr<BattlePassScreen>());
    look("Objectives", std::shared_ptr<BattlePassObjectivesScreen>());
    Passes().DebugUnlockPremium().Get();
    Passes().DebugAddLevels(6).Get();
    const std::string id = Passes().ActiveBattlepass()->BattlepassID();
    // The server claims up to 5 levels at a time, so 10 levels take two calls.
    for (int part = 0; part < 2; ++part) Passes().ClaimAllRewards(id).Get();
    look("Complete", std::shared_ptr<BattlePassScreen>());
}

}  // namespace
}  // namespace ui
