/*
 * Copies the card, name and description of an item into the modal's elements whenever its data
 * changes.
 */
#include "screens/brokerage/BrokerageItemDetailsModal.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

bool BrokerageItemDetailsModal::OnDataSourceChanged(BrokerageItemDetailsModalData* data) {
    // Null leaves the old contents in place, but still goes on to the base class, whose result is
    // returned.
    if (data) {
        MustQ<BrokerageItemCard>(*this).SetDataSource(data->CardData);
        MustQ<toolkit::Label>(*this, "brokerage-item-details-modal__name")
            .SetText(StringsBase::GetString(data->Name));
        ShowText(*this, "brokerage-item-details-modal__description",
                 StringsBase::GetString(data->Description));
    }
    return DialogWithCloseTemplate::OnDataSourceChanged(data);
}

}  // namespace ui
