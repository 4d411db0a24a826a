#pragma once

#include "ui/widgets/brokerage/BrokerageCardDataManager.h"

namespace ui {

/// Shows skins among rewards and costs as the hero who wears them.
class HeroSkinCardDataProvider : public IBrokerageCardDataProvider {
public:
    /// Registers the provider for the rest of the program. Call it only once.
    static void RegisterHeroSkinCardDataProvider();

    base::Task<BrokerageItemCardDataPtr> TryGetBrokerageCardData(
        economy::PresentationEntryPtr entry) override;
};

}  // namespace ui
