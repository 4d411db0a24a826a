/*
 * Plays the sample trials against a server inside the test process and checks the published state
 * after each step. The fixture converts the configuration into asset chunks, logs in and picks two
 * heroes. Fight plays one complete fight through both TrialsManager and FightingManager, and Dump
 * puts the resulting state into one line for comparison. The debug tests take a shortcut through
 * the diagnostic service. Tests about lost, late or failing replies intercept, hold or replace the
 * server's answers, and those about reopening move the server's clock.
 */
#include "modes/trials/TrialsManager.h"

#include "base/Files.h"
#include "base/TestFolder.h"
#include "base/testing/Waiting.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/objectives/ObjectivesManager.h"
#include "economy/testing/EconomyTest.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/BrokerageService.h"
#include "localserver/Interceptor.h"
#include "localserver/PackConfig.h"
#include "localserver/TrialsService.h"
#include "localserver/objectives.pb.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightingManager.h"
#include "modes/trials/DebugTrialsManager.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/catalogs/StatTypesManager.h"
#include "platform/catalogs/TagsManager.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "trov/services/trials/game/v1/trials.methods.h"

namespace modes {
namespace {

using namespace trov::services::trials::game::v1;
using platform::CreateManager;
using platform::Parse;

/// A player in the sample trials.
class TrialsManagerTest : public economy::EconomyTest {
protected:
    TrialsManagerTest()
        : EconomyTest({CreateManager<platform::BuffsManager>,
                       CreateManager<platform::StatTypesManager>,
                       CreateManager<platform::TagsManager>, CreateManager<heroes::GearsManager>,
                       CreateManager<heroes::CharactersManager>,
                       CreateManager<economy::objectives::ObjectivesManager>,
                       CreateManager<missions::campaigns::CampaignManager>,
                       CreateManager<FightingManager>, CreateManager<missions::MissionManager>,
                       CreateManager<TrialsManager>, CreateManager<DebugTrialsManager>}) {
        const base::TestFolder folder;
        for (const std::string name :
             {"missions", "characters", "gears", "buffs", "ai_profiles", "server-economy",
              "inventory", "objectives", "leaderboards", "trials", "server-trials"}) {
            // The local server and the client work with serialized chunks, so each JSON file is
            // converted before the folder is loaded. This has to happen before the login.
            const auto config = base::ReadFile("content/config/" + name + ".json");
            base::WriteFile(folder / (name + ".chunk"),
                            localserver::ReadConfig(config).SerializeAsString());
        }
        client.Assets.Load(folder / "");
        client.Server.Get<localserver::TrialsService>();
        client.LoadAssets();
        Login();
        // These logins are awaited one by one, because the list of heroes is read right
        // afterwards.
        client.Get<economy::objectives::ObjectivesManager>().OnLogin().Get();
        client.Get<heroes::CharactersManager>().OnLogin().Get();
        trials.OnLogin().Get();
        for (const auto& hero : client.Get<heroes::CharactersManager>().Characters()) {
            // The first hero fights as the main one and the second sits on the bench, which the
            // reports with health values below rely on.
            if (heroes.size() < 2) heroes.push_back(hero->ID());
        }
    }

