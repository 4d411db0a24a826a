/*
 * Takes the player to the next thing to do in a mission. GoToMission refreshes the mission, waits
 * for its map and tries the ways on in a fixed order: team choice, an open fight, an open exit,
 * completion. The first that applies ends the call, except that a move to the exit without a
 * redirection goes on to completion. Both lookups give null when no step fits.
 */
#include "game/handlers/MissionRoad.h"

#include <algorithm>

#include "base/Operators.h"
#include "engine/device/Log.h"
#include "game/handlers/Redirections.h"
#include "game/platform/ZEK.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightingManager.h"
#include "screens/fightsetup/FighterSelectFromTeamScreen.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

using missions::MissionManager, missions::NodePtr;

/// The fight at which the player stands, or to which a step leads.
NodePtr NextFight(const missions::MapPtr& map) {
    const auto& fighting = ManagerOf<modes::FightingManager>();
    for (const NodePtr& node : MissionManager::GetNextIncompleteNodes(map->HereNode(), map)) {
        if (!node->IsLocked() && fighting.IsFightEncounter(*node)) return node;
    }
    return nullptr;
}

/// The way out, if a step leads there.
NodePtr NextExit(const missions::MapWithState& map) {
    // Without a current node the lookup gets an empty ID, so a null node is never dereferenced.
    const auto next = map.GetNextNodes(map.HereNode() ? map.HereNode()->ID() : "");
    const auto exit = std::ranges::find_if(
        next, [](const NodePtr& node) { return node->IsExit() && !node->IsLocked(); });
    return exit == next.end() ? nullptr : *exit;
}

void ChooseFighters(const missions::MissionPtr& mission, const NodePtr& fight) {
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens) return;
    const auto team = ManagerOf<modes::FightingManager>().GetFightEncounterTeam(mission);
    // This check must come before the one for the dead: all_of is true for an empty range, so a
    // team of nobody would count as a team of the dead.
    if (team.empty()) {
        throw base::InvalidOperationError("Nobody fights in the mission " + mission->ID());
    }
    const std::string id = screens->IdOf<ui::FighterSelectFromTeamScreen>();
    const auto data = std::make_shared<ui::FighterSelectFromTeamScreenData>(mission, fight, "");
    data->IgnoreDuplicates = false;  // it may show another fight
    if (screens->StackContains("HomeMenuScreen")) {
        screens->ClearToScreenWith("HomeMenuScreen", id, data);
    } else {
        screens->ShowScreen(id, data);
    }
    const auto isOut = [](const auto& hero) {
        return modes::CharacterWithHealth::IsDead(hero->NormalizedHealth());
    };
    // Whoever taps the mission twice is asked once.
    static ui::ModalUtils::Question question;
    if (!std::ranges::all_of(team, isOut) || question.IsOpen()) return;
    // Who can't revive anybody would never leave the mission.
    question = ui::ModalUtils::Confirm(
        ui::MissionStrings::AbandonMission, ui::MissionStrings::AbandonMissionDesc,
        [id = mission->ID()] {
            // Runs after ChooseFighters has returned, so it holds its own copy of the ID.
            ui::GameUIManager::SendUIMessage(ui::TrovAbandonMissionMessage(id));
        });
}

}  // namespace

// The ID is taken by value because the coroutine still reads it after its first suspension, when
// the caller's string may be gone.
base::Task<> GoToMission(std::string missionId) {
    const auto root = ZEK::CurrentRoot();  // for all that follows
    auto& manager = ManagerOf<MissionManager>();
    const missions::MissionPtr mission = co_await manager.RefreshMission(missionId);
    // Ends with whichever comes first, the assets or the closing of the root, so the map can still
    // be null below.
    co_await base::FirstAsync(mission->AssetObservable(), root->Closing());
    if (!mission->Map()) {
        engine::Log::Error("Home - could not find mission " + missionId);
        co_return;
    }
    if (!mission->IsStarted()) {
        const auto& campaigns = ManagerOf<missions::campaigns::CampaignManager>();
        co_return ui::GameUIManager::SendUIMessage(
            ui::TrovTeamSelectMessage(mission, campaigns.TryGetMissionDetails(mission->ID())));
    }
    if (const NodePtr fight = NextFight(mission->Map())) {
        co_return ChooseFighters(mission, fight);
    }
    // An exit counts only once no fight is open, and a mission that is ready to complete needs no
    // move.
    if (const NodePtr exit = NextExit(*mission->Map()); exit && !mission->IsReadyToComplete()) {
        const auto reply = co_await manager.MoveToNode(mission->ID(), exit->ID());
        if (TellOfRedirection(reply, true)) co_return;
    }
    // Asked again because the move above may have changed the answer: false before it and true
    // after it leads on to completion, while false both times throws.
    if (!mission->IsReadyToComplete()) {
        throw base::InvalidOperationError("Nothing leads on in the mission " + mission->ID());
    }
    ui::GameUIManager::SendUIMessage(ui::TrovCompleteMissionMessage(mission->ID(), true));
}

}  // namespace game
