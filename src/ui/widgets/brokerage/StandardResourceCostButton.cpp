/*
 * Connects a button's data to the price display inside it: the requirement card becomes the
 * display's data source, and the chosen style becomes a class on the display, not on the button.
 */
#include "ui/widgets/brokerage/StandardResourceCostButton.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/brokerage/BrokerageLists.h"

namespace ui {

void StandardResourceCostButton::Bind() {
    auto& price = MustQFromInstance<BrokerageResourceDisplay>(*this, "button__resource-display");
    using Data = StandardResourceCostButtonData;
    RegisterTypedCallback<Data>("RequirementCardData", [&price](const Data& data) {
        price.SetDataSource(data.RequirementCardData());
    });
    RegisterTypedCallback<Data>("ResourceDisplayStyle", [&price](const Data& data) {
        price.EnableClass("resource-display-style--x-of-y",
                          data.ResourceDisplayStyle() == BrokerageResourceDisplayStyle::XofY);
    });
    StandardButton::Bind();
}

void StandardResourceCostButton::ApplyEnabledState(const BaseButtonData& data) {
    // The base class applies its own state first, and this button then adds a disabled class for
    // its own styling.
    StandardButton::ApplyEnabledState(data);
    EnableClass("resource-cost-button--disabled", !data.IsEnabled());
}

}  // namespace ui
