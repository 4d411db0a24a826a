#pragma once

#include "ui/widgets/brokerage/BrokerageCardDataManager.h"

namespace ui {

/// Special moves, their levels and tokens for them look like the move among rewards and costs. A
/// click tells what it does, and for a token who can use it.
class SpecialMoveDataProvider : public IBrokerageCardDataProvider {
public:
    /// For the rest of the program, once.
    static void RegisterSpecialMoveDataProvider();

    base::Task<BrokerageItemCardDataPtr> TryGetBrokerageCardData(
        economy::PresentationEntryPtr entry) override;
};

}  // namespace ui
