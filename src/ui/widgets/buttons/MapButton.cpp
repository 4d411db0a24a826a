/*
 * Implements the map button's look, state and animations, and the row that creates such buttons.
 * The tables describe how the parts move on press, on leaving and on release; the base class
 * receives them through `Look`. Showing and hiding go through the base class too, which calls back
 * into `AddShowTweens` and `AddHideTweens` for the actual tweens. Activation and enabled state are
 * stored and reapplied in `Bind`, while icon and text go straight to the parts.
 */
#include "ui/widgets/buttons/MapButton.h"

#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

using engine::Ease;

namespace {

using Tween = PressTween;

// An entry names the part, the property, the start and end values and the seconds: the first
// shrinks "icon-holder" from 1 to 0.85 in 0.25 seconds. The two holders turn by 7 in opposite
// directions.
constexpr Tween Down[] = {
    {"icon-holder", Tween::Scale, 1, 0.85f, 0.25f}, {"icon", Tween::Scale, 1, 0.8f, 0.15f},
    {"icon-holder", Tween::Turn, 0, -7, 0.85f},     {"text-holder", Tween::Scale, 1, 0.65f, 0.5f},
    {"text-holder", Tween::Top, 5, 0, 0.5f},        {"text-holder", Tween::Turn, 0, 7, 0.85f}};
// Has no start values, since the press may be broken off with the parts anywhere on their way. The
// end values must equal the start values of `Down`, or the button wouldn't return to its resting
// pose.
constexpr Tween Leave[] = {{"icon-holder", Tween::Scale, {}, 1, 0.15f},
                           {"icon", Tween::Scale, {}, 1, 0.2f, Ease::OutBack},
                           {"icon-holder", Tween::Turn, {}, 0, 0.35f, Ease::OutBack},
                           {"text-holder", Tween::Scale, {}, 1, 0.2f},
                           {"text-holder", Tween::Top, {}, 5, 0.2f},
                           {"text-holder", Tween::Turn, {}, 0, 0.35f, Ease::OutBack}};
// Ends in the same resting pose as `Leave`. The holders' scales start from fixed values, so the
// bounce is equally large after a quick tap that left `Down` little time.
constexpr Tween Up[] = {{"icon-holder", Tween::Scale, 0.65f, 1, 0.25f, Ease::OutBack},
                        {"icon", Tween::Scale, {}, 1, 0.35f, Ease::OutBack},
                        {"icon-holder", Tween::Turn, {}, 0, 0.35f, Ease::OutBack},
                        {"text-holder", Tween::Scale, 0.85f, 1, 0.25f, Ease::OutBack},
                        {"text-holder", Tween::Top, {}, 5, 0.2f, Ease::OutBack},
                        {"text-holder", Tween::Turn, {}, 0, 0.35f, Ease::OutBack}};
constexpr PressLook Look{.Down = Down, .Leave = Leave, .Up = Up, .DownSound = AudioEvents::Select};

// The height drops by 28 when the caption is hidden.
constexpr float Height = 74, HeightWithoutText = 46;

}  // namespace

MapButton::MapButton() : ButtonOfParts("button", Look) {}

void MapButton::Bind() {
    ButtonOfParts::Bind();
    WriteText(*this, "activated-label",
              GachaLocalization::ID_SCREENS_SUMMONS_BASE_WISHLIST_BUTTON_ACTIVATED);
    WriteText(*this, "not-activated-label",
              GachaLocalization::ID_SCREENS_SUMMONS_BASE_WISHLIST_BUTTON_NOTACTIVATED);
    // These states may have been set before the parts existed, when there was no inner button to
    // disable. Applying the stored values again brings the parts in line.
    SetActivationState(_activationState);
    SetEnabled(_isEnabled);
}

void MapButton::SetActivationState(ButtonActivationState state) {
    static const std::map<ButtonActivationState, std::string> classes = {
        {ButtonActivationState::None, "map-button__activation--none"},
        {ButtonActivationState::NotActivated, "map-button__activation--not-activated"},
        {ButtonActivationState::Activated, "map-button__activation--activated"}};
    // Stores the state and selects its class in one step; `Bind` relies on the stored value.
    SwapInClassList(*this, _activationState = state, classes);
}

