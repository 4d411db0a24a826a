/*
 * Applies the look of a badge through style classes and animates it in, out and in pulses. The
 * setters store each value as well as applying it, so that `UpdateElement` can apply them all
 * again to the parts that `Bind` has found. `_isShowing` and `_needsShow` together hold the
 * visibility: a `Show` that comes before binding is only noted, and `Awake` carries it out later.
 * Once the badge has appeared, it subscribes to the shared pulse clock, and `Hide` and `Dispose`
 * end that subscription.
 */
#include "ui/widgets/base/NotificationBadge.h"

#include "toolkit/controls/Label.h"
#include "ui/core/utils/NotificationPulseManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;

namespace {

const std::map<NotificationBadgeType, std::string> TypeClasses = {
    {NotificationBadgeType::ACTION, "type-action"},
    {NotificationBadgeType::NEW, "type-new"},
    {NotificationBadgeType::MESSAGE, "type-message"}};
const std::map<NotificationBadgeSize, std::string> SizeClasses = {
    {NotificationBadgeSize::DEFAULT, "default"}, {NotificationBadgeSize::SMALL, "small"}};

}  // namespace

void NotificationBadge::SetBadgeType(NotificationBadgeType type) {
    _badgeType = type;
    SwapInClassList(*this, type, TypeClasses);
}

void NotificationBadge::SetSize(NotificationBadgeSize size) {
    _size = size;
    SwapInClassList(*this, size, SizeClasses);
}

void NotificationBadge::SetNumeric(bool numeric) {
    _numeric = numeric;
    EnableClass("notification--numeric", numeric);
}

void NotificationBadge::SetCountValue(int count) {
    _count = count;
    // The label is null until `Bind` has found it. The stored count reaches it through
    // `UpdateElement`.
    if (_label) _label->SetText(std::to_string(count));
}

void NotificationBadge::SetIconClass(const std::string& iconClass) {
    // Either icon may be missing. `_iconClass` must still hold the old name here, because that is
    // the class to remove, so it is only replaced after the loop.
    for (Element* const icon : {_icon, _iconShadow}) {
        if (!icon) continue;
        icon->RemoveClass(_iconClass);
        icon->AddClass(iconClass);
    }
    _iconClass = iconClass;
    EnableClass("notification--icon", !iconClass.empty());
}

void NotificationBadge::SetVisible(bool visible) {
    // A show that still waits for binding counts as showing. A second request to show therefore
    // does nothing, while a request to hide reaches `Hide`, which drops the waiting show.
    if (visible == IsShowing()) return;
    visible ? Show() : Hide();
}

void NotificationBadge::SetCount(int count) {
    SetNumeric(true);
    SetCountValue(count);
}

void NotificationBadge::SetNew() {
    SetBadgeType(NotificationBadgeType::NEW);
    SetVisible(true);
}

void NotificationBadge::Bind() {
    _outer = Q("outer");
    _mid = Q("mid");
    _inner = Q("inner");
    _icon = Q("icon");
    _iconShadow = Q("iconShadow");
    _label = TryQFromInstance<toolkit::Label>(*this, "notification-badge__outlined-label");
    TrovVisualElement::Bind();
}

void NotificationBadge::UpdateElement() {
    SetBadgeType(_badgeType);
    SetSize(_size);
    SetNumeric(_numeric);
    SetCountValue(_count);
    SetIconClass(_iconClass);
}

void NotificationBadge::AnimateSetup() {
    // Starts the badge at scale and opacity 0, so it stays invisible until `Show` animates both to
    // 1.
    if (!_outer) return;
    _outer->SetTransformScale({0, 0, 0});
    _outer->InlineStyle().SetOpacity(0);
}

void NotificationBadge::Awake() {
    if (_needsShow) Show();
}

MarbolenTween::Sequence NotificationBadge::Show() {
    _needsShow = !IsBound();
    if (_needsShow) return nullptr;
    _isShowing = true;
    const auto sequence = _animShowHide.Begin();
    // Pulses start only after the badge has appeared, because they scale the rings inside `_outer`
    // while it is still growing otherwise.
    sequence->OnComplete = [this] {
        auto* const clock = NotificationPulseManager::Instance();
        if (clock) _pulses = clock->OnPulse().Subscribe([this] { Pulse(); });
    };
    if (HasRings()) {
        sequence->Insert(0, MarbolenTween::ScaleFromTo(*_outer, 0.25f, 0.25f, 1, Ease::OutBack));
        sequence->Insert(0, MarbolenTween::FadeFromTo(*_outer, 0, 1, 0.25f));
    }
    return sequence;
}

MarbolenTween::Sequence NotificationBadge::Hide() {
    _pulses.End();
    _isShowing = _needsShow = false;
    const auto sequence = _animShowHide.Begin();
    if (HasRings()) {
        // Both tweens start after 0.25 s and take 0.15 s, so the badge is gone after 0.4 s.
        sequence->Insert(0.25f, MarbolenTween::Scale(*_outer, 0.25f, 0.15f, Ease::InBack));
        sequence->Insert(0.25f, MarbolenTween::Fade(*_outer, 0, 0.15f));
    }
    return sequence;
}

void NotificationBadge::Pulse() {
    if (!HasRings()) return;
    // The pulse travels outward and lasts one second: `_inner` grows until 0.25 s and shrinks
    // until 0.65 s, while `_mid` grows from 0.25 s to 0.5 s and shrinks until 1 s.
    const auto pulse = _animPulse.Begin();
    pulse->Insert(0, MarbolenTween::Scale(*_inner, 1.25f, 0.25f, Ease::InCirc));
    pulse->Insert(0.25f, MarbolenTween::Scale(*_mid, 1.15f, 0.25f, Ease::OutBack));
    pulse->Insert(0.25f, MarbolenTween::Scale(*_inner, 1, 0.4f));
    pulse->Insert(0.5f, MarbolenTween::Scale(*_mid, 1, 0.5f));
}

void NotificationBadge::Dispose() {
    // This must come before `_isShowing` is cleared, because `IsShowing` reads it.
    _needsShow = IsShowing();  // shown again at the next attach
    _isShowing = false;
    _pulses.End();
    TrovVisualElement::Dispose();
}

void NotificationBadge::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("badge-type", &NotificationBadge::SetBadgeType);
    attributes.Add("size", &NotificationBadge::SetSize);
    attributes.Add("numeric", &NotificationBadge::SetNumeric);
    attributes.Add("count", &NotificationBadge::SetCountValue);
    attributes.Add("icon-class", &NotificationBadge::SetIconClass);
}

}  // namespace ui
