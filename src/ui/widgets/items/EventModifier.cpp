#include "ui/widgets/items/EventModifier.h"

#include "toolkit/core/Attributes.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

void EventModifier::SetMultiplier(int multiplier) {
    _multiplier = multiplier;
    UpdateElement();
}

void EventModifier::SetIconAddressable(const std::string& key) {
    _icon = key;
    UpdateElement();
}

void EventModifier::UpdateElement() {
    EnableClass("event-modifier--multiplier", _multiplier != 0);
    WriteText(*this, "event-modifier__multipier-label", "X" + std::to_string(_multiplier));
    if (auto* const icon = Q<TrovImage>("event-modifier__icon")) icon->SetImageOrNone(_icon);
}

void EventModifier::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("multiplier", &EventModifier::SetMultiplier);
    attributes.Add("icon-addressable", &EventModifier::SetIconAddressable);
}

}  // namespace ui
