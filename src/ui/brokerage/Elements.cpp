#include "ui/brokerage/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/brokerage/BrokerageItemDetailsModal.h"
#include "ui/brokerage/BrokerageScreen.h"

namespace ui {

void RegisterBrokerageScreens(toolkit::ElementRegistry& registry) {
    registry.Add<BrokerageItemDetailsModal, BrokerageScreen>();
}

}  // namespace ui
