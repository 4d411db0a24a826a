#pragma once

#include "ui/widgets/brokerage/BrokerageCardDataManager.h"

namespace ui {

/// Shows special moves, their levels and their tokens among rewards and costs as the special move.
/// A click opens the details of the move and, for a token, the heroes who can use it.
class SpecialMoveDataProvider : public IBrokerageCardDataProvider {
public:
    /// Registers the provider for the rest of the program. Call it only once.
    static void RegisterSpecialMoveDataProvider();

    base::Task<BrokerageItemCardDataPtr> TryGetBrokerageCardData(
        economy::PresentationEntryPtr entry) override;
};

}  // namespace ui
