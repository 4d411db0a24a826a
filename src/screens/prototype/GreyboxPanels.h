#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tooltips/WithTooltip.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

/// Covers the content behind it and blocks its input.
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
    /// If empty, there is no button.
    std::string ButtonLabel;
    std::function<void()> OnButtonPressCallback;  ///< called before the modal closes
};

/// Shows developers a message, optionally with a button to confirm it. The parts are "header",
/// "modal-text" and a `GreyboxButtonSolid` in "button-holder".
class GreyboxModal final : public Screen<GreyboxModalData> {
protected:
    void OnInit() override;
};

/// A panel with a title in "header" and rows in "content".
class Modal final : public VisualElementWithSubscriptions {
public:
    void SetTitle(const std::string& title);
    void ClearContent();
    void AddContent(const toolkit::ElementPtr& row);
};

/// A tooltip in the greybox style.
class GreyboxTooltip final : public TrovBasicTooltip {};

/// A button that shows a tooltip while it is pressed.
class GreyboxTooltipButton final : public WithTooltip<GreyboxTooltip> {
public:
    void SetTooltipData(const std::string& header, const std::string& description,
                        UIPosition position = UIPosition::Top);
};

}  // namespace ui
