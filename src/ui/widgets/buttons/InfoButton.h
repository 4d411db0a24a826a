/*
 * Declares two elements that explain something in a tooltip. Both hand the tooltip's texts and
 * position to an `Explanation` and attach it from a lifecycle method, `UpdateElement` in one and
 * `OnAttach` in the other. `InfoButton` also owns a press handler, so it can run a callback
 * besides showing the tooltip.
 */
#pragma once

#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// The small "i" beside something that needs an explanation, which it shows in a tooltip.
class InfoButton : public TrovVisualElement {
public:
    enum class ButtonStyle : int32_t { STYLED_1, STYLED_2, REGULAR, REGULAR_SMALL };

    void SetStyle(ButtonStyle style);
    /// Replaces the previous tooltip.
    void SetTooltipData(const std::string& tooltipId, const std::string& title,
                        const std::string& description, UIPosition position) {
        _explanation.Set(tooltipId, title, description, position);
    }
    // Replaces the previous callback. It may be set after binding, because the pointer-down
    // handler looks at `OnClick` anew at each press. An empty one leaves a button that just
    // explains.
    void SetCallback(PressHandler::Callback callback) { _press.OnClick = std::move(callback); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void ApplicationBind() override;
    void UpdateElement() override { _explanation.Attach(); }

private:
    Explanation _explanation{*this};
    PressHandler _press{*this};
};
// A new style has to be added here, in the enum and in the class map of `InfoButton::SetStyle`.
ENUM_NAMES(InfoButton::ButtonStyle, STYLED_1, STYLED_2, REGULAR, REGULAR_SMALL)

enum class ButtonIconRoundStyle : int32_t { INFO, INSPECT };
ENUM_NAMES(ButtonIconRoundStyle, INFO, INSPECT)
enum class ButtonIconRoundSize : int32_t { LARGE, MEDIUM, SMALL };
ENUM_NAMES(ButtonIconRoundSize, LARGE, MEDIUM, SMALL)

/// A round icon that only shows a tooltip.
class ButtonIconRound : public VisualElementWithSubscriptions {
public:
    void SetButtonStyle(ButtonIconRoundStyle style);
    void SetButtonSize(ButtonIconRoundSize size);
    /// Replaces the previous tooltip.
    void SetTooltipData(const std::string& tooltipId, const std::string& title,
                        const std::string& description, UIPosition position) {
        _explanation.Set(tooltipId, title, description, position);
    }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    // Runs at each attachment, so the tooltip is connected again when the icon is moved in the
    // tree.
    void OnAttach() override { _explanation.Attach(); }

private:
    Explanation _explanation{*this};
};

}  // namespace ui
