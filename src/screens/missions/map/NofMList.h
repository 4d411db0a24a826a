#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/items/SelectionContainers.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

/// A reward that the player can pick.
class NofMCardData : public ItemVisualElementData {
public:
    explicit NofMCardData(const economy::StandardPresentationEntry& entry);

    const int Index;  ///< index in the list of all rewards on offer

    UI_PROP(std::string, Title)  ///< including the quantity
    UI_PROP(std::string, Description)
    UI_PROP(std::string, Icon)
};

class NofMCard : public VisualElementWithSubscriptionsOf<NofMCardData> {
protected:
    void Bind() override;
};

/// The rewards on offer and those that the player has picked. `MaxSelections` is 0 if nothing can
/// be picked any more. Must be created with `std::make_shared`.
class NofMListData : public MultiSelectDataContract,
                     public std::enable_shared_from_this<NofMListData> {
public:
    /// Loads the cards asynchronously. `chosen` holds the indices of the rewards that are picked
    /// already.
    void SetBrokerageList(economy::BrokerageListPtr list, std::vector<int> chosen = {});
    toolkit::ItemsPtr Items() const override { return toolkit::MakeItems(_cards); }
    /// Returns the indices of the picked rewards in the list.
    std::vector<int> Chosen() const;

    /// True if the player has picked as many as allowed.
    UI_PROP(bool, IsFull, false)

protected:
    void OnSelectedIndicesChanged(const std::vector<int>& indices) override;

private:
    std::vector<std::shared_ptr<NofMCardData>> _cards;
    std::vector<int> _given;  // the cards that were picked from the start
};

/// Shows the rewards as cards side by side, in the list view "n-of-m-list__list".
class NofMList : public ItemHorizontalListViewMultiSelectionContainer {
public:
    NofMList() : ItemHorizontalListViewMultiSelectionContainer("n-of-m-list__list") {}

protected:
    void Bind() override;
};

}  // namespace ui
