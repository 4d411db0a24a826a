#pragma once

#include <functional>

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

enum class SettingsBackNavState { HAMBURGER, ARROW };

/// The header's button: three lines, which are a menu's sign or an arrow back. While they move, a
/// press does nothing. Its parts are "hamburger-arrow" with "line-0" to "line-2", and "button".
class SettingsBackNav : public VisualElementWithSubscriptions {
public:
    SettingsBackNav();

    SettingsBackNavState CurState() const { return _curState; }
    void SetState(SettingsBackNavState state);
    /// Empty for none.
    void SetCallback(std::function<void()> callback) { _press.OnClick = std::move(callback); }

protected:
    void Bind() override;

private:
    SettingsBackNavState _curState = SettingsBackNavState::HAMBURGER;
    PressHandler _press;
    Animation _animState{*this};
};

}  // namespace ui
