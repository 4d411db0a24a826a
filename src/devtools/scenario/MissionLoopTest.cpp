/*
 * Plays the scenarios against a test game with a local server. The tests start a task, let the
 * game run until that task is done, and then call `Get`, which rethrows its error. They cover
 * repeated rounds, quitting in the middle, a start under adverse conditions, and resolving a fight
 * without playing it.
 */
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "devtools/scenario/ScenarioLauncher.h"
#include "devtools/scenario/ScenarioOps.h"
#include "economy/brokerage/DebugBrokerageManager.h"
#include "economy/inventory/InventoryManager.h"
#include "engine/core/LiveObjects.h"
#include "game/client/ZEK.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/MissionsService.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightingManager.h"
#include "platform/login/LoginManager.h"
#include "screens/fightsetup/MissionStartHelper.h"
#include "simulation/model/Events.h"
#include "simulation/session/Runners.h"
#include "ui/modals/ModalUtils.h"

namespace devtools {
namespace {

/// Saves a team of two heroes, with which missions then start.
void ChooseTwo() {
    // Needs a player with at least two characters.
    const auto heroes = game::ManagerOf<heroes::CharactersManager>().Characters();
    ui::MissionStartHelper::SaveSelectedTeamMembers("prg",
                                                    {{heroes[0]->ID(), ui::RosterPosition::Main},
                                                     {heroes[1]->ID(), ui::RosterPosition::Bench}});
}

TEST(MissionLoop, KnocksOutTheWholeTeamAndDoesNotLeak) {
    game::TestGame game{game::TestGame::AtHome()};
    game.Application->World().SetFocus(false);  // the developer uses other windows meanwhile
    int deaths = 0;
    const auto dying = simulation::Runners::Instance().OnEvent<simulation::EventDeathEvent>(
        [&](const auto&, const auto&) { ++deaths; });
    std::vector<int> left, deathsByRound;
    const auto loop =
        ScenarioLauncher::Start(2, {.OnIteration =
                                        [&](int) {
                                            left.push_back(engine::CountLiveObjects());
                                            // Taking the count and resetting it in one step keeps
                                            // the deaths of one round out of the next.
                                            deathsByRound.push_back(std::exchange(deaths, 0));
                                            ChooseTwo();
                                            return base::Task<>::FromResult();
                                        },
                                    .SnapshotPoint = MissionLoopScenario::SnapshotPoint::Home});
    // The first `Start` has claimed the launcher before it returned, so the second fails without
    // any frame having run. The running loop must not be disturbed by this.
    EXPECT_THROW(ScenarioLauncher::Start(1).Get(), base::InvalidOperationError);
    EXPECT_TRUE(game.RunWhile([&] { return !loop.IsDone(); }));
    // A failed loop is done as well, so only this call reveals its error.
    loop.Get();
    // The first round counts one death. The callback at its end saves a team of two, so the second
    // round must knock out both: 1, then 2.
    EXPECT_EQ(deathsByRound, std::vector({1, 2}));
    // Compares the end of round 2 with the end of round 1 rather than with the start, so that
    // objects which the first round creates once and keeps don't count as a leak.
    EXPECT_EQ(left.front(), left.back());
}

TEST(MissionLoop, IsCancelledWhenTheGameQuits) {
    game::TestGame game{{{"FirstGameState", game::GameStateHome::StateName}}};
    const auto loop = ScenarioLauncher::Start(1);
    game.Application->Run(2);
    base::MainThread::Post([&game] { game.Application->World().Quit(); });
    game.Application->Run(1);
    // Quitting reaches the loop through `LoopKeeper::OnQuit`, which cancels its token. The
    // launcher must be free again although the loop ended with an error.
    EXPECT_FALSE(ScenarioLauncher::IsRunning());
    EXPECT_THROW(loop.Get(), base::CancelledError);
}

TEST(MissionLoop, StartsDespiteAnotherActiveMissionAndMissingEnergy) {
    game::TestGame game{game::TestGame::AtHome()};
    const auto home = ScenarioOps::EnsureAtHome();
    ASSERT_TRUE(game.RunWhile([&] { return !home.IsDone(); }));
    const std::string me = game::ManagerOf<platform::LoginManager>().LocalPlayerID();
    game.Server.Players.Run(me, [](localserver::Player& player) {
        auto& saved = player.State<localserver::SavedMissions>();
        (*saved.mutable_completions())["harbor-lights"] = 1;
    });
    const auto energy = game::ManagerOf<economy::InventoryManager>().GetResource("energy/mission");
    // The wait below ends only when the balance differs from this one, so the test relies on
    // "night-market" costing energy.
    const auto before = energy->Quantity();
    const auto heroes = game::ManagerOf<heroes::CharactersManager>().Characters();
    const auto begun = game::ManagerOf<modes::FightingManager>().StartFightMission(
        "night-market", modes::FightingManager::CharacterList{heroes.begin(), heroes.end()});
    // The server sends the new balance as a notification, which can arrive after the response.
    ASSERT_TRUE(game.RunWhile([&] { return !begun.IsDone() || energy->Quantity() == before; }));
    begun.Get();
    // Takes the whole balance read at this moment. The wait that follows accepts a remainder of up
    // to 1.
    const auto taken = economy::DebugTake(*game::ZEK::CurrentRoot(),
                                          zek::assets::brokerage::common::NewBrokerageEntry(
                                              "rss", "energy/mission", energy->Quantity()));
    ASSERT_TRUE(game.RunWhile([&] { return !taken.IsDone() || energy->Quantity() > 1; }));
    (void)ui::ModalUtils::Inform("Meanwhile", "Something has come between.");

    const auto loop = ScenarioLauncher::Start(1);
    EXPECT_TRUE(game.RunWhile([&] { return !loop.IsDone(); }));
    loop.Get();
    // The loop must have abandoned this mission to be able to start its own.
    const auto& missions = game::ManagerOf<missions::MissionManager>();
    EXPECT_FALSE(missions.GetMission("night-market")->IsStarted());
}

// Takes the mission as far as its map with a team of its own, then has the node "brawl" resolved
// as won.
base::Task<> ResolveAFight() {
    co_await ScenarioOps::EnsureAtHome();
    ScenarioOps::GoToMission("harbor-lights");
    co_await ScenarioOps::WaitForAnyActiveScreen(
        {ScenarioOps::MissionMapScreenId, ScenarioOps::TeamSelectScreenId});
    co_await ScenarioOps::SelectFirstAvailableTeamFighter();
    co_await ScenarioOps::ClickActionButton("team-select-from-roster-screen__confirm-team");
    co_await ScenarioOps::WaitForActiveScreen(ScenarioOps::MissionMapScreenId);
    co_await ScenarioOps::AutoResolveEncounter("harbor-lights", "brawl", true);
}

TEST(ScenarioOps, ResolveAFightWithoutPlayingIt) {
    game::TestGame game{game::TestGame::AtHome()};
    const auto resolved = ResolveAFight();
    EXPECT_TRUE(game.RunWhile([&] { return !resolved.IsDone(); }));
    resolved.Get();
    // The mission's map is still on screen here; elsewhere the active mission's ID would be empty.
    // `AutoResolveEncounter` only logs the reply, so the node's state has to prove the success.
    const auto mission =
        game::ManagerOf<missions::MissionManager>().GetMission(ScenarioOps::GetActiveMissionId());
    EXPECT_EQ(mission->Map()->GetNode("brawl")->Complete(),
              missions::MapElementComplete::Completed);
}

}  // namespace
}  // namespace devtools
