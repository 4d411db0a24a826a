/*
 * Makes the brokerage widgets known to the element registry in a single call; a new element class
 * of this folder has to be added to that list to be registered here.
 */
#include "ui/widgets/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/widgets/brokerage/BrokerageItemCard.h"
#include "ui/widgets/brokerage/BrokerageLists.h"
#include "ui/widgets/brokerage/BrokeragePresentations.h"
#include "ui/widgets/brokerage/StandardResourceCostButton.h"

namespace ui {

void RegisterBrokerageElements(toolkit::ElementRegistry& registry) {
    registry.Add<BrokerageItemCard, BrokerageItemCardFrame, BrokerageList, BrokerageListMultiSelect,
                 BrokerageResourceDisplay, RichBrokeragePresentation, StandardBrokeragePresentation,
                 StandardResourceCostButton>();
}

}  // namespace ui
