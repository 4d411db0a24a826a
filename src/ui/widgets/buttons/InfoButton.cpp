/*
 * Connects the info button to its press handler and maps the style options of both info elements
 * to style classes. `ApplicationBind` finds or creates the inner button that takes the presses.
 * The tooltip itself comes from the `Explanation` each element owns. The setters are also declared
 * as attributes, so a document can choose the styles.
 */
#include "ui/widgets/buttons/InfoButton.h"

#include "toolkit/controls/Button.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

namespace {
constexpr const char* ButtonClass = "info-button__button";
}  // namespace

void InfoButton::ApplicationBind() {
    auto* button = Q<toolkit::Button>(ButtonClass);
    if (!button) {
        const auto made = std::make_shared<toolkit::Button>();
        // The lookup above goes by this name, so a later binding finds this button instead of
        // adding a second one.
        made->SetName(ButtonClass);
        made->AddClass("invisible-button");
        made->AddClass(ButtonClass);
        Add(made);
        // The element tree now shares ownership, which keeps the pointer valid after `made` goes
        // out of scope.
        button = made.get();
    }
    // The tooltip opens with the press and covers the button, which would miss the lift without
    // capturing the pointer.
    Subs.Add(button->On<toolkit::PointerDownEvent>([this, button](auto& down) {
        // Without an explanation no tooltip will open, so there is nothing to capture for and no
        // sound to play.
        if (!_explanation.IsSet()) return;
        if (_press.OnClick) {
            button->Capture(down.PointerId);
        } else {
            // With no callback nothing depends on the lift, so the sound goes with the press.
            PlayAudioEvent(AudioEvents::Click);
        }
    }));
    _press.SetTarget(button);
}

void InfoButton::SetStyle(ButtonStyle style) {
    static const std::map<ButtonStyle, std::string> classes = {
        {ButtonStyle::STYLED_1, "style_1"},
        {ButtonStyle::STYLED_2, "style_2"},
        {ButtonStyle::REGULAR, "style_3"},
        {ButtonStyle::REGULAR_SMALL, "style_4"}};
    // The whole map is passed along with the chosen key, so a new style needs an entry here:
    // `REGULAR`, for example, selects "style_3".
    SwapInClassList(*this, style, classes);
}

void InfoButton::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("style", &InfoButton::SetStyle);
}

void ButtonIconRound::SetButtonStyle(ButtonIconRoundStyle style) {
    static const std::map<ButtonIconRoundStyle, std::string> classes = {
        {ButtonIconRoundStyle::INFO, "button-icon-round--info"},
        {ButtonIconRoundStyle::INSPECT, "button-icon-round--inspect"}};
    SwapInClassList(*this, style, classes);
}

void ButtonIconRound::SetButtonSize(ButtonIconRoundSize size) {
    static const std::map<ButtonIconRoundSize, std::string> classes = {
        {ButtonIconRoundSize::LARGE, "button-icon-round--large"},
        {ButtonIconRoundSize::MEDIUM, "button-icon-round--medium"},
        {ButtonIconRoundSize::SMALL, "button-icon-round--small"}};
    SwapInClassList(*this, size, classes);
}

void ButtonIconRound::DeclareAttributes(toolkit::Attributes& attributes) const {
    // Keeps the attributes of the base class, to which the two below are added.
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    attributes.Add("button-style", &ButtonIconRound::SetButtonStyle);
    attributes.Add("button-size", &ButtonIconRound::SetButtonSize);
}

}  // namespace ui
