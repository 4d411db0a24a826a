#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

/// A button that scales up when it appears and down when it disappears.
class PoppingButton : public ButtonOfParts {
protected:
    using ButtonOfParts::ButtonOfParts;
    void AddShowTweens(engine::Sequence& sequence, float delay) override;
    void AddHideTweens(engine::Sequence& sequence, float delay) override;
};

/// A plain icon button: the `TrovImage` "icon" with the button "button" on top.
class ButtonIcon : public PoppingButton {
public:
    ButtonIcon();

    /// An empty callback keeps the current one.
    void SetButtonData(const std::string& icon, PressHandler::Callback callback);
    void SetButtonCallback(PressHandler::Callback callback);
    void SetIcon(const std::string& key);
    /// Sets the icon's width and height.
    void SetSize(float size);
    /// Takes "#RRGGBB", with or without the "#".
    void SetColor(const std::string& hex);
};

class ButtonIconRow : public RowOfButtons {
public:
    ButtonIcon* AddButton(const std::string& icon, PressHandler::Callback callback, float size,
                          float paddingRight = 0, float marginBottom = 0);
};

/// The pause button of a fight: the icon "icon-pause" with the button "button-pause" on top.
class ButtonPause : public PoppingButton {
public:
    ButtonPause();
};

/// A button that removes something: "background" with "icon" inside, and the button "btn" on top.
class MinusButton : public ButtonOfParts {
public:
    MinusButton();

    // These do nothing and return null if the button is already shown or hidden.
    MarbolenTween::Sequence Show(bool skipAnim = false, float delay = 0) override;
    MarbolenTween::Sequence Hide(bool skipAnim = false, float delay = 0) override;

protected:
    void AddShowTweens(engine::Sequence& sequence, float delay) override;
    void AddHideTweens(engine::Sequence& sequence, float delay) override;

private:
    bool _isShowing = true;
};

}  // namespace ui
