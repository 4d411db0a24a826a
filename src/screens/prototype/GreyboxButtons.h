#pragma once

#include "toolkit/look/StyleTypes.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"

namespace ui {

/// A plain button with an "icon", whose image is set by a style class.
class GreyboxButton : public AnimatedButtonBase {
public:
    void SetIcon(const std::string& iconClass);

private:
    std::string _iconClass;
};

/// A button with a text in "label".
class GreyboxButtonSolid final : public GreyboxButton {
public:
    void SetLabel(const std::string& text);
};

/// A button with only an icon, on "background".
class GreyboxButtonIcon final : public GreyboxButton {
public:
    void SetColors(toolkit::Color background, toolkit::Color icon);
};

/// The button of a special ability. "fill" grows to full height as the ability charges. It can be
/// pressed when a third is charged, or only when fully charged if `WillRestrictPressUntilFull` is
/// set.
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
/// Shows the charge of an enemy's ability. Can't be pressed.
class EnemyAbility final : public AbilityButton {
public:
    EnemyAbility() { SetIsEnabled(false); }
};

}  // namespace ui
