#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "economy/brokerage/SimpleBrokerage.h"
#include "missions/state/MapWithState.h"

namespace missions {

class MissionWithState;

/// What an encounter gives when it is won for the first time; null for what it doesn't.
struct NodeFirstTimeRewards {
    /// Adds copies of all entries as they are, those marked that the player has.
    void AddToConsolidated(economy::SimpleBrokerageList& list) const;

    std::string NodeID;
    economy::BrokerageListPtr ImmediateRewards;
    bool ImmediateRewardsClaimed = false;
    economy::BrokerageListPtr DeferredRewards;
    bool DeferredRewardsClaimed = false;
};

/// The encounters in which the player picks some of the rewards on offer. All take null for a
/// mission without a map.
namespace NofMManager {

/// Resolved or not.
int32_t NumNofMEncounters(const MapPtr& map);
/// The choices on the way, with what the player has received in each that is resolved.
std::pair<int32_t, std::vector<economy::BrokerageListPtr>> GetResolvedChoices(const MapPtr& map);
/// The rewards of all choices as one list; null for nothing.
std::pair<int32_t, economy::BrokerageListPtr> GetMergedChoices(const MissionWithState& mission);

}  // namespace NofMManager

}  // namespace missions
