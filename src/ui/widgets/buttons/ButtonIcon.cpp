/*
 * Defines small icon buttons by tables of press tweens and by the tweens with which they appear
 * and disappear. The tables go to the base class, whose Show and Hide call the AddShowTweens and
 * AddHideTweens overrides to fill a sequence. MinusButton also remembers whether it is showing, so
 * that repeated calls don't restart its animation.
 */
#include "ui/widgets/buttons/ButtonIcon.h"

#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

using engine::Ease;

namespace {

using Tween = PressTween;

// These helpers build the same tweens for differently named icons. They are constexpr because the
// tables below are compile-time constants.
constexpr Tween Down(const char* icon) { return {icon, Tween::Scale, 1, 0.85f, 0.25f}; }
constexpr Tween Leave(const char* icon) { return {icon, Tween::Scale, {}, 1, 0.15f}; }
constexpr Tween Up(const char* icon) { return {icon, Tween::Scale, 0.65f, 1, 0.1f, Ease::OutBack}; }

constexpr Tween IconDown[] = {Down("icon")}, IconLeave[] = {Leave("icon")}, IconUp[] = {Up("icon")};
constexpr PressLook IconLook{.Down = IconDown,
                             .Leave = IconLeave,
                             .Up = IconUp,
                             .ClickSound = AudioEvents::Click,
                             .ClicksAfterTweens = true};

constexpr Tween PauseDown[] = {Down("icon-pause")}, PauseLeave[] = {Leave("icon-pause")},
                PauseUp[] = {Up("icon-pause")};
// Unlike IconLook, this look names no click sound.
constexpr PressLook PauseLook{
    .Down = PauseDown, .Leave = PauseLeave, .Up = PauseUp, .ClicksAfterTweens = true};

// The icon lies inside the background, so the two scales multiply: fully pressed, it has 0.65 *
// 0.45, or about 0.29, of its normal size.
constexpr Tween MinusDown[] = {{"icon", Tween::Scale, {}, 0.45f, 0.2f, Ease::OutCirc, 0.1f},
                               {"background", Tween::Scale, {}, 0.65f, 0.2f, Ease::OutBack}};
// The background starts at 0.65, where MinusDown leaves it, while the icon's start is left open.
constexpr Tween MinusLeave[] = {{"icon", Tween::Scale, {}, 1, 0.2f, Ease::OutCirc, 0.1f},
                                {"background", Tween::Scale, 0.65f, 1, 0.2f, Ease::OutBack}};
constexpr Tween MinusUp[] = {{"icon", Tween::Scale, {}, 1, 0.2f, Ease::OutCirc, 0.1f, false},
                             {"background", Tween::Scale, 0.65f, 1, 0.2f, Ease::OutBack, 0, false}};
constexpr PressLook MinusLook{.Down = MinusDown,
                              .Leave = MinusLeave,
                              .Up = MinusUp,
                              .DownSound = AudioEvents::NonActive,
                              .ClicksAfterTweens = true};

}  // namespace

// Passing an empty callback installs the one that does nothing, so `ButtonCallback` is set from
// the beginning.
ButtonIcon::ButtonIcon() : PoppingButton("button", IconLook) { SetButtonCallback({}); }

void ButtonIcon::SetButtonData(const std::string& icon, PressHandler::Callback callback) {
    SetIcon(icon);
    // To take the current action away, call SetButtonCallback with an empty callback instead.
    if (callback) SetButtonCallback(std::move(callback));
}

void ButtonIcon::SetButtonCallback(PressHandler::Callback callback) {
    // Without a callback, the button still clicks and plays its sound.
    ButtonCallback = callback ? std::move(callback) : [] {};
}

void ButtonIcon::SetIcon(const std::string& key) {
    if (auto* const icon = Q<TrovImage>("icon")) icon->SetImage(key);
}

// The size is set inline on the icon alone; the widget around it gets no size of its own here.
void ButtonIcon::SetSize(float size) {
    Element* const icon = Q("icon");
    if (!icon) return;
    icon->InlineStyle().SetWidth(toolkit::Length(size));
    icon->InlineStyle().SetHeight(toolkit::Length(size));
}

void ButtonIcon::SetColor(const std::string& hex) {
    if (Element* const icon = Q("icon")) {
        icon->InlineStyle().SetBackgroundTint(TrovUtils::HexToColor(hex));
    }
}

// No start value is given, so this continues from the current scale, which is 0 after a finished
// hide.
void PoppingButton::AddShowTweens(engine::Sequence& sequence, float delay) {
    sequence.Insert(delay, MarbolenTween::Scale(*this, 1, 0.25f, Ease::OutBack));
}

void PoppingButton::AddHideTweens(engine::Sequence& sequence, float delay) {
    sequence.Insert(delay, MarbolenTween::Scale(*this, 0, 0.25f, Ease::InBack));
}

// The spacing goes on the added instance and the look on the button inside it. An empty callback
// leaves the button with the one from its constructor, which does nothing. The row keeps the
// button, and ClearButtons removes it.
ButtonIcon* ButtonIconRow::AddButton(const std::string& icon, PressHandler::Callback callback,
                                     float size, float paddingRight, float marginBottom) {
    Element& instance = AddInstance(*this, "ButtonIcon");
    instance.InlineStyle().SetPaddingRight(toolkit::Length(paddingRight));
    instance.InlineStyle().SetMarginBottom(toolkit::Length(marginBottom));
    auto& button = MustQ<ButtonIcon>(instance);
    button.SetColor("B5D3FF");
    button.SetSize(size);
    button.SetButtonData(icon, std::move(callback));
    return &button;
}

ButtonPause::ButtonPause() : PoppingButton("button-pause", PauseLook) {}

MinusButton::MinusButton() : ButtonOfParts("btn", MinusLook) {}

// The button counts as showing from the start, so Show returns null until Hide has been called
// once. Callers must check for null before they chain anything to the result.
MarbolenTween::Sequence MinusButton::Show(bool skipAnim, float delay) {
    if (std::exchange(_isShowing, true)) return nullptr;
    return ButtonOfParts::Show(skipAnim, delay);
}

MarbolenTween::Sequence MinusButton::Hide(bool skipAnim, float delay) {
    // The flag changes when the animation begins, not when it ends, so a Show in the middle of
    // hiding is accepted.
    if (!std::exchange(_isShowing, false)) return nullptr;
    return ButtonOfParts::Hide(skipAnim, delay);
}

// The icon is a child of the background and moves and fades with it. Without a background the
// sequence stays empty.
void MinusButton::AddShowTweens(engine::Sequence& sequence, float delay) {
    Element* const round = Q("background");
    if (!round) return;
    sequence.Insert(delay, MarbolenTween::ScaleFromTo(*round, 0.5f, 0.25f, 1, Ease::OutBack));
    sequence.Insert(delay, MarbolenTween::FadeFromTo(*round, 0, 1, 0.15f));
}

void MinusButton::AddHideTweens(engine::Sequence& sequence, float delay) {
    Element* const round = Q("background");
    if (!round) return;
    // Both tweens start 0.05 s late and take 0.15 s, so with a delay of 0.1 they run from 0.15 to
    // 0.3.
    sequence.Insert(delay + 0.05f, MarbolenTween::Scale(*round, 0.5f, 0.15f, Ease::InBack));
    sequence.Insert(delay + 0.05f, MarbolenTween::Fade(*round, 0, 0.15f, Ease::InCirc));
}

}  // namespace ui
