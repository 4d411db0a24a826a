#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

/// One that comes and goes by its size.
class PoppingButton : public ButtonOfParts {
protected:
    using ButtonOfParts::ButtonOfParts;
    void AddShowTweens(engine::Sequence& sequence, float delay) override;
    void AddHideTweens(engine::Sequence& sequence, float delay) override;
};

/// A plain icon that can be pressed: the `TrovImage` "icon" with the button "button" over it.
class ButtonIcon : public PoppingButton {
public:
    ButtonIcon();

    /// An empty callback keeps the one there is.
    void SetButtonData(const std::string& icon, PressHandler::Callback callback);
    void SetButtonCallback(PressHandler::Callback callback);
    void SetIcon(const std::string& key);
    /// Sets the icon's width and height.
    void SetSize(float size);
    /// "#RRGGBB", with or without the "#".
    void SetColor(const std::string& hex);
};

class ButtonIconRow : public RowOfButtons {
public:
    ButtonIcon* AddButton(const std::string& icon, PressHandler::Callback callback, float size,
                          float paddingRight = 0, float marginBottom = 0);
};

/// The button of the fight: the icon "icon-pause" with the button "button-pause" over it.
class ButtonPause : public PoppingButton {
public:
    ButtonPause();
};

/// Takes something away: "background", in it "icon", and the button "btn" over both.
class MinusButton : public ButtonOfParts {
public:
    MinusButton();

    // They do nothing and return none where it is so already.
    MarbolenTween::Sequence Show(bool skipAnim = false, float delay = 0) override;
    MarbolenTween::Sequence Hide(bool skipAnim = false, float delay = 0) override;

protected:
    void AddShowTweens(engine::Sequence& sequence, float delay) override;
    void AddHideTweens(engine::Sequence& sequence, float delay) override;

private:
    bool _isShowing = true;
};

}  // namespace ui
