#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// A frame, "frame", that flickers around a control when it is used, or to ask the player to use
/// it.
class ButtonInteractionNotifier : public VisualElementWithSubscriptions {
public:
    enum class Style : int32_t { DEFAULT, ROUND };

    /// Takes the style class that sets the color.
    void SetColour(const std::string& className);
    void SetStyle(Style style);
    MarbolenTween::Sequence Show();

protected:
    void Bind() override;

private:
    void Restyle();

    Style _style = Style::DEFAULT;
    std::string _colour = "border-cyan-lighter";
    Animation _flicker{*this};
};

/// A plain button with a `ButtonInteractionNotifier` that flickers at each click.
class FEButtonPrimary : public VisualElementWithSubscriptions {
public:
    FEButtonPrimary();

    void ButtonPressed();

protected:
    void Bind() override;
    virtual void Clicked() { ButtonPressed(); }

private:
    PressHandler _press;
};

/// A button with a caption and, optionally, the label "button-label".
class FEButton : public FEButtonPrimary {
public:
    enum class Style : int32_t { LEFT, CENTER };

    std::function<void()> Callback;

    void SetButtonText(const std::string& text);
    void SetLabel(const std::string& text);
    void SetTextAlign(Style style);
    /// Sets the width of the button's parent; -1 fits it to its content.
    void SetButtonWidth(float width);

protected:
    void Clicked() override;
};

}  // namespace ui
