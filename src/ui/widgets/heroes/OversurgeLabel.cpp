/*
 * Shows an Oversurge level, a change of level, or the maximum. The setters for values and maximum
 * store what they get and leave the display to UpdateElement, so their order doesn't matter.
 */
#include "ui/widgets/heroes/OversurgeLabel.h"

#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void OversurgeLabel::SetSize(OversurgeLabelSize size) {
    static const std::map<OversurgeLabelSize, std::string> classes = {
        {OversurgeLabelSize::Medium, "medium"}, {OversurgeLabelSize::Large, "large"}};
    SwapInClassList(*this, size, classes);
}

void OversurgeLabel::SetIsMax(bool isMax) {
    _isMax = isMax;
    UpdateElement();
}

void OversurgeLabel::SetData(const std::string& currentValue, const std::string& newValue) {
    _currentValue = currentValue;
    _newValue = newValue;
    UpdateElement();
}

void OversurgeLabel::UpdateElement() {
    EnableClass("oversurge-label--max", _isMax);
    // The maximum hides the values but doesn't erase them, so SetIsMax(false) brings them back.
    // With "3" and "4", both levels and the arrow are visible; with an empty new value, only "3"
    // is.
    WriteText(*this, "level-1", _isMax ? std::string(CommonStrings::Max) : _currentValue);
    ShowText(*this, "level-2", _isMax ? "" : _newValue);
    SetVisible(Q("arrow"), !_isMax && !_newValue.empty());
}

void OversurgeLabel::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("size", &OversurgeLabel::SetSize);
    attributes.Add("is-not-owned", &OversurgeLabel::SetIsNotOwned);
    attributes.Add("is-max", &OversurgeLabel::SetIsMax);
}

}  // namespace ui
