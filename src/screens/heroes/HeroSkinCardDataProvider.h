#pragma once

#include "ui/widgets/brokerage/BrokerageCardDataManager.h"

namespace ui {

/// Skins among rewards and costs look like the hero who wears them.
class HeroSkinCardDataProvider : public IBrokerageCardDataProvider {
public:
    /// For the rest of the program, once.
    static void RegisterHeroSkinCardDataProvider();

    base::Task<BrokerageItemCardDataPtr> TryGetBrokerageCardData(
        economy::PresentationEntryPtr entry) override;
};

}  // namespace ui
