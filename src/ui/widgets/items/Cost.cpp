/*
 * Writes a price into a label and a currency image. `SetData` goes through the same two setters
 * that serve the attributes. These store their value before they look for the part, so
 * `UpdateElement` can apply both again later.
 */
#include "ui/widgets/items/Cost.h"

#include "economy/brokerage/BrokeragePresentation.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

CostData CostData::FromBrokeragePresentation(const economy::StandardPresentationEntry& entry) {
    // The entry's own text wins over the formatted number.
    return {entry.QuantityStringOverride.empty() ? StringUtils::FormatNumber(entry.Quantity)
                                                 : entry.QuantityStringOverride,
            entry.Icon};
}

void Cost::SetData(const std::optional<CostData>& data) {
    SetVisible(Q("cost__amount-label"), data.has_value());
    // Without data the label is hidden, but `_amount` keeps its text. The empty key turns on
    // "cost--no-icon" and leaves the image's former key in place.
    if (!data) return SetIconAddress("");
    SetAmount(data->Cost);
    SetIconAddress(data->Icon);
}

void Cost::SetAmount(const std::string& amount) {
    _amount = amount;
    auto* const label = Q<toolkit::Label>("cost__amount-label");
    if (label && !amount.empty()) label->SetText(amount);
}

void Cost::SetIconAddress(const std::string& key) {
    _iconAddress = key;
    EnableClass("cost--no-icon", key.empty());
    auto* const icon = Q<AsyncImage>("cost__currency-icon");
    if (icon && !key.empty()) icon->SetImageKey(key);
}

void Cost::UpdateElement() {
    SetAmount(_amount);
    SetIconAddress(_iconAddress);
}

void Cost::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("amount", &Cost::SetAmount);
    attributes.Add("icon-address", &Cost::SetIconAddress);
}

}  // namespace ui
