/*
 * Shows special moves as buttons for the player and as slanted frames for the opponent, along with
 * a numbered move's badge. A panel fills the slot with `SetSlotData`, makes the button visible
 * with `Show`, and switches it with `SetAbilityEnabled`, which leads to the virtual
 * `DoEnableAnim`. The player's button animates there, while the opponent's merely repaints. A
 * press runs `OnAbilityButtonPressCallback` but doesn't disable the button, which is left to the
 * panel. An empty slot keeps a button disabled and hidden.
 */
#include "screens/hud/SpecialAbilityButton.h"

#include "screens/hud/HudLook.h"
#include "toolkit/core/Attributes.h"
#include "toolkit/core/DrawContext.h"
#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/foundation/services/UIManager.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/heroes/Badges.h"

namespace ui {

using engine::Ease;
using toolkit::Color;
using toolkit::Vector2;

namespace {

/// Traces a quadrilateral, clockwise from the top left corner.
void Trace(toolkit::Painter& painter, const Vector2 (&corners)[4]) {
    painter.BeginPath();
    painter.MoveTo(corners[0]);
    for (int i = 1; i < 4; ++i) painter.LineTo(corners[i]);
    painter.ClosePath();
}

// Traces the path itself, so a caller that has just filled the same shape needn't keep its path.
// The line width and stroke color stay set on the painter afterwards.
void Outline(toolkit::Painter& painter, const Vector2 (&corners)[4], Color color) {
    painter.LineWidth = 2;
    painter.StrokeColor = color;
    Trace(painter, corners);
    painter.Stroke();
}

const Color Ink = TrovUtils::HexToColor("05162E"), Off = TrovUtils::HexToColor("787878"),
            Yellow = TrovUtils::HexToColor("FCD74F"), DarkInk = TrovUtils::HexToColor("081C34"),
            Danger = TrovUtils::HexToColor("E5383B");

}  // namespace

void SpecialAbilityButton::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("button-style", &SpecialAbilityButton::SetButtonStyle);
    attributes.Add("is-inactive", &SpecialAbilityButton::SetIsInactive);
}

void SpecialAbilityButton::SetButtonStyle(SpecialMoveStyle style) {
    // Each class is switched by its own comparison, so choosing one style removes the other, and
    // any other value removes both.
    EnableClass("special-move--style1", style == SpecialMoveStyle::Style1);
    EnableClass("special-move--style2", style == SpecialMoveStyle::Style2);
}

void SpecialAbilityButton::Bind() {
    _contents = Q("special-ability-button__contents");
    _button = Q("special-ability-button__button");
    _splat = Q("splat");
    _halftones = Q("halftones");
    _buttonSplat = Q("button-splat");
    // The same scale that `DoEnableAnim` gives the splat of a disabled or cheap move.
    if (_splat) _splat->SetTransformScale({0.25f, 0.25f, 1});
    if (_buttonSplat) _buttonSplat->SetTransformScale({0, 0, 1});
    SetVisible(_halftones, false);
    // The flag, the class and the picking mode below must agree, because `SetAbilityEnabled`
    // returns early if the flag doesn't change. After binding, the panel has to enable the button
    // again.
    _isEnabled = false;
    AddClass("special-move--disabled");
    if (_button) {
        // While disabled, the button lets the pointer through to whatever is behind it.
        _button->SetPicking(toolkit::Picking::Ignore);
        // The trickle phase comes before the event reaches any child, so a child can't stop the
        // press first.
        AddSubscription(_button->On<toolkit::PointerDownEvent>([this](auto&) { OnButtonPress(); },
                                                               toolkit::Phase::Trickle));
    }
    TrovVisualElement::Bind();
}

void SpecialAbilityButton::Awake() {
    // Otherwise a press would also be an attack.
    if (auto* const fight = UIManager::Instance(); fight && _button) {
        fight->RegisterInputBlocker(*_button);
    }
}

void SpecialAbilityButton::Dispose() {
    if (auto* const fight = UIManager::Instance(); fight && _button) {
        fight->UnregisterInputBlocker(*_button);
    }
    TrovVisualElement::Dispose();
}

