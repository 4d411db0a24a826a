#pragma once

#include "toolkit/look/StyleTypes.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"

namespace ui {

/// A plain button with an "icon", whose picture is a style class.
class GreyboxButton : public AnimatedButtonBase {
public:
    void SetIcon(const std::string& iconClass);

private:
    std::string _iconClass;
};

/// With words, in "label".
class GreyboxButtonSolid final : public GreyboxButton {
public:
    void SetLabel(const std::string& text);
};

/// With an icon alone, on "background".
class GreyboxButtonIcon final : public GreyboxButton {
public:
    void SetColors(toolkit::Color background, toolkit::Color icon);
};

/// A special ability: "fill" grows to its full height. It can be pressed from a third on, or only
/// when it is full.
class AbilityButton : public GreyboxButton {
public:
    bool WillRestrictPressUntilFull = false;
    std::function<void()> OnAbilityButtonPressCallback;

    AbilityButton();
    /// From 0 to 1.
    void SetFill(float level, bool animate);

private:
    float _level = 0;
    Animation _animFill{*this};
};
class PrimarySpecialAbility final : public AbilityButton {};
class SecondarySpecialAbility final : public AbilityButton {};
/// Only to be looked at.
class EnemyAbility final : public AbilityButton {
public:
    EnemyAbility() { SetIsEnabled(false); }
};

}  // namespace ui
