/*
 * Turns UI messages about missions into calls on the managers and passes the outcome back to the
 * UI as a screen, a callback, a follow-up message or a ledger of what was exchanged.
 * TrovMissionHandlers binds each message type to its handler. The coroutines take their message by
 * value, because a reference could dangle once they have suspended. They keep no state between
 * messages: starting and completing a mission look it up again in MissionManager after the call,
 * and throw if its state shows that the call had no effect.
 */
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/handlers/Interludes.h"
#include "game/handlers/MissionMaps.h"
#include "game/handlers/Redirections.h"
#include "game/operators/UIMessageOperator.h"
#include "missions/assets/missions/client/encounters/encounters.pb.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "missions/state/MissionMessages.h"
#include "modes/fighting/FightingManager.h"
#include "modes/fighting/MissionFightElements.h"
#include "screens/fightsetup/TeamSelectFromRosterScreen.h"
#include "screens/missions/map/LeavingMissions.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

using missions::MissionManager;

// message.Mission must not be null, because it is dereferenced to work out the largest team that
// the roster screen may offer.
void OnTeamSelect(const ui::TrovTeamSelectMessage& message) {
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens) return;
    screens->ShowScreen<ui::TeamSelectFromRosterScreen>(
        std::make_shared<ui::TeamSelectFromRosterScreenData>(
            message.Mission, message.MissionDetails, modes::GetMaxTeamSize(*message.Mission)));
}

// The mission's own state decides whether the start succeeded, not the outcome of the call. An
// error is therefore dropped if the mission turns out to have started.
base::Task<> OnStartFightMission(ui::TrovStartFightMissionMessage message) {
    auto& manager = ManagerOf<MissionManager>();
    const auto started = ManagerOf<modes::FightingManager>().StartFightMission(message.MissionID,
                                                                               message.Characters);
    // Waiting for Ended() instead of the task itself leaves a failure in started.Error(), so that
    // the mission can be refreshed before anything is thrown.
    co_await started.Ended();
    // The mission may have started even though the response was lost.
    if (started.Error()) co_await manager.RefreshMission(message.MissionID).Ended();
    if (!manager.GetMission(message.MissionID)->IsStarted()) {
        // Get() rethrows the error of the call if there was one. The next line is reached only if
        // the call succeeded and the mission still hasn't started.
        started.Get();
        throw base::InvalidOperationError("The mission hasn't begun: " + message.MissionID);
    }
    // The step into the mission is handed over as a callback, with its own copy of the message, so
    // it doesn't depend on this handler's frame.
    co_await TellInterlude({message.MissionID, modes::InterludeType::Start}, [message] {
        ui::GameUIManager::SendUIMessage(
            ui::TrovGoToMissionMessage(message.MissionID, false, message.ClearToScreen));
    });
}

base::Task<> OnAbandonMission(ui::TrovAbandonMissionMessage message) {
    // If this throws, neither the callback nor the change of screen below happens, and the player
    // stays where they are.
    co_await ManagerOf<MissionManager>().AbandonMission(message.MissionID);
    if (message.Callback) message.Callback();
    if (message.ReturnToMissionSelect) {
        ui::MissionMapUtils::GoToMissionTypeSelect(message.MissionID, message.MissionType);
    }
}

base::Task<> OnCompleteMission(ui::TrovCompleteMissionMessage message) {
    auto& manager = ManagerOf<MissionManager>();
    const auto reply = co_await manager.CompleteMission(message.MissionID, message.ClaimRewards);
    // A completed mission must have left the ready state by now. The throw comes before the story
    // and the ledger, so neither is shown for a mission that is still open.
    if (manager.GetMission(message.MissionID)->IsReadyToComplete()) {
        throw base::InvalidOperationError("The server didn't complete " + message.MissionID);
    }
    // Don't wait for the story. It opens below the rewards, so the player sees it after them.
    base::FireAndForget(TellInterlude({message.MissionID, modes::InterludeType::End}),
                        [](const std::exception_ptr& error) {
                            // Nobody awaits this task, so its error has to be logged here. It
                            // doesn't affect the rewards.
                            engine::Log::Exception(error, "Showing the story after a mission");
                        });
    // Without an exchange there is nothing to list, so the handler ends without a ledger.
    if (!reply.has_exchange_result()) co_return;
    co_await UIMessageOperator::Process(ui::TrovTransactionLedgerMessage(
        std::make_shared<const economy::ExchangeResult>(reply.exchange_result())));
}

// This only moves the player and passes false to TellOfRedirection. The handlers that also start
// the encounter pass true.
base::Task<> OnMoveToEncounter(ui::TrovMoveToEncounter message) {
    TellOfRedirection(
        co_await ManagerOf<MissionManager>().MoveToNode(message.MissionID, message.EncounterID),
        false);
}

