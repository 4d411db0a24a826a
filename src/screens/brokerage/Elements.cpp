/*
 * Adds the details modal and both screens to the registry in one call, so callers needn't know
 * their types.
 */
#include "screens/brokerage/Elements.h"

#include "screens/brokerage/BrokerageItemDetailsModal.h"
#include "screens/brokerage/BrokerageScreen.h"
#include "screens/brokerage/BrokerageTestScreen.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterBrokerageScreens(toolkit::ElementRegistry& registry) {
    registry.Add<BrokerageItemDetailsModal, BrokerageScreen, BrokerageTestScreen>();
}

}  // namespace ui
