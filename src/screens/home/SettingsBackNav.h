#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

enum class SettingsBackNavState { HAMBURGER, ARROW };

/// The header's navigation button: three lines that form either a menu icon or a back arrow.
/// Presses are ignored while the lines move. Its document contains "hamburger-arrow" with "line-0"
/// to "line-2", and "button".
class SettingsBackNav : public ButtonOfParts {
public:
    SettingsBackNav();

    SettingsBackNavState CurState() const { return _curState; }
    void SetState(SettingsBackNavState state);
    /// An empty function removes the callback.
    void SetCallback(PressHandler::Callback callback) { ButtonCallback = std::move(callback); }

protected:
    void Bind() override;

private:
    SettingsBackNavState _curState = SettingsBackNavState::HAMBURGER;
    Animation _animState{*this};
};

}  // namespace ui
