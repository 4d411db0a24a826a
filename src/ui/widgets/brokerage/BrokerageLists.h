#pragma once

#include "ui/core/utils/ListDisplayBinding.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/items/SelectionContainers.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

/// Item cards side by side, which may be made out of rewards or costs.
class BrokerageListData : public VisualElementData,
                          public IBindableListContainer,
                          public std::enable_shared_from_this<BrokerageListData> {
public:
    UI_PROP(toolkit::ItemsPtr, Items)
    void SetCards(const BrokerageItemCards& cards) { SetItems(toolkit::MakeItems(cards)); }
    int32_t Count() const override { return Items() ? Items()->Count() : 0; }

    const economy::BrokerageListPtr& BrokerageList() const { return _list; }
    /// Its cards come a little later.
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

/// Item cards of which the player chooses some.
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

/// What a price asks for, and whether the player has it: an icon, and the labels
/// "brokerage-resource-display__owned" and "brokerage-resource-display__required", which may be
/// missing.
class BrokerageResourceDisplay : public VisualElementWithSubscriptionsOf<BrokerageItemCardData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(BrokerageItemCardData* data) override;

private:
    void ShowNumbers(const BrokerageItemCardData* data);
};

}  // namespace ui
