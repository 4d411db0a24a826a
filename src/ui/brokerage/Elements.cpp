#include "ui/brokerage/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/brokerage/BrokerageItemDetailsModal.h"

namespace ui {

void RegisterBrokerageScreens(toolkit::ElementRegistry& registry) {
    registry.Add<BrokerageItemDetailsModal>();
}

}  // namespace ui
