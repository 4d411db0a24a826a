#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/TrovVisualElement.h"
#include "ui/widgets/specialmoves/SpecialMoveWidget.h"

namespace ui {

/// The icon and the energy cost of a special move.
struct SpecialAbilitySlotData {
    std::string Icon;
    float Cost = 0;

    bool IsEmpty() const { return Icon.empty(); }
    bool operator==(const SpecialAbilitySlotData&) const = default;
};

/// A button for one of the player's special moves. When its panel enables it, it lights up with a
/// sound, and then keeps shaking to ask for a press. A press on the button has no other effect in
/// the fight.
///
/// Its document may contain "special-ability-button__contents" with the `TrovImage` "ability-icon",
/// "splat", "halftones", "button-splat" and a `CostBadge`, and on top of them
/// "special-ability-button__button". All of these are optional.
class SpecialAbilityButton : public TrovVisualElement {
public:
    std::function<void()> OnAbilityButtonPressCallback;

    /// A slot without an icon hides the button.
    void SetSlotData(const SpecialAbilitySlotData& slot);
    const SpecialAbilitySlotData& SlotData() const { return _slot; }
    /// A button without a special move stays disabled.
    void SetAbilityEnabled(bool enabled, bool skipAnim = false);
    bool IsAbilityEnabled() const { return _isEnabled; }
    void SetButtonStyle(SpecialMoveStyle style);
    /// Marks the move as one of the hero on the bench.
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

/// A special move of the opponent, in the slanted "frame". It can't be pressed.
class EnemySpecialAbilityButton final : public SpecialAbilityButton {
public:
    void Show(bool skipAnim = false) override;
    void Hide(bool skipAnim = false) override;

protected:
    void Bind() override;
    void DoEnableAnim(bool enabled) override;
};

/// The yellow, crooked badge of a special move from 1 to 3. The first one has a shape of its own.
class SpecialAbilityButtonBadge final : public VisualElementWithSubscriptions {
public:
    void SetAbilityType(int type);

protected:
    void Draw(toolkit::DrawContext& context) override;

private:
    int _type = 1;
};

}  // namespace ui
