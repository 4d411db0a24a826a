#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/items/SelectionContainers.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

/// A reward that the player may choose.
class NofMCardData : public ItemVisualElementData {
public:
    explicit NofMCardData(const economy::StandardPresentationEntry& entry);

    const int Index;  ///< its place among all that is on offer

    UI_PROP(std::string, Title)  ///< with its amount
    UI_PROP(std::string, Description)
    UI_PROP(std::string, Icon)
};

class NofMCard : public VisualElementWithSubscriptionsOf<NofMCardData> {
protected:
    void Bind() override;
};

/// What is on offer, and what the player has chosen of it: `MaxSelections` is 0 where there is
/// nothing to choose any more. Always made with `std::make_shared`.
class NofMListData : public MultiSelectDataContract,
                     public std::enable_shared_from_this<NofMListData> {
public:
    /// The cards come a little later, chosen those whose places in the list are given.
    void SetBrokerageList(economy::BrokerageListPtr list, std::vector<int> chosen = {});
    toolkit::ItemsPtr Items() const override { return toolkit::MakeItems(_cards); }
    /// As places in the list.
    std::vector<int> Chosen() const;

    /// As many are chosen as may be.
    UI_PROP(bool, IsFull, false)

protected:
    void OnSelectedIndicesChanged(const std::vector<int>& indices) override;

private:
    std::vector<std::shared_ptr<NofMCardData>> _cards;
    std::vector<int> _given;  // the cards that were chosen before
};

/// Cards side by side, in the list view "n-of-m-list__list".
class NofMList : public ItemHorizontalListViewMultiSelectionContainer {
public:
    NofMList() : ItemHorizontalListViewMultiSelectionContainer("n-of-m-list__list") {}

protected:
    void Bind() override;
};

}  // namespace ui