void SpecialAbilityButton::SetSlotData(const SpecialAbilitySlotData& slot) {
    // An empty slot is never skipped. `_slot` starts out empty, so the comparison alone would
    // leave a button visible that has never had a move.
    if (slot == _slot && !slot.IsEmpty()) return;
    // Must be read before `_slot` is replaced, since it depends on the old cost.
    const bool wasExpensive = IsExpensive();
    _slot = slot;
    if (slot.IsEmpty()) {
        // `_slot` is already empty here, so the button can't be enabled again until it gets
        // another move. Filling the slot later doesn't make it visible; that takes `Show`.
        SetAbilityEnabled(false, true);
        return SetVisible(this, false);
    }
    // An enabled button that goes from a cost of 100 to 200 needs the splat and halftones now, as
    // the unchanged enabled state won't trigger them.
    if (_isEnabled && IsExpensive() != wasExpensive) DoEnableAnim(true);
    // The badge counts in hundreds, so a cost of 200 shows as 2.
    if (auto* const badge = Q<CostBadge>()) badge->SetCost(slot.Cost / 100);
    if (auto* const icon = Q<TrovImage>("ability-icon")) icon->SetImage(slot.Icon);
}

void SpecialAbilityButton::PlaySound(const char* what) const {
    // A cost of 100 leads to "1_Ready" at the end of the name, and a cost of 200 to "2_Ready".
    const std::string level = _slot.Cost < 200 ? "1_" : "2_";
    PlayAudioEvent("event:/Sfx/_UI/Fight/UI_Fight_Special_" + level + what);
}

void SpecialAbilityButton::SetAbilityEnabled(bool enabled, bool skipAnim) {
    enabled = enabled && !_slot.IsEmpty();
    // Repeating the same state does nothing, so a panel may call this on every energy update
    // without restarting the animation or the sound.
    if (std::exchange(_isEnabled, enabled) == enabled) return;
    EnableClass("special-move--disabled", !enabled);
    // Disabling runs `DoEnableAnim` even with `skipAnim`, because it also stops the call to
    // action. The next line then jumps to the end. Enabling with `skipAnim` starts neither
    // animation.
    if (!enabled || !skipAnim) DoEnableAnim(enabled);
    if (skipAnim) _animEnable.End(true);
    if (!_button) return;
    _button->SetPicking(enabled ? toolkit::Picking::Position : toolkit::Picking::Ignore);
    if (enabled) PlaySound("Ready");
}

void SpecialAbilityButton::DoEnableAnim(bool enabled) {
    // Both animations move the same elements as the new ones, so they have to finish first. This
    // also comes before the check for `_contents`, so that the endless shaking stops in any case.
    _animEnable.End(true);
    _animCallToAction.End(true);
    if (!_contents) return;
    const auto anim = _animEnable.Begin();
    const bool hasSplat = enabled && IsExpensive();
    if (_splat) {
        // A cost of 100 leaves the splat small, and anything above it grows the splat to full
        // size.
        anim->Insert(0, TrovUtils::Scale(*_splat, hasSplat ? 1 : 0.25f, 0.15f, Ease::OutCirc));
    }
    SetVisible(_halftones, hasSplat);
    if (!enabled) {
        anim->Insert(0, TrovUtils::Rotation(*_contents, 3, 0, 0.15f, Ease::OutCirc));
        return;
    }
    anim->Insert(0, TrovUtils::Rotation(*_contents, 0, 3, 0.15f, Ease::InOutBack));
    anim->Insert(0, TrovUtils::Shake(*_contents, {}, 0.25f, {10, 8, 0}));
    anim->Insert(0, TrovUtils::ScaleFromTo(*this, 0.25f, 2, 1, Ease::OutBack));
    const auto call = _animCallToAction.Begin();
    // Repeats without end, until `End` is called on a change of state. Each round waits 1.5 s and
    // shakes for 1.75 s, so it takes 3.25 s, and the first shake comes well after the entrance
    // above.
    call->Loops = -1;
    call->Insert(1.5f, TrovUtils::Shake(*this, {}, 1.75f, {2, 1, 0}, 20, 3));
    if (_halftones) {
        call->Insert(1.5f, TrovUtils::Shake(*_halftones, {}, 1.75f, {4, 3, 0}, 20, 3));
    }
}

void SpecialAbilityButton::OnButtonPress() {
    if (!_isEnabled) return;
    _animPress.End(true);
    const auto anim = _animPress.Begin();
    if (_contents) {
        anim->Insert(0, TrovUtils::ScaleFromTo(*_contents, 0.25f, 0.5f, 1, Ease::OutBack));
        anim->Insert(0, TrovUtils::Shake(*_contents, {}, 0.15f, {12, 12, 0}));
    }
    // Removes the splat at once, with a duration of 0. It returns when `DoEnableAnim` next runs
    // for an expensive move.
    if (_splat && IsExpensive()) anim->Insert(0, TrovUtils::Scale(*_splat, 0, 0, Ease::Linear));
    if (_buttonSplat) {
        // The splat behind the press grows to 1.25 in 0.15 s, then shrinks to nothing by 0.25 s.
        anim->Insert(0, TrovUtils::ScaleFromTo(*_buttonSplat, 0.15f, 0.5f, 1.25f, Ease::OutBack));
        anim->Insert(0.15f, TrovUtils::Scale(*_buttonSplat, 0, 0.1f, Ease::OutCirc));
    }
    PlaySound("Toggle");
    // Calls a copy, so that the function stays alive even if it replaces the callback while
    // running.
    if (const auto press = OnAbilityButtonPressCallback) press();
}

