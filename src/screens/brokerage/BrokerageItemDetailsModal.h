#pragma once

#include "ui/modals/DialogWithCloseTemplate.h"
#include "ui/widgets/brokerage/BrokerageItemCard.h"

namespace ui {

/// Shows an item's name and description.
class BrokerageItemDetailsModal : public DialogWithCloseTemplate<BrokerageItemDetailsModalData> {
protected:
    bool OnDataSourceChanged(BrokerageItemDetailsModalData* data) override;
};

}  // namespace ui
