#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

enum class SettingsBackNavState { HAMBURGER, ARROW };

/// The header's button: three lines, which are a menu's sign or an arrow back. While they move, a
/// press does nothing. Its parts are "hamburger-arrow" with "line-0" to "line-2", and "button".
class SettingsBackNav : public ButtonOfParts {
public:
    SettingsBackNav();

    SettingsBackNavState CurState() const { return _curState; }
    void SetState(SettingsBackNavState state);
    /// Empty for none.
    void SetCallback(PressHandler::Callback callback) { ButtonCallback = std::move(callback); }

protected:
    void Bind() override;

private:
    SettingsBackNavState _curState = SettingsBackNavState::HAMBURGER;
    Animation _animState{*this};
};

}  // namespace ui
