/*
 * Indexes the lists of a mission state message by id, so that nodes, edges, gates and encounters
 * can be looked up without a scan. The constructor does the whole conversion once, and the lookups
 * then only read its results. The keys are views and the mapped values are pointers into the
 * message, so they are valid only as long as `State` keeps it alive.
 */
#include "missions/state/StateLists.h"

#include "missions/services/missions/game/v1/mission.pb.h"

namespace missions {

using namespace services::missions::game::v1;

namespace {

template <class List>
StateLists::Ids IdsOf(const List& list) {
    return {list.begin(), list.end()};
}

StateLists::ExecutorDatas DatasById(
    const google::protobuf::RepeatedPtrField<EncounterExecutorData>& datas) {
    StateLists::ExecutorDatas byId;
    for (const auto& data : datas) {
        // A record without data still takes its id, with null as its value, so a later record with
        // the same id is ignored even if it has data.
        byId.emplace(data.encounter_i_d(),
                     data.has_executor_data() ? &data.executor_data() : nullptr);
    }
    return byId;
}

}  // namespace

MapElementComplete StateLists::Progress::Complete(const std::string& id) const {
    // An id in both lists counts as completed. `Attempted` is never returned here.
    if (CompletedIds.contains(id)) return MapElementComplete::Completed;
    return PreviouslyCompletedIds.contains(id) ? MapElementComplete::PreviouslyCompleted
                                               : MapElementComplete::Incomplete;
}

MapElementReachability StateLists::Progress::Reachability(const std::string& id) const {
    if (!IsPlayed) return MapElementReachability::Reachable;
    // Checked before `ReachableIds`, so an id in both lists is choosable.
    if (ChoosableIds.contains(id)) return MapElementReachability::Choosable;
    return ReachableIds.contains(id) ? MapElementReachability::Reachable
                                     : MapElementReachability::Unreachable;
}

StateLists::StateLists(MissionStatePtr state)
    : IsNone(!state), State(state ? std::move(state) : std::make_shared<const MissionState>()) {
    // Read through the member, because the parameter has been moved from. `IsNone` is declared
    // before `State`, so it is set while the parameter still has its value.
    const MissionState& s = *State;
    const bool isPlayed = s.progress_state() == PROGRESS_STATE_STARTED;
    Nodes = {IdsOf(s.completed_nodes()), IdsOf(s.previously_completed_nodes()),
             IdsOf(s.reachable_nodes()), IdsOf(s.choosable_nodes()), isPlayed};
    Edges = {IdsOf(s.completed_edges()), IdsOf(s.previously_completed_edges()),
             IdsOf(s.reachable_edges()), IdsOf(s.choosable_edges()), isPlayed};
    LockedNodes = IdsOf(s.locked_nodes());
    FirstTimeImmediateClaimed = IdsOf(s.first_time_immediate_claimed_encounter_i_ds());
    FirstTimeDeferredClaimed = IdsOf(s.first_time_deferred_claimed_encounter_i_ds());
    MissionStartDatas = DatasById(s.encounter_mission_start_datas());
    StartDatas = DatasById(s.encounter_start_datas());
    ResolveDatas = DatasById(s.encounter_resolve_datas());
    for (const auto& awards : s.encounter_unwrapped_awards()) {
        UnwrappedAwards.emplace(awards.encounter_i_d(), awards.has_unwrapped_awards()
                                                            ? &awards.unwrapped_awards()
                                                            : nullptr);
    }
    for (const auto& gate : s.gate_states()) Gates.emplace(gate.gate_i_d(), &gate);
    if (s.has_mission_data()) {
        MissionData = std::make_shared<const MissionPayload>(Share(&s.mission_data()));
    }
}

MissionPayloadPtr StateLists::Payload(const ExecutorDatas& datas,
                                      const std::string& encounterID) const {
    const auto found = datas.find(encounterID);
    // An unknown id and a record without data both give null.
    if (found == datas.end() || !found->second) return nullptr;
    return std::make_shared<const MissionPayload>(Share(found->second));
}

}  // namespace missions