base::Task<> OnMoveToAndStart(ui::TrovMoveToAndStartEncounter message) {
    const auto reply = co_await ManagerOf<MissionManager>().MoveToAndStartEncounter(
        message.MissionID, message.EncounterID);
    // An empty reply carries neither a redirection nor an exchange, so there is nothing to report.
    if (!reply) co_return;
    TellOfRedirection(*reply, true);
    co_await UIMessageOperator::Process(ui::TrovTransactionLedgerMessage(Exchange(*reply)));
}

/// Starts a multiple-choice encounter and selects the first choice without asking the player.
base::Task<> OnMoveToAndChoose(ui::TrovMoveToAndChooseEncounter message) {
    using namespace missions::assets::missions::client::encounters;
    const auto reply = co_await ManagerOf<MissionManager>().MoveToAndStartEncounter(
        message.MissionID, message.EncounterID);
    if (!reply) co_return;
    const auto start = zek::assets::proto2any::common::TryUnpack<MultipleChoiceEncounterStartData>(
        reply->start_executor_data());
    // Start data of another type gives no `start`, and choices(0) below needs at least one entry.
    // In both cases the encounter stays started but unresolved.
    if (!start || start->choices().empty()) co_return;
    MultipleChoiceEncounterResolveData choice;
    // The server gets the ID of the choice and not its position, so the ID of entry 0 is sent, not
    // the number 0.
    choice.set_selected(start->choices(0).i_d());
    // `choice` is passed by address. It lives in the coroutine's frame and so outlasts the awaited
    // call.
    co_await ManagerOf<MissionManager>().ResolveEncounter(
        message.MissionID, message.EncounterID,
        missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS, &choice);
}

// Starts the encounter, by one of two routes, and then resolves it with the indices the player has
// already picked. The mission must be known to the manager, because the result of GetMission is
// dereferenced.
base::Task<> OnMoveToAndStartPickNofM(ui::TrovMoveToAndStartPickNofMEncounter message) {
    using namespace missions::assets::missions::client::encounters;
    auto& manager = ManagerOf<MissionManager>();
    const auto map = manager.GetMission(message.MissionID)->Map();
    // Without a map or a current node `here` is null, which leads to the normal route of moving
    // and starting in one call.
    const auto here = map ? map->HereNode() : nullptr;
    if (here && here->ID() == message.EncounterID) {
        // An earlier attempt moved the player here, but didn't resolve the encounter.
        co_await manager.StartEncounter(message.MissionID, message.EncounterID);
    } else {
        const auto started =
            co_await manager.MoveToAndStartEncounter(message.MissionID, message.EncounterID);
        // If TellOfRedirection returns true, the handler stops before the picks are sent, since
        // they were made for the encounter the player asked for.
        if (!started || TellOfRedirection(*started, true)) co_return;
    }
    PickNofMEncounterResolveData picks;
    // Order and duplicates are kept as the sender gave them: {0, 2} becomes two entries, 0 and
    // then 2.
    for (const int index : message.SelectedIndices) picks.add_selected_indices(index);
    const auto reply = co_await manager.ResolveEncounter(
        message.MissionID, message.EncounterID,
        missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS, &picks);
    co_await UIMessageOperator::Process(ui::TrovTransactionLedgerMessage(Exchange(reply)));
}

base::Task<> OnEvaluateRequirements(ui::TrovEvaluateMissionRequirementsMessage message) {
    co_await ManagerOf<missions::campaigns::CampaignManager>().EvaluateMissionsRequirements(
        message.MissionIDs, false);
    // Runs only if the evaluation didn't throw.
    if (message.OnComplete) message.OnComplete();
}

}  // namespace

void TrovMissionHandlers(Operator& registry) {
    registry.On<ui::TrovTeamSelectMessage>(OnTeamSelect);
    registry.On<ui::TrovStartFightMissionMessage>(OnStartFightMission);
    // OnStartFightMission also sends this message, so a started fight goes through the same
    // handler as a direct request to open a mission.
    registry.On<ui::TrovGoToMissionMessage>(GoToMission);
    registry.On<ui::TrovAbandonMissionMessage>(OnAbandonMission);
    registry.On<ui::TrovCompleteMissionMessage>(OnCompleteMission);
    registry.On<ui::TrovMoveToEncounter>(OnMoveToEncounter);
    registry.On<ui::TrovMoveToAndStartEncounter>(OnMoveToAndStart);
    registry.On<ui::TrovMoveToAndChooseEncounter>(OnMoveToAndChoose);
    registry.On<ui::TrovMoveToAndStartPickNofMEncounter>(OnMoveToAndStartPickNofM);
    registry.On<ui::TrovEvaluateMissionRequirementsMessage>(OnEvaluateRequirements);
}

}  // namespace game
