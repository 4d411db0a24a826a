/*
 * Registers the brokerage screens and their modal in the caller's registry, separately from the
 * other elements of the interface.
 */
#include "ui/brokerage/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/brokerage/BrokerageItemDetailsModal.h"
#include "ui/brokerage/BrokerageScreen.h"
#include "ui/brokerage/BrokerageTestScreen.h"

namespace ui {

void RegisterBrokerageScreens(toolkit::ElementRegistry& registry) {
    registry.Add<BrokerageItemDetailsModal, BrokerageScreen, BrokerageTestScreen>();
}

}  // namespace ui
