/*
 * Supplies the map with reward nodes and handles their selection. `MakeReward` returns a node at
 * once, either with a fixed icon or with empty reward data that `ShowCards` fills when the
 * asynchronous conversion ends. `MapVisibleRewardsFromNode` decides beforehand which rewards are
 * converted. `Claim` either runs the node's primary action directly or opens the side drawer. Both
 * entry points are handed out through `RewardNodeDataProvider`.
 */
#include "engine/device/Log.h"
#include "missions/assets/missions/common/encounters/encounters.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "platform/assets/Any.h"
#include "screens/fightsetup/MissionMapUtils.h"
#include "screens/missions/map/GridMapDataManager.h"
#include "screens/missions/map/GridMapSideDrawers.h"
#include "screens/missions/map/RewardAndSimpleNodes.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"

namespace ui {
namespace {

using missions::NodePtr;

// What a node displays, as chosen by `MapVisibleRewardsFromNode` and unpacked in `MakeReward`.
struct MapVisibleRewards {
    economy::BrokerageListPtr List;  ///< null for none
    bool IsPremium = false;          ///< there are extra rewards for the first time
};

/// Returns the first-time rewards until the player has claimed all of them, then the repeatable
/// ones. If there are no repeatable ones, the first-time rewards stay visible as claimed.
MapVisibleRewards MapVisibleRewardsFromNode(const missions::MissionWithState& mission,
                                            const NodePtr& node) {
    // Treats a null list like an empty one, so the conditions below need no separate null checks.
    const auto hasEntries = [](const economy::BrokerageListPtr& list) {
        return list && !list->BrokerageEntries().empty();
    };
    // Without success awards nothing is shown, even if the mission has first-time rewards for this
    // node.
    if (!node->SuccessAwards()) return {};
    const auto first = mission.GetFirstTimeRewardsByNode(node->ID());
    const bool hasImmediate = first && hasEntries(first->ImmediateRewards);
    const bool hasDeferred = first && hasEntries(first->DeferredRewards);
    // An empty part can't be pending. If the immediate rewards are claimed and the deferred ones
    // are not, the result is true, so the repeatable rewards stay hidden and the consolidated
    // branch shows both parts with their claimed state.
    const bool isPending = (hasImmediate && !first->ImmediateRewardsClaimed) ||
                           (hasDeferred && !first->DeferredRewardsClaimed);
    const auto list = std::make_shared<economy::SimpleBrokerageList>();
    const economy::BrokerageListPtr always = node->SuccessAwards()->DeferredAwards();
    if (hasEntries(always) && !isPending) {
        list->AddEntries(always->BrokerageEntries());
    } else if (first && (first->ImmediateRewardsClaimed || first->DeferredRewardsClaimed)) {
        first->AddToConsolidated(*list);  // marks rewards that were claimed
    } else if (first) {
        // Nothing has been claimed yet, so the entries need no marks and are added as they are,
        // immediate ones first.
        for (const auto& rewards : {first->ImmediateRewards, first->DeferredRewards}) {
            if (rewards) list->AddEntries(rewards->BrokerageEntries());
        }
    }
    return {hasEntries(list) ? list : nullptr, hasImmediate || hasDeferred};
}

// Swaps the template data for icon data. The node element is carried over because the new object
// would otherwise lose its link to the grid node, which may be set already when this runs after
// loading.
void ShowIcon(GridNodeData& node, const std::string& icon) {
    const auto sign = std::make_shared<IconGridNodeData>();
    sign->SetIcon(icon);
    sign->SetNodeElement(node.TemplateData()->NodeElement());
    node.SetTemplateData(sign);
    node.SetTemplateKey("IconGridNode");
}

void ShowCards(GridNodeData& node, const BrokerageItemCards& cards) {
    // Also the path for a failed load, which passes an empty list.
    if (cards.empty()) return ShowIcon(node, "node_state_border_tintable_default");
    for (const auto& card : cards) {
        card->SetTemplateKey(cards.size() > 2 ? "MapNodeBundleBrokeragePresentation"
                                              : "MapNodeBrokeragePresentation");
    }
    // The reference cast throws if the template data is of another type, so this must not run
    // after `ShowIcon` has replaced it.
    auto& rewards = dynamic_cast<BrokerageGridNodeData&>(*node.TemplateData());
    // Only the first two cards get a place of their own. With 5 cards, these two are set, all five
    // have the bundle key and the node uses "BrokerageGridBundleNode".
    rewards.SetPrimary(cards[0]);
    if (cards.size() > 1) rewards.SetSecondary(cards[1]);
    node.SetTemplateKey(cards.size() == 1   ? "BrokerageGridSingleNode"
                        : cards.size() == 2 ? "BrokerageGridPairNode"
                                            : "BrokerageGridBundleNode");
}

/// The cards are loaded asynchronously.
std::shared_ptr<GridNodeData> MakeReward(const missions::MissionWithState& mission,
                                         const NodePtr& node) {
    using missions::assets::missions::common::encounters::SuccessEncounter;
    const auto encounter = zek::assets::proto2any::common::TryUnpack<SuccessEncounter>(
        node->Encounter()->encounter_data().data());
    if (!encounter) return nullptr;
    auto shown = std::make_shared<GridNodeData>();
    const auto rewards = std::make_shared<BrokerageGridNodeData>();
    shown->SetTemplateData(rewards);
    // A configured icon takes precedence: the node returns here without looking up or loading any
    // rewards.
    if (!encounter->use_icon_node().empty()) {
        ShowIcon(*shown, encounter->use_icon_node());
        return shown;
    }
    const auto [list, isPremium] = MapVisibleRewardsFromNode(mission, node);
    rewards->SetIsPremium(isPremium);
    // Holds the node weakly, so a pending load doesn't keep it alive; if the node is gone by then,
    // the cards are dropped.
    const auto show = [weak = std::weak_ptr(shown)](const BrokerageItemCards& cards) {
        if (const auto node = weak.lock()) ShowCards(*node, cards);
    };
    base::FireAndForget<BrokerageItemCards>(
        BrokerageCardDataManager::Get().ConvertToBrokerageItemCardDataAsync(list),
        [show](const std::exception_ptr& error) {
            engine::Log::Exception(error, "Showing the rewards of a node");
            // After an error the node still gets a template, namely the default icon.
            show({});
        },
        show);
    return shown;
}

// Skips the drawer only if the node can be entered and is the sole accessible one. With two
// accessible nodes the drawer opens even if `canGo` is true, so that the player can compare before
// choosing.
base::Task<> Claim(const missions::MissionPtr& mission, const MissionMapNodeInfo& selected,
                   bool canGo) {
    const bool isOnlyChoosable = MissionMapUtils::GetAccessibleNodes(mission->Map()).size() == 1;
    if (canGo && isOnlyChoosable) {
        return GameUIManager::Ask(selected.PrimaryButtonAction, {});
    }
    GridMapSideDrawerOverlay::Open(
        "GridMapSideDrawerReward",
        std::make_shared<GridMapSideDrawerRewardData>(*mission, selected, canGo));
    // The task is complete as soon as the drawer is open; it doesn't wait for the player's
    // decision.
    return base::Task<>::FromResult();
}

}  // namespace

const GridNodeDataProvider RewardNodeDataProvider{MakeReward, Claim};

}  // namespace ui
