#pragma once

#include "ui/modals/DialogWithCloseTemplate.h"
#include "ui/widgets/brokerage/BrokerageItemCard.h"

namespace ui {

/// What an item is called and does.
class BrokerageItemDetailsModal : public DialogWithCloseTemplate<BrokerageItemDetailsModalData> {
protected:
    bool OnDataSourceChanged(BrokerageItemDetailsModalData* data) override;
};

}  // namespace ui
