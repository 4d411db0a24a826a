/*
 * Connects the list element named "simple-brokerage-list" to the list in the screen's data.
 */
#include "screens/brokerage/BrokerageTestScreen.h"

#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void BrokerageTestScreen::OnInit() {
    MustQFromInstance<BrokerageList>(*this, "simple-brokerage-list")
        .SetDataSource(Data()->SimpleBrokerageList);
}

}  // namespace ui
