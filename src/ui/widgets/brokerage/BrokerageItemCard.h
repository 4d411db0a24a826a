#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/screens/ScreenData.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

/// A card's ground, by its rarity.
class BrokerageItemCardFrame : public VisualElementWithSubscriptionsOf<BrokerageItemCardFrameData> {
protected:
    void Bind() override;
};

/// Shows an item card, whatever is on it. A click tells its details, unless the data has another
/// use for it. Its parts are a `BrokerageItemCardFrame`, "brokerage-item-card__content-overlay" for
/// the card's template, and the labels "brokerage-item-card__quantity" and
/// "brokerage-item-card__balance", which may be missing.
class BrokerageItemCard : public VisualElementWithSubscriptionsOf<BrokerageItemCardData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(BrokerageItemCardData* data) override;

private:
    void ShowNumbers(const BrokerageItemCardData& data);
    void ShowTemplate(const BrokerageItemCardData* data);
    void Clicked(toolkit::ClickEvent& click);
};

/// For the overlay "BrokerageItemDetailsModal".
class BrokerageItemDetailsModalData : public ScreenData {
public:
    explicit BrokerageItemDetailsModalData(BrokerageItemCardDataPtr card = {});

    const std::string Name, Description;
    const BrokerageItemCardDataPtr CardData;
};

}  // namespace ui