void SpecialAbilityButton::Show(bool skipAnim) {
    // Must come before `SetVisible`, or the callback of a running `Hide` could hide the button
    // again.
    AnimShowHide.End();
    SetVisible(this, !_slot.IsEmpty());
    RemoveClass("animate-out");
    if (!skipAnim) AddClass("animate-in");
}

void SpecialAbilityButton::Hide(bool skipAnim) {
    AnimShowHide.End();
    RemoveClass("animate-in");
    if (skipAnim) return SetVisible(this, false);
    AddClass("animate-out");
    const auto anim = AnimShowHide.Begin();
    // The class starts the movement, and this interval only waits for it. The style sheet's
    // duration is used, so that both end together, with 0.15 s as the fallback.
    anim->AppendInterval(HudLook::GetSeconds(*this, "--animate-out-duration-prop", 0.15f));
    anim->AppendCallback([this] { SetVisible(this, false); });
}

void EnemySpecialAbilityButton::Bind() {
    if (Element* const frame = Q("frame")) {
        AddSubscription(frame->OnDraw([this](toolkit::DrawContext& context) {
            // The bottom edge lies 11 units to the right of the top one, which gives the slant.
            // The inner outline below follows it with 9 units.
            static constexpr Vector2 corners[4] = {{1, 1}, {27, 1}, {38, 27}, {12, 27}};
            // The state is read at each drawing, so a change shows only after a repaint, which
            // `DoEnableAnim` requests.
            context.Painter.FillColor = IsAbilityEnabled() ? Danger : Ink;
            Trace(context.Painter, corners);
            context.Painter.Fill();
            Outline(context.Painter, corners, IsAbilityEnabled() ? Color::White : Off);
            Outline(context.Painter, {{4, 3}, {26, 3}, {35, 25}, {13, 25}}, Ink);
        }));
    }
    // `Show` fades the frame in from here. `SetVisible` alone wouldn't reveal it.
    InlineStyle().SetOpacity(0);
    SpecialAbilityButton::Bind();
}

void EnemySpecialAbilityButton::DoEnableAnim(bool) {
    if (Element* const frame = Q("frame")) frame->Repaint();
}

// Ignores `skipAnim`, as does `Hide`. The movement is that of `EnergyMeter::Show`, but on the
// `right` offset instead of `left`.
void EnemySpecialAbilityButton::Show(bool) {
    const auto anim = AnimShowHide.Begin();
    SetVisible(this, !SlotData().IsEmpty());
    if (SlotData().IsEmpty()) return;
    anim->Insert(0, MarbolenTween::FadeFromTo(*this, 0, 1, 0.05f));
    anim->Insert(0, MarbolenTween::ScaleFromTo(*this, 0.15f, 0.5f, 1, Ease::OutBack));
    anim->Insert(0, MarbolenTween::RightFromTo(*this, -40, 0, 0.2f, Ease::OutBack));
}

// Ends at an opacity of 0 without calling `SetVisible`, so the element keeps its place in the
// layout.
void EnemySpecialAbilityButton::Hide(bool) {
    const auto anim = AnimShowHide.Begin();
    anim->Insert(0, MarbolenTween::Fade(*this, 0, 0.15f, Ease::InCirc));
    anim->Insert(0, MarbolenTween::Scale(*this, 0.5f, 0.15f, Ease::InBack));
    anim->Insert(0, MarbolenTween::Right(*this, -40, 0.15f, Ease::InBack));
}

void SpecialAbilityButtonBadge::SetAbilityType(int type) {
    // Other numbers are ignored, and the badge keeps its last type.
    if (type < 1 || type > 3) return;
    _type = type;
    Repaint();
}

void SpecialAbilityButtonBadge::Draw(toolkit::DrawContext& context) {
    static constexpr Vector2 first[4] = {{0, 2}, {26, 0}, {24, 22}, {5, 24}};
    static constexpr Vector2 others[4] = {{0, 0}, {26, 2}, {22, 24}, {2, 22}};
    toolkit::Painter& painter = context.Painter;
    painter.FillColor = Yellow;
    // Types 2 and 3 share a shape, so changing between them looks the same.
    Trace(painter, _type == 1 ? first : others);
    painter.Fill();
    Outline(painter, _type == 1 ? first : others, DarkInk);
}

}  // namespace ui
