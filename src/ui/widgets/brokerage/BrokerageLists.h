#pragma once

#include "ui/core/utils/ListDisplayBinding.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/items/SelectionContainers.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

/// A row of item cards. They are set directly, or created from a list of rewards or costs.
class BrokerageListData : public VisualElementData,
                          public IBindableListContainer,
                          public std::enable_shared_from_this<BrokerageListData> {
public:
    UI_PROP(toolkit::ItemsPtr, Items)
    void SetCards(const BrokerageItemCards& cards) { SetItems(toolkit::MakeItems(cards)); }
    int32_t Count() const override { return Items() ? Items()->Count() : 0; }

    const economy::BrokerageListPtr& BrokerageList() const { return _list; }
    /// The cards are created asynchronously.
    void SetBrokerageList(economy::BrokerageListPtr list);

private:
    economy::BrokerageListPtr _list;
    LatestRequest _cards;
};

/// Shows a `BrokerageListData`.
class BrokerageList : public ItemViewSingleSelectionContainer {
public:
    BrokerageList() : ItemViewSingleSelectionContainer("brokerage-list__list") {}
};

/// Item cards of which the player can select several.
class BrokerageListMultiSelectData : public MultiSelectDataContract {
public:
    toolkit::ItemsPtr Items() const override { return toolkit::MakeItems(_cards); }
    const BrokerageItemCards& BrokerageItems() const { return _cards; }
    void SetBrokerageItems(BrokerageItemCards cards);

protected:
    void OnSelectedIndicesChanged(const std::vector<int>& indices) override;

private:
    BrokerageItemCards _cards;
};

class BrokerageListMultiSelect : public ItemHorizontalListViewMultiSelectionContainer {
public:
    BrokerageListMultiSelect()
        : ItemHorizontalListViewMultiSelectionContainer("brokerage-list-multi-select__list") {}
};

/// Shows what a price requires, and how much of that the player has: an icon, and the optional
/// labels "brokerage-resource-display__owned" and "brokerage-resource-display__required".
class BrokerageResourceDisplay : public VisualElementWithSubscriptionsOf<BrokerageItemCardData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(BrokerageItemCardData* data) override;

private:
    void ShowNumbers(const BrokerageItemCardData* data);
};

}  // namespace ui
