#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/brokerage/BrokerageLists.h"

namespace ui {

struct BrokerageTestScreenData : ScreenData {
    const std::shared_ptr<BrokerageListData> SimpleBrokerageList =
        std::make_shared<BrokerageListData>();
};

/// For developers: the cards of whatever list its data is given.
class BrokerageTestScreen : public Screen<BrokerageTestScreenData> {
protected:
    void OnInit() override;
};

}  // namespace ui
