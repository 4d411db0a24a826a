#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/TrovVisualElement.h"
#include "ui/widgets/specialmoves/SpecialMoveWidget.h"

namespace ui {

/// A special move as a button shows it.
struct SpecialAbilitySlotData {
    std::string Icon;
    float Cost = 0;

    bool IsEmpty() const { return Icon.empty(); }
    bool operator==(const SpecialAbilitySlotData&) const = default;
};

/// A special move of the player's side. Once there is energy for it, it lights up, rings and asks
/// again and again to be pressed. Its panel decides when that is. A finger that presses it does
/// nothing else in the fight.
///
/// Its parts, all of which may be missing: "special-ability-button__contents", in it the
/// `TrovImage` "ability-icon", "splat", "halftones", "button-splat" and a `CostBadge`, and over all
/// "special-ability-button__button".
class SpecialAbilityButton : public TrovVisualElement {
public:
    std::function<void()> OnAbilityButtonPressCallback;

    /// One without an icon hides the button.
    void SetSlotData(const SpecialAbilitySlotData& slot);
    const SpecialAbilitySlotData& SlotData() const { return _slot; }
    /// It never is without a special.
    void SetAbilityEnabled(bool enabled, bool skipAnim = false);
    bool IsAbilityEnabled() const { return _isEnabled; }
    void SetButtonStyle(SpecialMoveStyle style);
    /// A partner's, who isn't in play.
    void SetIsInactive(bool inactive) { EnableClass("special-move--inactive", inactive); }

    virtual void Show(bool skipAnim = false);
    virtual void Hide(bool skipAnim = false);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void Awake() override;
    void Dispose() override;
    virtual void DoEnableAnim(bool enabled);

    Animation AnimShowHide{*this};

private:
    bool IsExpensive() const { return _slot.Cost > 100; }
    void PlaySound(const char* what) const;
    void OnButtonPress();

    SpecialAbilitySlotData _slot;
    bool _isEnabled = false;
    Element *_contents = nullptr, *_button = nullptr, *_splat = nullptr, *_halftones = nullptr,
            *_buttonSplat = nullptr;
    Animation _animEnable{*this}, _animPress{*this}, _animCallToAction{*this};
};

/// One of the other side: only to be seen, in the slanted "frame".
class EnemySpecialAbilityButton final : public SpecialAbilityButton {
public:
    void Show(bool skipAnim = false) override;
    void Hide(bool skipAnim = false) override;

protected:
    void Bind() override;
    void DoEnableAnim(bool enabled) override;
};

/// The yellow sign that numbers a special move, 1 to 3: each has its own crooked shape.
class SpecialAbilityButtonBadge final : public VisualElementWithSubscriptions {
public:
    void SetAbilityType(int type);

protected:
    void Draw(toolkit::DrawContext& context) override;

private:
    int _type = 1;
};

}  // namespace ui
