#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/items/ItemVisualElementData.h"

namespace ui {

class BrokerageItemCard;

enum class BrokerageItemCardRarity : int32_t { Unknown, Common, Rare, Legendary };
/// Whether the item is already owned by the player.
enum class BrokerageCardOrigin : int32_t { Unknown, Inventory, Reward };

class BrokerageItemCardFrameData : public ItemVisualElementData {
    UI_PROP(BrokerageItemCardRarity, Rarity)
};

/// The data of an item card, which shows an item, a reward or a cost.
class BrokerageItemCardData : public BrokerageItemCardFrameData {
public:
    using NumberFormatter = std::function<std::string(int32_t)>;
    static std::string PlainNumber(int32_t number) { return StringUtils::FormatNumber(number); }

    UI_PROP(int32_t, Quantity)
    /// Set for costs. `Quantity` is then how much the player has.
    UI_PROP(int32_t, RequiredQuantity)
    UI_PROP(bool, HasBalance)
    UI_PROP(int32_t, Balance)
    /// Whether the inventory had no room for the item.
    UI_PROP(bool, Overflow)
    UI_PROP(bool, Highlight)
    /// The layout document of the card's content, and the data for it.
    UI_PROP(std::string, TemplateKey)
    std::shared_ptr<VisualElementData> TemplateData;

    economy::BrokerageEntryPtr Source;           ///< may be null
    economy::PresentationEntryPtr Presentation;  ///< may be null
    BrokerageCardOrigin CardOrigin = BrokerageCardOrigin::Unknown;
    NumberFormatter QuantityNumberFormatter = PlainNumber;
    NumberFormatter RequiredQuantityNumberFormatter = PlainNumber;
    NumberFormatter BalanceNumberFormatter = PlainNumber;
    /// Called on a click, instead of showing the item's details. Returns whether to stop the
    /// propagation of the click.
    std::function<bool(BrokerageItemCard&)> OnBrokerageItemCardClicked;
    bool SuppressDetailsModal = false;

    std::string EntryId() const { return Source ? Source->ID() : ""; }
    std::string EntryType() const { return Source ? Source->Type() : ""; }
    std::string PresentationIcon() const { return Presentation ? Presentation->Icon : ""; }
    std::string QuantityLabel() const { return QuantityNumberFormatter(Quantity()); }
    std::string RequiredQuantityLabel() const {
        return RequiredQuantityNumberFormatter(RequiredQuantity());
    }
    std::string BalanceLabel() const { return BalanceNumberFormatter(Balance()); }
    bool RequirementMet() const { return Quantity() >= RequiredQuantity(); }
    bool IsOwned() const { return CardOrigin == BrokerageCardOrigin::Inventory; }
    bool IsReward() const { return CardOrigin == BrokerageCardOrigin::Reward; }
};

using BrokerageItemCardDataPtr = std::shared_ptr<BrokerageItemCardData>;
using BrokerageItemCards = std::vector<BrokerageItemCardDataPtr>;

/// The data of the default content, for cards without a template of their own.
class StandardBrokeragePresentationData : public VisualElementData {
public:
    explicit StandardBrokeragePresentationData(economy::PresentationEntryPtr entry = {}) {
        SetBrokeragePresentationEntry(std::move(entry));
    }
    UI_PROP(economy::PresentationEntryPtr, BrokeragePresentationEntry)
};

/// A price, which consists of a resource and other items.
class BrokerageCostData : public VisualElementData {
public:
    /// Leaves out cards that require nothing.
    explicit BrokerageCostData(const BrokerageItemCards& cards = {});
    void SetBrokerageCostItems(BrokerageItemCards cards);
    const BrokerageItemCards& BrokerageCostItems() const { return _items; }
    const BrokerageItemCardDataPtr& ResourceCostItemData() const { return _resource; }

private:
    BrokerageItemCards _items;
    BrokerageItemCardDataPtr _resource;
};

}  // namespace ui
