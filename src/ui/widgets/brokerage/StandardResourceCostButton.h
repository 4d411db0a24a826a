#pragma once

#include "ui/widgets/brokerage/BrokerageItemCardData.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

/// What is told of a price: how much it is, or also how much of that the player has.
enum class BrokerageResourceDisplayStyle : int32_t { FlatValue, XofY };

class StandardResourceCostButtonData : public StandardButtonData {
public:
    /// The price, as the card of a requirement.
    UI_PROP(BrokerageItemCardDataPtr, RequirementCardData)
    UI_PROP(BrokerageResourceDisplayStyle, ResourceDisplayStyle)
};

/// Tells its price in "button__resource-display", a `BrokerageResourceDisplay`. It takes a
/// `StandardResourceCostButtonData` as its data source.
class StandardResourceCostButton : public StandardButton {
protected:
    void Bind() override;
    void ApplyEnabledState(const BaseButtonData& data) override;
};

}  // namespace ui
