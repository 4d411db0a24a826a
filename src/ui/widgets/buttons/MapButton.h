#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"

namespace toolkit {
class Label;
}

namespace ui {

enum class ButtonActivationState : int32_t { None, NotActivated, Activated };
ENUM_NAMES(ButtonActivationState, None, NotActivated, Activated)

/// An icon above a caption, which tilt away from each other when the button is pressed. It can show
/// whether its feature is activated. Its parts are "icon-holder" with the `TrovImage` "icon",
/// "text-holder" with the label "button-text", the labels "activated-label" and
/// "not-activated-label", and the button "button" on top.
class MapButton : public ButtonOfParts {
public:
    MapButton();

    ButtonActivationState ActivationState() const { return _activationState; }
    void SetActivationState(ButtonActivationState state);
    /// An empty callback keeps the current one.
    void SetButtonData(const std::string& icon, const std::string& text,
                       PressHandler::Callback callback, bool enabled);
    void SetIcon(const std::string& key);
    /// An empty text reduces the button's height.
    void SetButtonText(const std::string& text);
    bool IsEnabled() const { return _isEnabled; }
    void SetEnabled(bool enabled);
    void SetButtonCallback(PressHandler::Callback callback) {
        ButtonCallback = std::move(callback);
    }

    MarbolenTween::Sequence Show(bool skipAnim = false, float delay = 0) override;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void AddShowTweens(engine::Sequence& sequence, float delay) override;
    void AddHideTweens(engine::Sequence& sequence, float delay) override;

private:
    ButtonActivationState _activationState = ButtonActivationState::None;
    bool _isEnabled = true;
};

/// A column of map buttons.
class MapButtonRow : public RowOfButtons {
public:
    MapButton* AddButton(const std::string& icon, const std::string& label,
                         PressHandler::Callback callback, bool enabled = true);
};

}  // namespace ui
