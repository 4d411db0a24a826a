#pragma once

#include "ui/widgets/brokerage/BrokerageCardDataManager.h"

namespace ui {

/// Heroes among rewards and costs look like their cards: as they are at level 1.
class HeroCardDataProvider : public IBrokerageCardDataProvider {
public:
    /// For the rest of the program, once.
    static void RegisterHeroCardDataProvider();

    base::Task<BrokerageItemCardDataPtr> TryGetBrokerageCardData(
        economy::PresentationEntryPtr entry) override;
};

}  // namespace ui
