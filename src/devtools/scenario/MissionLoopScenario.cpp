/*
 * Drives rounds of one mission from home into a fight, through a defeat and back home. `Run`
 * strings the steps together, and `BeginFight` does the branching: it clears away a running
 * mission, tops up the energy, picks the mission and follows whichever screen the game shows next.
 * Each step waits for the state that the next one needs, so their order matters, and the first
 * step that fails ends the whole loop with its error.
 */
#include "devtools/scenario/MissionLoopScenario.h"

#include "base/CompositeFormat.h"
#include "base/Operators.h"
#include "base/Text.h"
#include "devtools/scenario/ScenarioOps.h"
#include "economy/brokerage/BrokerageManager.h"
#include "economy/brokerage/DebugBrokerageManager.h"
#include "game/client/ZEK.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/state/MissionManager.h"
#include "pursuits/activities/ActivitiesManager.h"

namespace devtools::MissionLoopScenario {

using base::CancellationToken, base::Task;
using ScenarioOps::MissionFlowProgress;

namespace {

/// A mission that every player can start, and that begins with a fight.
constexpr const char* Mission = "harbor-lights";

/// Abandons the running story mission, since no other one can start before that.
Task<> AbandonRunning(CancellationToken token) {
    for (const auto& [category, mission] :
         game::ManagerOf<pursuits::ActivitiesManager>().Activities()) {
        // Activities of other categories are left running.
        if (category != "prg") continue;
        ScenarioOps::Log("mission '" + mission + "' already started, abandoning to start fresh");
        co_await ScenarioOps::AbandonMission(mission, token);
    }
}

/// Grants the energy that the mission costs, so that the player can't run out of it during the
/// loop.
Task<> GiveMissingEnergy() {
    const auto mission = game::ManagerOf<missions::MissionManager>().GetMission(Mission);
    co_await base::FirstAsync(mission->AssetObservable());
    const auto costs = mission->CostToStart();
    if (!costs) co_return;
    const auto payment =
        co_await game::ManagerOf<economy::BrokerageManager>().CanTake(costs, false);
    if (payment.CanTake) co_return;
    ScenarioOps::Log("the player can't afford the mission; adding its cost to the inventory");
    economy::DebugBrokerageManager::Items items;
    // Each entry of the cost is copied as it is; what the player already holds isn't subtracted.
    for (const auto& cost : costs->BrokerageEntries()) {
        items.push_back(
            zek::assets::brokerage::common::NewBrokerageEntry(cost->Type(), cost->ID(), cost->Q()));
    }
    co_await game::ManagerOf<economy::DebugBrokerageManager>().DEBUG_GiveMeItems(std::move(items));
}

// Opens the mission list, selects the mission there and returns the screen that follows. The list
// is searched by displayed title, so the mission's ID is first turned into its title through the
// campaigns.
Task<MissionFlowProgress> PickMission(CancellationToken token) {
    ScenarioOps::GoToMissionSelectViaLink(Mission);
    co_await ScenarioOps::WaitForActiveScreen(ScenarioOps::MissionSelectScreenId, token);
    const auto details =
        game::ManagerOf<missions::campaigns::CampaignManager>().TryGetMissionDetails(Mission);
    if (!details) throw base::NotFoundError("no campaign has the mission " + std::string(Mission));
    co_await ScenarioOps::ClickMissionListItem(details->Title(), token);
    co_return co_await ScenarioOps::WaitForMissionFlowProgress(token);
}

/// Completes when the fight has been entered.
Task<> BeginFight(CancellationToken token) {
    using enum MissionFlowProgress;
    co_await AbandonRunning(token);
    co_await GiveMissingEnergy();
    MissionFlowProgress progress = co_await PickMission(token);
    if (progress == DrawerOpened) {
        co_await ScenarioOps::ClickActionButtonByStyle(ui::StandardButtonStyle::Primary, token);
        // `WaitForMissionFlowProgress` tests for the drawer before the team selection, so a drawer
        // that is still closing would be reported a second time.
        co_await ScenarioOps::WaitForHidden(ScenarioOps::SideDrawerMissionSelectId, token);
        progress = co_await ScenarioOps::WaitForMissionFlowProgress(token);
    }
    // Confirms both the team and, later, the fighter chosen from it.
    static constexpr const char* go = "team-select-from-roster-screen__confirm-team";
    if (progress == TeamSelect) {
        co_await ScenarioOps::SelectFirstAvailableTeamFighter(token);
        co_await ScenarioOps::ClickActionButton(go, token);
        co_await ScenarioOps::WaitForActiveScreen(ScenarioOps::MissionMapScreenId, token);
    }
    // After a confirmed team, `progress` is still `TeamSelect`, so that path continues here as
    // `MissionMap` does. Only a mission that went straight into gameplay skips the map.
    if (progress != Gameplay) {
        co_await ScenarioOps::SelectFirstAvailableFightNode(token);
        co_await ScenarioOps::WaitForActiveScreen(ScenarioOps::FighterSelectFromTeamScreenId,
                                                  token);
        co_await ScenarioOps::ClickActionButton(go, token);
        co_await ScenarioOps::WaitForGameplayState(token);
    }
    co_await ScenarioOps::WaitForWorldStateFight(token);
}

// Calls the callback if one is set, the round has reached the chosen point and the filter admits
// its number. A filter of {2} admits only round 2, an empty set admits none, and no filter admits
// all. Otherwise the task returned is already complete, so the round goes on.
Task<> FireIfRequested(const Options& options, int iteration, SnapshotPoint point) {
    const auto& filter = options.OnIterationFilter;
    const bool isWanted = point == options.SnapshotPoint && options.OnIteration &&
                          (!filter || filter->contains(iteration));
    return isWanted ? options.OnIteration(iteration) : Task<>::FromResult();
}

}  // namespace

Task<> Run(int iterations, Options options, CancellationToken token) {
    // Shared by all operations, and not restored when the loop ends.
    ScenarioOps::Verbose = options.Verbose;
    std::vector<std::string> filter;
    for (const int each : options.OnIterationFilter.value_or(std::set<int>())) {
        filter.push_back(std::to_string(each));
    }
    ScenarioOps::Log(base::CompositeFormat(
        "=== begin mission loop, iterations={0}, onIterationFilter=[{1}], snapshotPoint={2}, "
        "verbose={3} ===",
        iterations, options.OnIterationFilter ? base::Join(filter, ",") : "all",
        std::string(base::TextOf(options.SnapshotPoint)), options.Verbose ? "True" : "False"));
    for (int i = 1; i <= iterations; ++i) {
        ScenarioOps::Log(base::CompositeFormat("--- iter {0}/{1} ---", i, iterations));
        co_await ScenarioOps::EnsureAtHome(token);
        co_await BeginFight(token);
        co_await FireIfRequested(options, i, SnapshotPoint::FightBegin);
        co_await ScenarioOps::LoseFight(token);
        // `LoseFight` also returns when gameplay was left without a result on screen, so the
        // result is awaited separately.
        co_await ScenarioOps::WaitForShowing(ScenarioOps::PostMatchScreenId, token);
        co_await FireIfRequested(options, i, SnapshotPoint::PostFight);
        co_await ScenarioOps::EnsureAtHome(token);
        // Lets asset loading come to rest, so that a callback at `Home` finds comparable
        // conditions in each round.
        co_await ScenarioOps::ScreenSettle(token);
        co_await FireIfRequested(options, i, SnapshotPoint::Home);
    }
    ScenarioOps::Log(
        base::CompositeFormat("=== mission loop complete ({0} iterations) ===", iterations));
}

}  // namespace devtools::MissionLoopScenario
