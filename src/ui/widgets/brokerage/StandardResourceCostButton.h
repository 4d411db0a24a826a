#pragma once

#include "ui/widgets/brokerage/BrokerageItemCardData.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

/// Whether a price shows only its amount, or also how much of that the player has.
enum class BrokerageResourceDisplayStyle : int32_t { FlatValue, XofY };

class StandardResourceCostButtonData : public StandardButtonData {
public:
    /// The price, as a card that was converted with `isRequirement`.
    UI_PROP(BrokerageItemCardDataPtr, RequirementCardData)
    UI_PROP(BrokerageResourceDisplayStyle, ResourceDisplayStyle)
};

/// A button that shows its price in "button__resource-display", a `BrokerageResourceDisplay`. Its
/// data source must be a `StandardResourceCostButtonData`.
class StandardResourceCostButton : public StandardButton {
protected:
    void Bind() override;
    void ApplyEnabledState(const BaseButtonData& data) override;
};

}  // namespace ui
