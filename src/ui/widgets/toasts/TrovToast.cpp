/*
 * Plays a toast's opening and closing and turns touches into swipes and taps. Bind collapses the
 * parts, Show unfolds them, and HideAfter or a long enough swipe leads to OnHideAnimationComplete.
 * Taps and buttons meet in Execute, where `_isDone` lets one action through. Opening and hiding
 * share `_animShowHide`, so starting one replaces the other, while `_animPosition` moves the
 * surrounding slot independently.
 */
#include "ui/widgets/toasts/TrovToast.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/items/Avatar.h"
#include "ui/widgets/menus/ContextMenu.h"

namespace ui {

using engine::Ease;

namespace {

/// How far a finger has to move to swipe the toast away, and how far it may move during a tap.
constexpr float SwipeDistance = 100, TapDistance = 20;

// Needs an entry for every ToastStyle, so a new style has to be added here too.
const std::map<ToastStyle, std::string> StyleClasses = {{ToastStyle::DEFAULT, "toast--default"},
                                                        {ToastStyle::ICON, "toast--icon"},
                                                        {ToastStyle::AVATAR, "toast--avatar"}};

}  // namespace

// Show reads the style when it builds its sequence, so a later change swaps the class but not the
// tweens already chosen.
void TrovToast::SetToastStyle(ToastStyle style) {
    _style = style;
    SwapInClassList(*this, style, StyleClasses);
}

void TrovToast::SetHasButtons(bool hasButtons) { EnableClass("toast--actionable", hasButtons); }

void TrovToast::SetIconClassName(const std::string& name) {
    ReplaceClass(Q("icon"), _iconClassName, name);
}

// Chooses between the default and the icon style by whether there is an icon key. It overwrites an
// earlier style, so the avatar style has to be set afterwards.
void TrovToast::Initialize(const std::string& title, const std::string& description,
                           const std::string& iconKey) {
    ShowText(*this, "title", EmojiGlyphFix::PrepareForDisplay(title));
    ShowText(*this, "description", EmojiGlyphFix::PrepareForDisplay(description));
    SetToastStyle(iconKey.empty() ? ToastStyle::DEFAULT : ToastStyle::ICON);
    if (auto* const image = TryQFromInstance<TrovImage>(*this, "icon")) {
        image->SetImageOrNone(iconKey);
    }
}

// Leaves the style as it is. The caller also has to choose ToastStyle::AVATAR.
void TrovToast::SetAvatarData(std::shared_ptr<AvatarData> data) {
    if (auto* const avatar = TryQFromInstance<Avatar>(*this, "avatar")) {
        avatar->SetDataSource(std::move(data));
    }
}

void TrovToast::SetAcceptAndCancelActions(std::function<void()> accept,
                                          std::function<void()> cancel) {
    const auto set = [this](const char* name, std::function<void()> action) {
        auto* const button = TryQFromInstance<ContextMenuButtonItem>(*this, name);
        if (!button) return;
        // Goes through Execute, so a button and a tap cannot both act. An empty action still hides
        // the toast.
        button->SetCallback([this, action = std::move(action)] { Execute(action); });
    };
    set("accept-button", std::move(accept));
    set("cancel-button", std::move(cancel));
}

void TrovToast::Execute(const std::function<void()>& action) {
    if (std::exchange(_isDone, true)) return;
    const auto keep = shared_from_this();  // the action may remove all toasts
    // Calls HideAfter directly, because Hide does nothing while a hide is pending. A tap during
    // that one-second wait thus shortens it to 0.1 seconds.
    HideAfter(0.1f);
    if (action) action();
}

void TrovToast::Bind() {
    AddSubscription(On<toolkit::PointerDownEvent>([this](auto& event) { OnPointerDown(event); }));
    AddSubscription(On<toolkit::PointerMoveEvent>([this](auto& event) { OnPointerMove(event); }));
    AddSubscription(On<toolkit::PointerUpEvent>([this](auto& event) { OnPointerUp(event); }));
    // Another element has captured the pointer.
    AddSubscription(On<toolkit::PointerCaptureOutEvent>([this](auto&) { EndSwipe(); }));
    HideParts();
}

// Sets the state from which Show starts. Parts whose tweens begin late would otherwise be visible
// too early. In the default style Show does not touch the shadow, the tray and the icon, so they
// stay invisible.
void TrovToast::HideParts() {
    for (const char* const part : {"shadow", "tray-bg", "contents", "icon", "half-tone"}) {
        if (Element* const found = Q(part)) found->InlineStyle().SetOpacity(0);
    }
    if (Element* const container = Q("toast__container")) container->SetTransformScale({1, 0, 1});
    if (Element* const body = Q("toast__body")) body->SetTransformScale({0, 1, 1});
    if (Element* const buttons = Q("button-holder")) buttons->SetTransformScale({1, 0, 1});
    if (Element* const avatar = Q("avatar")) avatar->SetTransformScale({0, 0, 1});
}

// The toast pops up to 1.5 times its size by 0.35 seconds and settles at 0.6. Then the container
// opens until 0.85 and the body until 1.0, and the avatar and buttons follow until 1.1.
// ScaleFromTo takes its duration before the two values, the other tweens take it after them.
MarbolenTween::Sequence TrovToast::Show() {
    using namespace MarbolenTween;
    const auto sequence = _animShowHide.Begin();
    // Adds one or more tweens for a part at the same time, and skips a part that the layout lacks.
    const auto insert = [&](const char* part, float at, auto... makeTweens) {
        Element* const found = Q(part);
        if (found) (sequence->Insert(at, makeTweens(*found)), ...);
    };
    const auto spin = [](Element& part) { return Rotate(part, 720, 0.5f); };
    const auto flicker = [](Element& part) { return FlickerIn(part); };

    sequence->Insert(0, ScaleFromTo(*this, 0.35f, 0, 1.5f, Ease::OutQuad));
    insert("contents", 0, [](Element& part) { return FadeFromTo(part, 0, 1, 0.1f); });
    if (_style == ToastStyle::ICON) {
        insert("contents", 0, spin);
        insert("shadow", 0, spin);
    }
    if (_style != ToastStyle::DEFAULT) {
        insert("shadow", 0.25f, flicker);
        insert("tray-bg", 0.25f, flicker);
        insert(
            "icon", 0.25f, [](Element& part) { return FadeFromTo(part, 0, 1, 0.12f); },
            [](Element& part) { return ScaleFromTo(part, 0.25f, 0, 1, Ease::OutBack); });
    }
    sequence->Insert(0.35f, ScaleFromTo(*this, 0.25f, 1.5f, 1, Ease::OutBack));
    insert("toast__container", 0.6f,
           [](Element& part) { return ScaleYFromTo(part, 0, 1, 0.25f, Ease::InOutQuad); });
    insert("toast__body", 0.75f,
           [](Element& part) { return ScaleXFromTo(part, 0, 1, 0.25f, Ease::InOutQuad); });
    insert("half-tone", 0.75f,
           [](Element& part) { return FadeFromTo(part, 0, 0.16f, 0.25f, Ease::Linear); });
    sequence->Insert(0.75f, PosYFromTo(*this, 40, 0, 0.25f, Ease::InCirc));
    insert("avatar", 0.95f, [](Element& part) { return ScaleFromTo(part, 0.15f, 0, 1); });
    insert("button-holder", 0.95f, [](Element& part) { return ScaleYFromTo(part, 0, 1, 0.15f); });
    // The tween that raises the toast starts only at 0.75 seconds. Without this offset the toast
    // would jump down by 40 at that moment.
    SetTransformPosition({0, 40, 0});
    return sequence;
}

MarbolenTween::Sequence TrovToast::HideAfter(float seconds) {
    using namespace MarbolenTween;
    // If the toast is still opening, hide it from there. Otherwise it would open within one frame.
    if (!std::exchange(_isHiding, true) && _animShowHide.IsPlaying()) seconds = 0;
    const auto sequence = _animShowHide.Begin();
    // Lets go of a finger that is still dragging, as its moves would set position and opacity
    // against the tweens below.
    sequence->InsertCallback(seconds, [this] { EndSwipe(); });
    sequence->Insert(seconds, Scale(*this, 0.85f, 0.15f));
    sequence->Insert(seconds + 0.15f, Scale(*this, 1.25f, 0.15f, Ease::InCirc));
    sequence->Insert(seconds + 0.15f, PosY(*this, -20, 0.15f, Ease::InCirc));
    sequence->Insert(seconds + 0.15f, Fade(*this, 0, 0.15f, Ease::InCirc));
    sequence->OnComplete = [this] {
        // Also covers a toast that ended without a touch, so it ignores later ones.
        _isDone = true;
        OnHideAnimationComplete();
    };
    return sequence;
}

// Moves the target, which the manager sets to the slot around the toast. The toast's own transform
// stays free for opening, hiding and swiping.
void TrovToast::SetPosition(Element& target, float scale, float position) {
    const auto sequence = _animPosition.Begin();
    sequence->Insert(0, MarbolenTween::Scale(target, scale, 0.18f, Ease::InOutQuad));
    sequence->Insert(0, MarbolenTween::PosY(target, position, 0.18f, Ease::InOutQuad));
}

void TrovToast::OnPointerDown(const toolkit::PointerDownEvent& event) {
    const Element* const buttons = Q("button-holder");
    // Ignores a second finger during a swipe, and leaves touches on the buttons to them.
    if (_isDone || _pointer || (buttons && buttons->Contains(*event.Target()))) return;
    // The opening changes the same transform as a swipe, so it ends here. A pending hide goes on
    // and ends the swipe when its wait is over.
    if (!_isHiding) _animShowHide.End(true);
    _pointer = event.PointerId;
    _swipeStart = event.Position.x;
    // Keeps the moves coming when the finger leaves the toast.
    Capture(event.PointerId);
}

void TrovToast::OnPointerMove(const toolkit::PointerMoveEvent& event) {
    if (_pointer != event.PointerId) return;
    const float way = event.Position.x - _swipeStart;
    SetTransformPosition({way, 0, 0});
    // Fades with the distance: 60 to either side leaves an opacity of 0.4, and from 100 on it is
    // 0.
    InlineStyle().SetOpacity(1 - std::min(std::abs(way) / SwipeDistance, 1.f));
}

void TrovToast::OnPointerUp(const toolkit::PointerUpEvent& event) {
    if (_pointer != event.PointerId) return;
    // Counts the distance between start and end, not the path, so a finger that returns to its
    // start makes a tap.
    const float way = std::abs(event.Position.x - _swipeStart);
    if (way >= SwipeDistance) {
        // Cleared first, so that losing the capture does not make EndSwipe restore the opacity.
        // The toast is already invisible here and needs no hide animation.
        _pointer.reset();
        _isDone = _isHiding = true;
        _animShowHide.End();
        OnHideAnimationComplete();
    } else {
        EndSwipe();
        if (way < TapDistance && _press) Execute(_press);
    }
}

void TrovToast::EndSwipe() {
    if (!_pointer) return;
    // Cleared before the release, because the capture-out event calls this method again. That call
    // then returns at once.
    const int pointer = *std::exchange(_pointer, std::nullopt);
    Release(pointer);
    SetTransformPosition({0, 0, 0});
    InlineStyle().SetOpacity(1);
}

void TrovToast::DeclareAttributes(toolkit::Attributes& attributes) const {
    Toast::DeclareAttributes(attributes);
    // Initialize replaces a style that was set by this attribute.
    attributes.Add("toast-style", &TrovToast::SetToastStyle);
    attributes.Add("has-buttons", &TrovToast::SetHasButtons);
    attributes.Add("icon-class-name", &TrovToast::SetIconClassName);
}

}  // namespace ui
