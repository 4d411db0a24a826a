#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tooltips/WithTooltip.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

/// Covers what is behind it, and catches its touches.
class GreyboxScrim final : public VisualElementWithSubscriptions {
public:
    void Show();
    void Hide();

protected:
    void Bind() override;

private:
    bool _isShown = false;
    Animation _animShowHide{*this};
};

struct GreyboxModalData : ScreenData {
    GreyboxModalData() { IncludeBlockingScrim = false; }
    std::string ModalTitle, ModalText;
    /// Without one there is no button.
    std::string ButtonLabel;
    std::function<void()> OnButtonPressCallback;  ///< before it closes
};

/// Tells developers something, and may ask for a yes: "header", "modal-text" and a
/// `GreyboxButtonSolid` in "button-holder".
class GreyboxModal final : public Screen<GreyboxModalData> {
protected:
    void OnInit() override;
};

/// A panel with the title "header" and rows in "content".
class Modal final : public VisualElementWithSubscriptions {
public:
    void SetTitle(const std::string& title);
    void ClearContent();
    void AddContent(const toolkit::ElementPtr& row);
};

/// A tooltip in the plain look.
class GreyboxTooltip final : public TrovBasicTooltip {};

/// Explains itself while it is pressed.
class GreyboxTooltipButton final : public WithTooltip<GreyboxTooltip> {
public:
    void SetTooltipData(const std::string& header, const std::string& description,
                        UIPosition position = UIPosition::Top);
};

}  // namespace ui