    // Observing the trial also creates its run in the manager, so that later replies are
    // published. The filter skips the null that stands for an unknown state.
    TrialsManager::TrialStatePtr State() {
        return base::FirstAsync(trials.ObserveTrialState("embers").WhereNotNull()).Get();
    }
    missions::MissionPtr Mission() {
        return client.Get<missions::MissionManager>().GetMission("trial-embers");
    }
    // Starts a fight, registers it with FightingManager and ends it with the given result. The
    // mission must show an outstanding fight between the last two steps and none afterwards. The
    // report can set the heroes' remaining health.
    FightEndPtr Fight(FightResultState result, const char* report = "") {
        const auto setup = trials.StartFight("embers", heroes).Get();
        fighting.OnTrialFightStarted("embers", setup.fight_i_d());
        EXPECT_TRUE(fighting.HasFightOutstanding(Mission()));
        const auto end =
            fighting
                .EndActiveFight(result, Parse<FightingManager::FightEncounterResolveData>(report))
                .Get();
        EXPECT_FALSE(fighting.HasFightOutstanding(Mission()));
        EXPECT_EQ(end->FightID, setup.fight_i_d());
        EXPECT_EQ(end->FightType, "trial");
        return end;
    }
    bool HasClaimed(int tier) {
        const auto claimed = trials.HasClaimedTierClearRewards("embers", tier);
        // The rewards wait for the mission's asset, so the client needs frames before the task can
        // finish.
        base::RunFramesUntil([&] {
            client.Root->Update();
            return claimed.IsDone();
        });
        return claimed.Get();
    }
    // A pending loss is added at the very end, so tests can look for it with ends_with, and for
    // the position with starts_with.
    std::string Dump() {
        const auto state = State();
        return "tier " + std::to_string(state->tier_index()) + " fight " +
               std::to_string(state->fight()) + ", " + std::to_string(state->at_risk()) +
               " at risk, " + std::to_string(state->banked_points()) + " banked, streak " +
               std::to_string(state->streak()) + (state->loss_pending() ? ", lost" : "");
    }

