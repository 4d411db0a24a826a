#pragma once

#include "ui/widgets/brokerage/BrokerageCardDataManager.h"

namespace ui {

/// Shows heroes among rewards and costs as hero cards, at level 1.
class HeroCardDataProvider : public IBrokerageCardDataProvider {
public:
    /// Registers the provider for the rest of the program. Call it only once.
    static void RegisterHeroCardDataProvider();

    base::Task<BrokerageItemCardDataPtr> TryGetBrokerageCardData(
        economy::PresentationEntryPtr entry) override;
};

}  // namespace ui
