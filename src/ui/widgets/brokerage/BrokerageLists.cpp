/*
 * Supplies the data behind rows of item cards and draws the display of a price. A list of rewards
 * or costs is handed to the card data manager, whose cards come back through a callback into
 * SetCards, whereas the multi-select data holds its cards directly and marks them by index.
 */
#include "ui/widgets/brokerage/BrokerageLists.h"

#include <algorithm>

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"

namespace ui {

void BrokerageListData::SetBrokerageList(economy::BrokerageListPtr list) {
    // Setting the same list again starts no second conversion.
    if (list == _list) return;
    _list = std::move(list);
    BrokerageCardDataManager::Get().ConvertToBrokerageItemCardData(
        _list,
        WhileLatest(*this, _cards, [this](const BrokerageItemCards& cards) { SetCards(cards); }));
}

void BrokerageListMultiSelectData::SetBrokerageItems(BrokerageItemCards cards) {
    // The cards are replaced before the notification because Items() builds its result from them.
    _cards = std::move(cards);
    NotifyAndPublish("Items");
}

void BrokerageListMultiSelectData::OnSelectedIndicesChanged(const std::vector<int>& indices) {
    // Every card is written, so those missing from `indices` lose their selection: with three
    // cards, {0, 2} gives true, false, true. An index beyond the cards matches nothing.
    for (size_t i = 0; i < _cards.size(); ++i) {
        _cards[i]->SetIsItemSelected(std::ranges::find(indices, static_cast<int>(i)) !=
                                     indices.end());
    }
}

void BrokerageResourceDisplay::Bind() {
    for (const char* const number : {"Quantity", "RequiredQuantity"}) {
        RegisterPropertyChangeCallback(
            number, [this](const BrokerageItemCardData& data) { ShowNumbers(&data); });
    }
}

bool BrokerageResourceDisplay::OnDataSourceChanged(BrokerageItemCardData* data) {
    // This changes the card data itself, before ShowNumbers reads the label, and replaces a
    // formatter set earlier.
    if (data) data->RequiredQuantityNumberFormatter = BrokerageItemCardData::PlainNumber;
    MustQ<TrovImage>(*this, "brokerage-resource-display__icon")
        .SetImageIfThere(data ? data->PresentationIcon() : "");
    ShowNumbers(data);
    return data != nullptr;
}

void BrokerageResourceDisplay::ShowNumbers(const BrokerageItemCardData* data) {
    EnableClass("brokerage-resource-display--requirement-met", data && data->RequirementMet());
    // The slash belongs to the owned amount: 3 of 5 is written as "3/" and "5", so a layout
    // without the first label shows a plain "5".
    WriteText(*this, "brokerage-resource-display__owned", data ? data->QuantityLabel() + "/" : "");
    WriteText(*this, "brokerage-resource-display__required",
              data ? data->RequiredQuantityLabel() : "");
}

}  // namespace ui
