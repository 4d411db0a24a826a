/*
 * Keeps a stat's title, icon and formatted value, and writes them into the layout after a change.
 * The setters store their part and end in UpdateElement, so a partial update shows the rest
 * unchanged. Numbers become text before they are stored.
 */
#include "ui/widgets/texts/StatElement.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {

void StatElement::SetData(const StatElementData& data) {
    if (data.StatTitle) _title = *data.StatTitle;
    if (data.StatIconAddress) _iconAddress = *data.StatIconAddress;
    _usePercentages = data.UsePercentages.value_or(_usePercentages);
    // Comes after the flag is updated, because new data may switch the unit; data without a flag
    // uses the remembered one.
    _statValue = ConvertValue(data.StatValue, _usePercentages);
    UpdateElement();
}

void StatElement::SetIconAddress(const std::string& key) {
    _iconAddress = key;
    UpdateElement();
}

void StatElement::SetTitle(const std::string& title) {
    _title = title;
    UpdateElement();
}

void StatElement::SetStatValue(const std::string& value) {
    _statValue = value;
    UpdateElement();
}

void StatElement::UpdateElement() {
    EnableClass("stat-element--display-title", !_title.empty());
    auto* const icon = Q<TrovImage>("stat-element__icon");
    // An empty address leaves the current picture in place.
    if (icon && !_iconAddress.empty()) icon->SetImage(_iconAddress);
    if (auto* const title = Q<LineHeightLabel>("stat-element__title-label")) title->SetText(_title);
    WriteText(*this, "stat-element__stat-label", _statValue);
}

std::string StatElement::ConvertValue(float value, bool usePercentages) {
    // Rounds to one decimal place: 12.46 becomes 124.6, then 125, then 12.5. The cast below cuts
    // towards zero instead, so -3.7 gives -3.
    const float share = std::round(value * 10) / 10;
    return usePercentages ? base::CompositeFormat(base::Culture::Device(), "{0} %", share)
                          : StringUtils::FormatNumber(static_cast<int64_t>(value));
}

void StatElement::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("icon-address", &StatElement::SetIconAddress);
    attributes.Add("title", &StatElement::SetTitle);
    attributes.Add("stat-value", &StatElement::SetStatValue);
}

}  // namespace ui
