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

/// A mission's state with its lists turned into sets and maps, once for all that stands on the map.
/// Of several records with one id the first counts.
class StateLists {
public:
    using Ids = std::unordered_set<std::string_view>;
    template <class T>
    using ById = std::unordered_map<std::string_view, const T*>;
    using ExecutorDatas = ById<zek::assets::proto2any::common::Any>;

    /// What it says of nodes, or of edges.
    struct Progress {
        Ids CompletedIds, PreviouslyCompletedIds, ReachableIds, ChoosableIds;
        /// Before and after it is played, all can be reached.
        bool IsPlayed = false;

        MapElementComplete Complete(const std::string& id) const;
        MapElementReachability Reachability(const std::string& id) const;
    };

    /// Null for a mission that the player has no state of.
    explicit StateLists(MissionStatePtr state);

    /// The part of the state, which it keeps alive; null for null.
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
