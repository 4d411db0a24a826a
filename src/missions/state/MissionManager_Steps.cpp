/*
 * Sends the player's steps to the mission service and brings the local missions up to date from
 * the replies. A step builds its request with For and passes the pending reply to
 * ExecuteAndApplyState, which applies the mission state found by StateOf before the caller gets
 * the reply. Starting, abandoning and completing a mission also reschedule the local
 * notifications. The requirement and history queries return their answers without applying a
 * state, and the node helpers work on the local map without calling the service.
 */
#include "base/Operators.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "missions/state/MissionMessages.h"
#include "platform/core/Root.h"
#include "platform/push/PushNotificationsManager.h"

/// The player's actions in missions.
namespace missions {

using namespace services::missions::game::v1;

namespace {

/// Returns a request for the mission. If the caller has any data, it is packed into the field that
/// `place` returns.
template <class Request>
Request For(const std::string& missionID, MissionManager::Payload data = nullptr,
            zek::assets::proto2any::common::Any* (Request::*place)() = nullptr) {
    Request request;
    request.set_mission_i_d(missionID);
    // Without data the field stays unset and `place` isn't called; with data, `place` must not be
    // null. Packing happens before the request is returned, so a caller may change or reuse its
    // message once the step method has returned.
    if (data) *(request.*place)() = zek::assets::proto2any::common::Pack(*data);
    return request;
}

// This reply has a list of states, of which only the first is used. As a non-template, this
// overload wins over the template below. The pointer leads into the reply and is valid only as
// long as the reply is.
const MissionState* StateOf(const MissionStatesResponse& reply) {
    return reply.mission_states().empty() ? nullptr : &reply.mission_states(0);
}

template <class Reply>
const MissionState* StateOf(const Reply& reply) {
    return reply.has_mission_state() ? &reply.mission_state() : nullptr;
}

}  // namespace

// If the call fails, the co_await throws, so neither the state nor the notifications are touched
// and the caller gets the exception. The reply is returned even if its state isn't applied.
template <class Reply>
base::Task<Reply> MissionManager::ExecuteAndApplyState(base::Task<Reply> call, bool reschedule) {
    const auto hold = Hold();
    const int session = _session;
    Reply reply = co_await std::move(call);
    // A reply that arrives after _session has changed belongs to the earlier session, so its state
    // must not get into the current missions. The state is applied first, then the notifications
    // are rescheduled.
    if (session == _session) {
        if (const MissionState* const state = StateOf(reply)) ApplyStateToMission(*state);
        if (reschedule) RescheduleLocalNotifications();
    }
    co_return reply;
}

/// Some local notifications announce the end of a mission.
void MissionManager::RescheduleLocalNotifications() {
    auto* const notifications = Root().GetManagerOfType<platform::PushNotificationsManager>();
    if (!notifications) return;
    // The step doesn't wait for this: a failure is only logged and can't make a step fail that the
    // server has already accepted.
    base::FireAndForget(notifications->RescheduleLocalNotifications(),
                        [hold = Hold(), this](const std::exception_ptr& error) {
                            Logger().Logf(platform::LogLevel::Warn,
                                          "Failed to reschedule local notifications: {0}", error);
                        });
}

base::Task<MissionStatesResponse> MissionManager::StartMission(const std::string& missionID,
                                                               Payload data) {
    return ExecuteAndApplyState(
        _client
            .StartMission(For<StartMissionRequest>(NormalizeMissionID(missionID), data,
                                                   &StartMissionRequest::mutable_mission_data))
            .Response(),
        true);
}

base::Task<MissionStatesResponse> MissionManager::AbandonMission(const std::string& missionID) {
    return ExecuteAndApplyState(
        _client.AbandonMission(For<AbandonMissionRequest>(NormalizeMissionID(missionID)))
            .Response(),
        true);
}

base::Task<CompleteMissionResponse> MissionManager::CompleteMission(const std::string& missionID,
                                                                    bool claimRewards) {
    auto request = For<CompleteMissionRequest>(missionID);
    request.set_claim_rewards(claimRewards);
    return ExecuteAndApplyState(_client.CompleteMission(std::move(request)).Response(), true);
}

base::Task<EncounterOpResponse> MissionManager::MoveToNode(const std::string& missionID,
                                                           const std::string& nodeID) {
    auto request = For<MoveToNodeRequest>(missionID);
    request.set_to(nodeID);
    return ExecuteAndApplyState(_client.MoveToNode(std::move(request)).Response());
}

base::Task<std::optional<EncounterOpResponse>> MissionManager::MoveToAndStartEncounter(
    const std::string& missionID, const std::string& nodeID, Payload data) {
    using Result = std::optional<EncounterOpResponse>;
    // A mission that isn't in _missions gives an empty result without a call to the server, so
    // callers must tell this apart from a reply.
    if (!_missions.contains(missionID)) return base::Task<Result>::FromResult(std::nullopt);
    auto request = For<MoveToAndStartEncounterRequest>(
        missionID, data, &MoveToAndStartEncounterRequest::mutable_encounter_start_data);
    request.set_to(nodeID);
    // Turns the task of a reply into a task of an optional. The lambda is gone when the coroutine
    // resumes, so it must not capture anything; the task is a by-value parameter because
    // parameters live on in the coroutine's frame.
    const auto wrap = [](base::Task<EncounterOpResponse> reply) -> base::Task<Result> {
        co_return co_await std::move(reply);
    };
    return wrap(
        ExecuteAndApplyState(_client.MoveToAndStartEncounter(std::move(request)).Response()));
}

base::Task<EncounterOpResponse> MissionManager::StartEncounter(const std::string& missionID,
                                                               const std::string& encounterID,
                                                               Payload data) {
    auto request = For<StartEncounterRequest>(missionID, data,
                                              &StartEncounterRequest::mutable_encounter_start_data);
    request.set_encounter_i_d(encounterID);
    return ExecuteAndApplyState(_client.StartEncounter(std::move(request)).Response());
}

base::Task<EncounterOpResponse> MissionManager::ResolveEncounter(const std::string& missionID,
                                                                 const std::string& encounterID,
                                                                 ResolveState state, Payload data,
                                                                 platform::CallOptions options) {
    auto request = For<ResolveEncounterRequest>(
        missionID, data, &ResolveEncounterRequest::mutable_encounter_resolve_data);
    request.set_encounter_i_d(encounterID);
    request.set_resolve_state(state);
    return ExecuteAndApplyState(
        _client.ResolveEncounter(std::move(request), std::move(options)).Response());
}

base::Task<MissionRequirementEvaluationResponse> MissionManager::EvaluateMissionRequirement(
    MissionRequirementEvaluationRequest request) {
    return _client.EvaluateMissionRequirement(std::move(request)).Response();
}

base::Task<MissionsRequirementsEvaluationResponse> MissionManager::EvaluateMissionsRequirements(
    MissionsRequirementsEvaluationRequest request) {
    return _client.EvaluateMissionsRequirements(std::move(request)).Response();
}

base::Task<std::map<std::string, MissionCompletionHistorical>>
MissionManager::GetMissionCompletionHistoricalData(Ids missionIDs) {
    MissionCompletionHistoricalRequest request;
    request.mutable_mission_i_ds()->Assign(missionIDs.begin(), missionIDs.end());
    const auto reply = co_await _client.GetHistoricalCompletionForMissions(std::move(request));
    std::map<std::string, MissionCompletionHistorical> byId;
    for (const auto& completion : reply.mission_completions()) {
        // Entries without an ID are dropped, and of several entries with the same ID the last one
        // wins. A requested mission without an entry is missing from the map, so look it up with
        // find or contains.
        if (!completion.mission_i_d().empty()) byId[completion.mission_i_d()] = completion;
    }
    co_return byId;
}

MapWithState::NodeList MissionManager::GetNextIncompleteNodes(const NodePtr& from,
                                                              const MapPtr& map) {
    if (!from || !map) return {};
    // An incomplete node is its own answer, even if it has no encounter. From a completed node the
    // search goes just one step: if it leads to b with an open encounter and to c without any, the
    // result is {b}, and nothing behind c is considered.
    if (from->Complete() != MapElementComplete::Completed) return {from};
    MapWithState::NodeList next = map->GetNextNodes(from->ID());
    std::erase_if(next, [](const NodePtr& node) {
        return !node->Encounter() || node->Complete() == MapElementComplete::Completed;
    });
    return next;
}

base::Observable<MapWithState::NodeList> MissionManager::ObserveNextIncompleteNodes(
    const MissionPtr& mission) {
    if (!mission->Map()) throw base::ArgumentError("Mission has no map");
    // The lambda shares ownership of the mission, which thus lives as long as the observable needs
    // it. The map is read anew for each value, and a null node gives an empty list.
    return mission->Map()->HereNodeAsObservable().Select(
        [mission](const NodePtr& here) { return GetNextIncompleteNodes(here, mission->Map()); });
}

}  // namespace missions
