#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "economy/brokerage/SimpleBrokerage.h"
#include "missions/state/MapWithState.h"

namespace missions {

class MissionWithState;

/// The rewards for winning an encounter for the first time. Lists are null if there are none.
struct NodeFirstTimeRewards {
    /// Adds a copy of each entry without merging any. Entries that the player has already received
    /// are marked as claimed.
    void AddToConsolidated(economy::SimpleBrokerageList& list) const;

    std::string NodeID;
    economy::BrokerageListPtr ImmediateRewards;
    bool ImmediateRewardsClaimed = false;
    economy::BrokerageListPtr DeferredRewards;
    bool DeferredRewardsClaimed = false;
};

/// Encounters in which the player picks some of the rewards on offer. Missions without a map have
/// none.
namespace NofMManager {

/// Counts both resolved and unresolved encounters.
int32_t NumNofMEncounters(const MapPtr& map);
/// Returns the number of such encounters on the map, and the rewards received in each resolved one.
std::pair<int32_t, std::vector<economy::BrokerageListPtr>> GetResolvedChoices(const MapPtr& map);
/// Returns the same number, and all received rewards as a single list; null if there are none.
std::pair<int32_t, economy::BrokerageListPtr> GetMergedChoices(const MissionWithState& mission);

}  // namespace NofMManager

}  // namespace missions
