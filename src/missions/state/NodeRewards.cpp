/*
 * Turns the rewards held by map nodes into lists for the caller. First-time rewards are copied
 * entry by entry, while for pick encounters GetResolvedChoices walks the map once and the other
 * two functions build on its result.
 */
#include "missions/state/NodeRewards.h"

#include "missions/assets/missions/client/encounters/encounters.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/state/MissionWithState.h"
#include "zek/assets/brokerage/common/presentables/presentables.pb.h"

namespace missions {

using namespace assets::missions::client::encounters;
using zek::assets::brokerage::common::presentables::BrokerageClaimedPresentable;

void NodeFirstTimeRewards::AddToConsolidated(economy::SimpleBrokerageList& list) const {
    const auto add = [&list](const economy::BrokerageListPtr& rewards, bool isClaimed) {
        if (!rewards) return;
        for (const auto& entry : rewards->BrokerageEntries()) {
            // The claimed mark goes on a copy, because the source entry belongs to the node's own
            // list and must stay unmarked.
            auto copy = std::make_shared<economy::SimpleBrokerageEntry>(*entry);
            if (isClaimed) copy->AddPresentables(BrokerageClaimedPresentable());
            list.AddWithoutAggregation(std::move(copy));
        }
    };
    add(ImmediateRewards, ImmediateRewardsClaimed);
    add(DeferredRewards, DeferredRewardsClaimed);
}

int32_t NofMManager::NumNofMEncounters(const MapPtr& map) { return GetResolvedChoices(map).first; }

std::pair<int32_t, std::vector<economy::BrokerageListPtr>> NofMManager::GetResolvedChoices(
    const MapPtr& map) {
    std::pair<int32_t, std::vector<economy::BrokerageListPtr>> choices;
    for (const NodePtr& node : map ? map->Nodes() : MapWithState::NodeList()) {
        using zek::assets::proto2any::common::Is;
        if (!node->Encounter() ||
            !Is<PickNofMEncounter>(node->Encounter()->encounter_data().data())) {
            continue;
        }
        // Counted before the resolve data is checked, so three such encounters with one resolved
        // give 3 and a single list.
        ++choices.first;
        const auto& data = node->EncounterResolveData();
        const auto resolved = data ? data->TryUnpack<PickNofMEncounterResolveData>() : nullptr;
        // Data of another type and a pick without received entries add no list, though the
        // encounter has been counted.
        if (!resolved || resolved->received().entries().empty()) continue;
        choices.second.push_back(std::make_shared<const economy::BrokerageListAsset>(
            std::shared_ptr<const economy::BrokerageListAsset::Message>(resolved,
                                                                        &resolved->received())));
    }
    return choices;
}

std::pair<int32_t, economy::BrokerageListPtr> NofMManager::GetMergedChoices(
    const MissionWithState& mission) {
    const auto [count, received] = GetResolvedChoices(mission.Map());
    // Merging is skipped when nothing was received, so the caller gets null instead of an empty
    // list. A mission without a map gives 0 and null.
    return {count, received.empty() ? nullptr : economy::MergeBrokerageLists(received)};
}

}  // namespace missions