    // These references are set after the base class has created the client and before the
    // constructor's body, which already uses trials.
    TrialsManager& trials = client.Get<TrialsManager>();
    FightingManager& fighting = client.Get<FightingManager>();
    TrialsManager::Ids heroes;
};

TEST_F(TrialsManagerTest, DevelopersCanWinAndLoseWithoutAFight) {
    auto& debug = client.Get<DebugTrialsManager>();
    EXPECT_TRUE(debug.Debug_WinNextFight("embers", heroes).Get().won());
    EXPECT_TRUE(Dump().starts_with("tier 0 fight 1")) << Dump();
    // Goes back from fight 1 to fight 0 of the same tier.
    debug.Debug_RerollCurrentTier("embers").Get();
    EXPECT_TRUE(Dump().starts_with("tier 0 fight 0")) << Dump();
    EXPECT_TRUE(debug.Debug_AdvanceToNextTier("embers", heroes).Get().cleared_tier());
    EXPECT_TRUE(Dump().starts_with("tier 1 fight 0")) << Dump();
    // Something can be lost here because the tier cleared above has put points at risk.
    EXPECT_GT(debug.Debug_LoseNextFight("embers").Get().points_lost(), 0);
    EXPECT_TRUE(Dump().ends_with("lost")) << Dump();
}

TEST_F(TrialsManagerTest, AClearedTierDoesntCountAsAMissionFight) {
    auto& debug = client.Get<DebugTrialsManager>();
    while (State()->tier_index() == 0) debug.Debug_WinNextFight("embers", heroes).Get();
    // Reads the objectives that the server has saved, not the client's copy of them.
    client.Server.Players.Run("me", [](localserver::Player& me) {
        const auto& states = me.State<localserver::SavedObjectives>().states();
        EXPECT_EQ(states.at("trials_challenges/embers/kindling").num_completed_steps(), 1);
        const auto wins = states.find("achievement/fighting/wins-010");
        // A missing entry and one with zero steps both mean that no win has been counted.
        EXPECT_TRUE(wins == states.end() || wins->second.num_completed_steps() == 0);
    });
}

TEST_F(TrialsManagerTest, ARunCanBeWonLostRecoveredAbandonedAndCashedOut) {
    EXPECT_EQ(trials.ActiveTrialIds(), (TrialsManager::Ids{"clockwork", "embers"}));
    EXPECT_EQ(Dump(), "tier 0 fight 0, 0 at risk, 0 banked, streak 0");
    // The first tier has two fights. The second opponent has nobody on the bench.
    const auto opponents = fighting.GetTrialTierOpponents(*State());
    ASSERT_EQ(opponents.size(), 2);
    EXPECT_TRUE(opponents[0].Current);
    EXPECT_EQ(opponents[0].Main->TemplateID(), "torv");
    EXPECT_EQ(opponents[0].Bench->TemplateID(), "tock");
    EXPECT_FALSE(opponents[1].Bench);

    const auto points = trials.PreviewPoints("embers", heroes).Get();
    EXPECT_EQ(points.win_points(), 20);
    // The same 30 points are at risk after the win below.
    EXPECT_EQ(points.points(), 30);
    EXPECT_EQ(points.hero_pips_size(), 2);
    const auto won = Fight(FightResultState::Win);
    EXPECT_EQ(TrialsManager::GetAtRiskSource(*won->Transaction->TransactionEntries().at(0)),
              TrialsManager::AtRiskSources::Win);
    EXPECT_EQ(Dump(), "tier 0 fight 1, 30 at risk, 0 banked, streak 1");

    EXPECT_FALSE(HasClaimed(0));
    // This second win clears tier 0, so its rewards change from unclaimed to claimed and the
    // position moves to tier 1, fight 0.
    EXPECT_EQ(Fight(FightResultState::Win)->PostMatchExtractName,
              TrialsManager::TierClearExtractName);
    EXPECT_EQ(Dump(), "tier 1 fight 0, 117 at risk, 0 banked, streak 2")
        << "includes the bonus of the challenge";
    EXPECT_TRUE(HasClaimed(0));
    // The item reaches the client separately from the trial's state, so poll for it.
    WaitFor([&] { return ItemQuantity("trials/recovery/base") == 4; });

    Fight(FightResultState::Loss);
    // The loss takes 58 of the 117 points, half of them rounded down, and 59 remain.
    EXPECT_EQ(Dump(), "tier 1 fight 0, 59 at risk, 0 banked, streak 0, lost");
    // No new fight can start while a loss is pending.
    EXPECT_ANY_THROW(trials.StartFight("embers", heroes).Get());
    // The 58 lost points return, 59 + 58 = 117, and so does the streak of 2.
    EXPECT_EQ(trials.Recover("embers").Get().restored(), 58);
    EXPECT_EQ(Dump(), "tier 1 fight 0, 117 at risk, 0 banked, streak 2");

    // The player leaves a fight, and finds it locked.
    trials.StartFight("embers", heroes).Get();
    // Fetches the state again, as a client would that comes back to the trial while the fight is
    // still open on the server.
    trials.GetTrialState("embers").Get();
    EXPECT_TRUE(fighting.IsCharacterLockedIn(Mission(), heroes[0]));
    EXPECT_ANY_THROW(trials.StartFight("embers", {heroes[0]}).Get());
    EXPECT_ANY_THROW(trials.Cashout("embers").Get());
    Settle();  // let the fetches after these failures finish first
    trials.AbandonLockedFight("embers").Get();
    EXPECT_FALSE(fighting.HasFightOutstanding(Mission()));
    // Abandoning costs as much as losing: 117 points become 59, and the loss is pending.
    EXPECT_EQ(Dump(), "tier 1 fight 0, 59 at risk, 0 banked, streak 0, lost");

    // The remaining points can be banked although the loss is pending. This ends the run, so the
    // position and the points at risk begin again at 0 and one run counts as used.
    EXPECT_EQ(trials.Cashout("embers").Get().banked(), 59);
    EXPECT_EQ(Dump(), "tier 0 fight 0, 0 at risk, 59 banked, streak 0");
    EXPECT_EQ(State()->runs_used(), 1);
    EXPECT_TRUE(Mission()->IsStarted());
}

TEST_F(TrialsManagerTest, RefreshesTheStateAfterALostResponse) {
    Fight(FightResultState::Win);
    trials.StartFight("embers", heroes).Get();
    EXPECT_EQ(Dump(), "tier 0 fight 1, 30 at risk, 0 banked, streak 1");
    // The first callback lets every request through. The second one throws once the server has
    // executed one of the three actions, so the client sees a failure although the action took
    // effect. Fetching the state isn't in the list and still works.
    const localserver::Interceptor network(
        [](const auto&, auto&) { return std::nullopt; },
        [](const std::string& path, const auto&) -> bool {
            for (const char* const step : {"/AbandonLockedFight", "/Recover", "/Cashout"}) {
                if (path.ends_with(step)) throw localserver::BadRequest("lost");
            }
            return false;
        });
    EXPECT_ANY_THROW(trials.AbandonLockedFight("embers").Get());
    // The failed call has started a fetch but hasn't waited for it.
    Settle();
    // Half of the 30 points are gone, which shows that the server did abandon the fight. The
    // recovery below brings back the other 15.
    EXPECT_EQ(Dump(), "tier 0 fight 1, 15 at risk, 0 banked, streak 0, lost");
    EXPECT_FALSE(fighting.HasFightOutstanding(Mission()));
    EXPECT_ANY_THROW(trials.Recover("embers").Get());
    Settle();
    EXPECT_EQ(Dump(), "tier 0 fight 1, 30 at risk, 0 banked, streak 1");
    EXPECT_ANY_THROW(trials.Cashout("embers").Get());
    Settle();
    EXPECT_EQ(Dump(), "tier 0 fight 0, 0 at risk, 30 banked, streak 0");
}

TEST_F(TrialsManagerTest, ALossWithoutPointsBeginsTheRunAgain) {
    constexpr const char* report =
        "left {main {health {value: 0}} bench {health {value: 0}}} right {}";
    // The report knocks out both heroes, and such heroes can't start a fight. The second round
    // would therefore fail if their health were carried over.
    for (int i = 0; i < 2; ++i) {  // the heroes are healthy again
        // With 0 points at risk there is nothing to lose, so no loss becomes pending and no run is
        // used up.
        EXPECT_TRUE(
            Fight(FightResultState::Loss, report)->Transaction->TransactionEntries().empty());
        EXPECT_EQ(Dump(), "tier 0 fight 0, 0 at risk, 0 banked, streak 0");
        EXPECT_EQ(State()->runs_used(), 0);
    }
}

TEST_F(TrialsManagerTest, KnockedOutHeroesRecoverWithTheRun) {
    // Puts points at risk first. Without them the loss would begin the run again and leave nothing
    // to recover.
    Fight(FightResultState::Win);
    Fight(FightResultState::Loss,
          "left {main {health {value: 0}} bench {health {value: 0}}} right {}");
    trials.Recover("embers").Get();
    // Would throw if the heroes were still knocked out.
    EXPECT_NO_THROW(trials.StartFight("embers", heroes).Get());
}

TEST_F(TrialsManagerTest, HeroesKeepTheirHealthDuringARun) {
    // Lists the health of each hero in whole percent, with fractions cut off, and the hero's pips.
    // The text is empty outside a run.
    const auto team = [&] {
        std::string text;
        for (const auto& hero : fighting.GetFightEncounterTeam(Mission())) {
            text += std::to_string(static_cast<int>(hero->NormalizedHealth() * 100)) + "% " +
                    std::to_string(hero->Pips()) + " pips, ";
        }
        return text;
    };
    EXPECT_EQ(team(), "");
    // The main hero keeps half of its health, shown as 50% below, and the one on the bench is
    // knocked out.
    constexpr const char* report =
        "left {main {health {value: 32768}} bench {health {value: 0}}} right {}";
    Fight(FightResultState::Win, report);
    EXPECT_EQ(team(), "50% 2 pips, 0% 2 pips, ");
    EXPECT_ANY_THROW(trials.StartFight("embers", heroes).Get())
        << "one of the heroes is knocked out";
    // Removes the knocked-out hero, so the remaining one can fight alone.
    heroes.pop_back();
    const auto setup = trials.StartFight("embers", heroes).Get();
    // The server starts the hero with the health that the previous fight left.
    EXPECT_EQ(setup.left().main().starting_health().value(), 32768);
    fighting.OnTrialFightStarted("embers", setup.fight_i_d());
    fighting.EndActiveFight(FightResultState::Win, {}).Get();
    // The hero who fought again has one pip less. The one who stayed out keeps both.
    EXPECT_EQ(team(), "50% 1 pips, 0% 2 pips, ");

    // Cashing out also gives the rewards that the run has reached.
    const auto offered = trials.Cashout("embers").Get();
    EXPECT_GE(offered.banked(), 100);
    std::string given;
    for (const auto& line : offered.exchange_result().ledger()) given += line.type() + " ";
    EXPECT_EQ(given, "score rss ");
    EXPECT_EQ(team(), "");
}

TEST_F(TrialsManagerTest, ABoostLastsUntilTheRunIsCashedOut) {
    // Wins a fight and returns how many buffs the server gave to the player's team at its start.
    // Each call moves the run forward.
    const auto boostsInFight = [&] {
        const auto setup = trials.StartFight("embers", heroes).Get();
        fighting.OnTrialFightStarted("embers", setup.fight_i_d());
        fighting.EndActiveFight(FightResultState::Win, {}).Get();
        return setup.left().team_buffs().buffs_size();
    };
    EXPECT_EQ(boostsInFight(), 0);
    localserver::BrokerageService::Entries boost;
    auto& entry = *boost.add_entries();
    entry.set_type("mab");
    entry.set_i_d("harbour-pepper");
    entry.set_quantity("1");
    // Ties the boost to the mission of this trial.
    auto& mission = *entry.add_extras();
    mission.set_key("mid");
    mission.mutable_value()->set_string_value("trial-embers");
    // Gives the boost directly on the server, so the next fight's setup is the first place where
    // this test looks for it.
    client.Server.Players.Run("me", [&](localserver::Player& me) {
        client.Server.Get<localserver::BrokerageService>().Give(me, boost);
    });
    EXPECT_EQ(boostsInFight(), 1);
    trials.Cashout("embers").Get();
    EXPECT_EQ(boostsInFight(), 0);
}

TEST_F(TrialsManagerTest, AReopenedTrialHasNewRunsAndContinuesTheCurrentOne) {
    Fight(FightResultState::Win);
    trials.Cashout("embers").Get();
    Fight(FightResultState::Win);
    // The first run has been cashed out and the second one is still going.
    EXPECT_EQ(State()->runs_used(), 1);
    const auto later = client.Server.Now() + std::chrono::days(7) + std::chrono::hours(1);
    client.Server.SetClock([later] { return later; });
    // Only the server's clock has moved, so the client has to ask for the new state.
    trials.GetTrialState("embers").Get();
    // The points at risk and the banked ones are both kept. Only the number of used runs goes back
    // to 0.
    EXPECT_EQ(Dump(), "tier 0 fight 1, 30 at risk, 30 banked, streak 1");
    EXPECT_EQ(State()->runs_used(), 0);
}

TEST_F(TrialsManagerTest, ATrialReopensWhenItsWindowEndsAndKeepsARunningFight) {
    // Lets pending fetches finish first, because the observable begins with the value that is
    // known at that moment.
    const auto risked = [&] {
        Settle();
        return base::FirstAsync(trials.ObserveAtRisk("clockwork")).Get();
    };
    const auto start = [&] { return trials.StartFight("clockwork", heroes).Get().fight_i_d(); };
    // Resolves the fight by its ID and without FightingManager, so a fight can be finished long
    // after it was started.
    const auto win = [&](const std::string& fight) {
        TrialsManager::FightEncounterResolveData report;
        report.set_fight_i_d(fight);
        trials
            .ResolveFight("clockwork",
                          missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS, report)
            .Get();
    };
    // Reads the asset at each call, so the result changes once the trial has a new window.
    const auto end = [&] {
        return base::ToUtcTime(client.Assets.Find<TrialsManager::Trial>("clockwork")->end_at());
    };
    // Observes the trial before the first fight, so that the replies from here on are published.
    risked();
    win(start());
    const auto won = risked();
    EXPECT_GT(won, 0);

    // This fight stays open while the window ends.
    const std::string fight = start();
    const base::UtcTime turn = end();
    client.Server.SetClock([turn] { return turn - std::chrono::minutes(1); });
    EXPECT_EQ(base::ToUtcTime(client.Assets.Index().expires_at()), turn)
        << "clients refresh the config at that time";
    client.Server.SetClock([turn] { return turn + std::chrono::minutes(1); });
    // Besides listing the trials, this fetches the state of the observed one, which risked reads
    // below.
    EXPECT_EQ(trials.GetActiveTrials().Get(), (TrialsManager::Ids{"clockwork", "embers"}));
    // The new window ends three hours after the old one.
    EXPECT_EQ(end(), turn + std::chrono::hours(3));
    EXPECT_EQ(risked(), won);
    // The fight from the old window still counts and adds to the same run.
    win(fight);
    EXPECT_GT(risked(), won);
}

TEST_F(TrialsManagerTest, ListsOnlyTheTrialsOwnChallenges) {
    const auto count = [this](const char* trial) {
        return base::FirstAsync(trials.ChallengeObjectivesAsObservable(trial)).Get().size();
    };
    EXPECT_EQ(count("embers"), 2);
    // The category has to match as well as the group, so objectives outside the trials are left
    // out.
    EXPECT_EQ(count("fighting"), 0);
}

TEST_F(TrialsManagerTest, AStateIsFetchedForItsFirstObserverAndAtEachLogin) {
    // Shared with the handlers, which capture their values by copy.
    const auto asked = std::make_shared<std::atomic<int>>(0);
    const auto answer = [&](bool isThere) {
        client.Server.Handle(TrialsServiceMethods::GetTrialState,
                             [=](const auto&, localserver::Call&) {
                                 const int number = ++*asked;
                                 if (!isThere) throw localserver::BadRequest("not now");
                                 GetTrialStateResponse reply;
                                 // The points equal the number of the request, so each value shows
                                 // which reply was published.
                                 reply.mutable_state()->set_at_risk(number);
                                 return reply;
                             });
    };
    answer(false);
    std::vector<int64_t> seen;
    const auto sub = trials.ObserveAtRisk("embers").Subscribe(
        [&seen](int64_t points) { seen.push_back(points); });
    Settle();
    // The first observer caused exactly one fetch. It failed, so nothing has been seen yet.
    EXPECT_EQ(*asked, 1);
    answer(true);
    const economy::SimpleBrokerageEntry entry("tar", "embers", 1);
    trials.GetBalance(entry);  // fetches the state again
    Settle();
    // The points are 2 because the second request was the first to succeed.
    EXPECT_EQ(trials.GetBalance(entry)->Balance, 2);
    EXPECT_FALSE(trials.CanTake(entry).CanTake);

    // The reply to the latest request wins, and replies after the logout are ignored.
    const auto release = client.Server.HoldNext(TrialsServiceMethods::GetTrialState);
    const int earlier = *asked;
    const auto late = trials.GetTrialState("embers");
    // Makes sure that the held request has been counted as number 3 before the next one becomes
    // number 4.
    base::RunFramesUntil([&] { return *asked > earlier; });
    trials.GetTrialState("embers").Get();
    const auto before = seen;
    release();
    late.Get();
    // Reply 4 was published first, so the late reply 3 completes its task but changes nothing.
    EXPECT_EQ(seen, before);
    const auto releaseOther = client.Server.HoldNext(TrialsServiceMethods::GetTrialState);
    const auto tooLate = trials.GetTrialState("embers");
    // The logout starts a new session, so the held reply is ignored when it arrives.
    trials.OnLogout().Get();
    releaseOther();
    tooLate.Get();
    // A logged-out player's balance is 0, and asking for it doesn't start a fetch.
    EXPECT_EQ(trials.GetBalance(entry)->Balance, 0);
    EXPECT_TRUE(trials.ActiveTrialIds().empty());
    EXPECT_EQ(seen, before);

    trials.OnLogin().Get();
    Settle();
    // The subscription from before the logout receives the one state that the login has fetched.
    EXPECT_EQ(seen.size(), before.size() + 1);
}

TEST_F(TrialsManagerTest, EntriesOfPointsContainTheReasonOfTheirChange) {
    using economy::BrokerageEntryAsset;
    const auto read = [](const char* text) {
        return TrialsManager::GetAtRiskContext(
            BrokerageEntryAsset(std::make_shared<const BrokerageEntryAsset::Message>(
                Parse<BrokerageEntryAsset::Message>(text))));
    };
    const auto context = read(
        "type: 'tar' extras {key: 'src' value {string_value: 'loss'}}"
        " extras {key: 'tier' value {number_value: 2.9}}");
    EXPECT_EQ(context->Source, "loss");
    // The fraction of 2.9 is cut off, not rounded.
    EXPECT_EQ(context->TierIndex, 2);
    // The entry has no such extra, so the number falls back to -1.
    EXPECT_EQ(context->Fight, -1);
    EXPECT_FALSE(read("type: 'itm'"));
}

}  // namespace
}  // namespace modes
