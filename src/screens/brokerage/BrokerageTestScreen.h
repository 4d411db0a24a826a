#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/brokerage/BrokerageLists.h"

namespace ui {

struct BrokerageTestScreenData : ScreenData {
    const std::shared_ptr<BrokerageListData> SimpleBrokerageList =
        std::make_shared<BrokerageListData>();
};

/// A developer screen that shows the cards of the list in its data.
class BrokerageTestScreen : public Screen<BrokerageTestScreenData> {
protected:
    void OnInit() override;
};

}  // namespace ui
