/*
 * Turns the state of two special move buttons into style classes, badge visibility and press
 * animations. The setters serve both code and document attributes, and they keep no copy of the
 * values, so the class list itself is the state.
 */
#include "ui/widgets/specialmoves/SpecialMoveButton.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/NotificationBadge.h"

namespace ui {

namespace {

constexpr PressTween Down[] = {{"", PressTween::Scale, {}, 0.93f, 0.1f}},
                     Up[] = {{"", PressTween::Scale, {}, 1, 0.25f, engine::Ease::OutBack}};
// `Leave` uses the same tween as `Up`, so a pointer that slides off the button doesn't leave it
// shrunk.
constexpr PressLook PreviewLook{
    .Down = Down, .Leave = Up, .Up = Up, .ClickSound = AudioEvents::Click};

}  // namespace

void SpecialMoveButton::SetState(SpecialMoveButtonState state) {
    // Built once and shared by all buttons. A new state needs an entry here as well as its class
    // in the style sheets.
    static const std::map<SpecialMoveButtonState, std::string> classes = {
        {SpecialMoveButtonState::Normal, "special-move-button--normal"},
        {SpecialMoveButtonState::Empty, "special-move-button--empty"},
        {SpecialMoveButtonState::Add, "special-move-button--add"}};
    SwapInClassList(*this, state, classes);
}

void SpecialMoveButton::SetStatus(SpecialMoveStatus status) {
    // Both classes are set on each call, so going from `Checked` to `Locked` removes the first,
    // and `Empty` removes both.
    EnableClass("special-move-button--checked", status == SpecialMoveStatus::Checked);
    EnableClass("special-move-button--locked", status == SpecialMoveStatus::Locked);
}

void SpecialMoveButton::SetNotification(bool hasNotification) {
    // The badge is optional: in a document without one, the call has no effect.
    if (auto* const badge = Q<NotificationBadge>()) badge->SetVisible(hasNotification);
}

void SpecialMoveButton::DeclareAttributes(toolkit::Attributes& attributes) const {
    SpecialMoveWidget::DeclareAttributes(attributes);
    attributes.Add("current-state", &SpecialMoveButton::SetState);
    attributes.Add("is-selected", &SpecialMoveButton::SetSelected);
    attributes.Add("has-status-box", &SpecialMoveButton::SetHasStatusBox);
    attributes.Add("status", &SpecialMoveButton::SetStatus);
}

// The look is given here, but the target follows in `Bind`.
SpecialMovePreviewButton::SpecialMovePreviewButton() : _press(*this, PreviewLook) {}

void SpecialMovePreviewButton::SetNotification(bool hasNotification) {
    if (auto* const badge = Q<NotificationBadge>()) badge->SetVisible(hasNotification);
}

void SpecialMovePreviewButton::DeclareAttributes(toolkit::Attributes& attributes) const {
    SpecialMoveWidget::DeclareAttributes(attributes);
    attributes.Add("is-exclusive", &SpecialMovePreviewButton::SetExclusiveBackground);
}

}  // namespace ui