// Icon and text aren't stored, so this has to be called once the parts exist, as
// `MapButtonRow::AddButton` does.
void MapButton::SetButtonData(const std::string& icon, const std::string& text,
                              PressHandler::Callback callback, bool enabled) {
    SetIcon(icon);
    SetButtonText(text);
    SetEnabled(enabled);
    if (callback) SetButtonCallback(std::move(callback));
}

void MapButton::SetIcon(const std::string& key) {
    if (auto* const icon = Q<TrovImage>("icon")) icon->SetImage(key);
}

// "Stars" is shown as "STARS" at height 74; an empty text hides the caption's holder and sets
// height 46.
void MapButton::SetButtonText(const std::string& text) {
    SetVisible(Q("text-holder"), !text.empty());
    WriteText(*this, "button-text", StringUtils::ToUpper(text));
    InlineStyle().SetHeight(toolkit::Length(text.empty() ? HeightWithoutText : Height));
}

void MapButton::SetEnabled(bool enabled) {
    _isEnabled = enabled;
    // The inner button is what takes the input, while the class goes on this element so that the
    // whole widget can look disabled.
    if (Element* const button = Q("button")) button->SetEnabled(enabled);
    EnableClass("disabled", !enabled);
}

MarbolenTween::Sequence MapButton::Show(bool skipAnim, float delay) {
    // The fade begins after `delay`. Without this the button would be visible at full opacity
    // while it waits and then vanish as the fade starts.
    InlineStyle().SetOpacity(0);
    return ButtonOfParts::Show(skipAnim, delay);
}

// Inserts all tweens at the same time, so they run side by side. With a delay of 0.2 the button is
// opaque at 0.25 and the last part comes to rest at 0.55.
void MapButton::AddShowTweens(engine::Sequence& sequence, float delay) {
    const auto grows = [&](const char* name, float from, float seconds) {
        Element* const part = Q(name);
        // A document may leave out a part; the others still animate.
        if (!part) return;
        sequence.Insert(delay, MarbolenTween::ScaleFromTo(*part, seconds, from, 1, Ease::OutBack));
    };
    const auto turns = [&](const char* name, float from) {
        Element* const part = Q(name);
        if (!part) return;
        sequence.Insert(delay, MarbolenTween::Rotation(*part, from, 0, 0.35f, Ease::OutBack));
    };
    sequence.Insert(delay, MarbolenTween::FadeFromTo(*this, 0, 1, 0.05f));
    grows("icon-holder", 0.5f, 0.25f);
    grows("text-holder", 0.5f, 0.25f);
    grows("icon", 0.45f, 0.35f);
    // The tilt starts at the angles that `Down` ends with, so the button appears to spring up from
    // a press.
    turns("icon-holder", -7);
    turns("text-holder", 7);
}

void MapButton::AddHideTweens(engine::Sequence& sequence, float delay) {
    // Gives just the end value, so hiding a button that is still fading in continues from its
    // current opacity.
    sequence.Insert(delay, MarbolenTween::Fade(*this, 0, 0.25f, Ease::InCirc));
}

void MapButton::DeclareAttributes(toolkit::Attributes& attributes) const {
    ButtonOfParts::DeclareAttributes(attributes);
    attributes.Add("activation-state", &MapButton::SetActivationState);
}

// Creates the button from its document, fills it and returns a pointer that the caller doesn't
// own; it is valid as long as the button exists.
MapButton* MapButtonRow::AddButton(const std::string& icon, const std::string& label,
                                   PressHandler::Callback callback, bool enabled) {
    Element& instance = AddInstance(*this, "MapButton");
    // The padding goes on the surrounding instance, not on the button, whose own height is managed
    // by `SetButtonText`. The gap of 16 also follows the last button.
    instance.InlineStyle().SetPaddingBottom(toolkit::Length(16));
    auto& button = MustQ<MapButton>(instance);
    button.SetButtonData(icon, label, std::move(callback), enabled);
    return &button;
}

}  // namespace ui
