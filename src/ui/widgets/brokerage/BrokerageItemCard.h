#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/screens/ScreenData.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

/// The background of a card, which depends on its rarity.
class BrokerageItemCardFrame : public VisualElementWithSubscriptionsOf<BrokerageItemCardFrameData> {
protected:
    void Bind() override;
};

/// Shows an item card. A click opens the item's details, unless the data handles the click itself.
/// Its parts are a `BrokerageItemCardFrame`, "brokerage-item-card__content-overlay" for the card's
/// template, and the optional labels "brokerage-item-card__quantity" and
/// "brokerage-item-card__balance".
class BrokerageItemCard : public VisualElementWithSubscriptionsOf<BrokerageItemCardData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(BrokerageItemCardData* data) override;

private:
    void ShowNumbers(const BrokerageItemCardData& data);
    void ShowTemplate(const BrokerageItemCardData* data);
    void Clicked(toolkit::ClickEvent& click);
};

/// The data of the overlay "BrokerageItemDetailsModal".
class BrokerageItemDetailsModalData : public ScreenData {
public:
    explicit BrokerageItemDetailsModalData(BrokerageItemCardDataPtr card = {});

    const std::string Name, Description;
    const BrokerageItemCardDataPtr CardData;
};

}  // namespace ui
