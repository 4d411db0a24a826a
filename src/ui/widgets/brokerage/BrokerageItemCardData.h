#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/items/ItemVisualElementData.h"

namespace ui {

class BrokerageItemCard;

enum class BrokerageItemCardRarity : int32_t { Unknown, Common, Rare, Legendary };
/// Whether the player has the item already.
enum class BrokerageCardOrigin : int32_t { Unknown, Inventory, Reward };

class BrokerageItemCardFrameData : public ItemVisualElementData {
    UI_PROP(BrokerageItemCardRarity, Rarity)
};

/// An item, a reward or a cost as a card.
class BrokerageItemCardData : public BrokerageItemCardFrameData {
public:
    using NumberFormatter = std::function<std::string(int32_t)>;
    static std::string PlainNumber(int32_t number) { return StringUtils::FormatNumber(number); }

    UI_PROP(int32_t, Quantity)
    /// Of a cost. What the player has is the quantity then.
    UI_PROP(int32_t, RequiredQuantity)
    UI_PROP(bool, HasBalance)
    UI_PROP(int32_t, Balance)
    /// Whether there was no room for the item.
    UI_PROP(bool, Overflow)
    UI_PROP(bool, Highlight)
    /// The layout document of what is on the card, and its data.
    UI_PROP(std::string, TemplateKey)
    std::shared_ptr<VisualElementData> TemplateData;

    economy::BrokerageEntryPtr Source;           ///< may be null
    economy::PresentationEntryPtr Presentation;  ///< may be null
    BrokerageCardOrigin CardOrigin = BrokerageCardOrigin::Unknown;
    NumberFormatter QuantityNumberFormatter = PlainNumber;
    NumberFormatter RequiredQuantityNumberFormatter = PlainNumber;
    NumberFormatter BalanceNumberFormatter = PlainNumber;
    /// Instead of the item's details. Returns whether nobody else is to hear of the click.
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

/// What a card without a template of its own shows.
class StandardBrokeragePresentationData : public VisualElementData {
public:
    explicit StandardBrokeragePresentationData(economy::PresentationEntryPtr entry = {}) {
        SetBrokeragePresentationEntry(std::move(entry));
    }
    UI_PROP(economy::PresentationEntryPtr, BrokeragePresentationEntry)
};

/// A price: the resource to be paid, and whatever else.
class BrokerageCostData : public VisualElementData {
public:
    /// Without those that ask for nothing.
    explicit BrokerageCostData(const BrokerageItemCards& cards = {});
    void SetBrokerageCostItems(BrokerageItemCards cards);
    const BrokerageItemCards& BrokerageCostItems() const { return _items; }
    const BrokerageItemCardDataPtr& ResourceCostItemData() const { return _resource; }

private:
    BrokerageItemCards _items;
    BrokerageItemCardDataPtr _resource;
};

}  // namespace ui
