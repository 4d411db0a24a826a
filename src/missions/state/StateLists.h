#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

#include "missions/services/missions/common/v1/missions.fwd.h"
#include "missions/services/missions/game/v1/mission.fwd.h"
#include "missions/state/MissionPayload.h"

namespace missions {

using MissionState = services::missions::game::v1::MissionState;
using MissionStatePtr = std::shared_ptr<const MissionState>;

enum class MapElementComplete : int32_t { Incomplete, PreviouslyCompleted, Attempted, Completed };
enum class MapElementReachability : int32_t { Unreachable, Reachable, Choosable };

/// A mission's state with its lists converted to sets and maps, shared by all elements of the map.
/// If several records have the same id, the first one counts.
class StateLists {
public:
    using Ids = std::unordered_set<std::string_view>;
    template <class T>
    using ById = std::unordered_map<std::string_view, const T*>;
    using ExecutorDatas = ById<zek::assets::proto2any::common::Any>;

    /// The progress of nodes or of edges.
    struct Progress {
        Ids CompletedIds, PreviouslyCompletedIds, ReachableIds, ChoosableIds;
        /// Everything is reachable unless the mission is being played.
        bool IsPlayed = false;

        MapElementComplete Complete(const std::string& id) const;
        MapElementReachability Reachability(const std::string& id) const;
    };

    /// Null stands for a mission of which the player has no state.
    explicit StateLists(MissionStatePtr state);

    /// Returns a pointer to a part of the state that keeps the whole state alive; null for null.
    template <class T>
    std::shared_ptr<const T> Share(const T* part) const {
        return part ? std::shared_ptr<const T>(State, part) : nullptr;
    }
    MissionPayloadPtr Payload(const ExecutorDatas& datas, const std::string& encounterID) const;

    const bool IsNone;
    const MissionStatePtr State;  ///< never null
    Progress Nodes;
    Progress Edges;
    Ids LockedNodes;
    Ids FirstTimeImmediateClaimed;
    Ids FirstTimeDeferredClaimed;
    ExecutorDatas MissionStartDatas;
    ExecutorDatas StartDatas;
    ExecutorDatas ResolveDatas;
    ById<services::missions::common::v1::UnwrappedEncounterAwards> UnwrappedAwards;
    ById<services::missions::common::v1::GateState> Gates;
    MissionPayloadPtr MissionData;
};

}  // namespace missions
