/*
 * Shows an event's multiplier and icon, and lets a style sheet colour the shape behind the number.
 * The setters store their value and call `UpdateElement`, which writes both to the parts and can
 * therefore be run again at any time. The colour takes a separate path, through an event of the
 * shape.
 */
#include "ui/widgets/items/EventModifier.h"

#include "toolkit/core/Attributes.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/base/TrovShape.h"

namespace ui {

void EventModifier::ApplicationBind() {
    auto* const background = Q<TrovShape>("event-modifier__multiplier-background");
    if (!background) return;
    AddSubscription(background->On<toolkit::CustomStyleEvent>([background](auto&) {
        const auto fill = background->CustomStyle<toolkit::Color>("--color-bg");
        // Without "--color-bg" the shape keeps the fill it has.
        if (fill) background->SetFillColor(*fill);
    }));
}

void EventModifier::SetMultiplier(int multiplier) {
    _multiplier = multiplier;
    UpdateElement();
}

void EventModifier::SetIconAddressable(const std::string& key) {
    _icon = key;
    UpdateElement();
}

void EventModifier::UpdateElement() {
    // A multiplier of 0 means none: the label still gets the text "X0", but lacks the class that
    // makes it visible.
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
