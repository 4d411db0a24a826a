#pragma once

#include "ui/foundation/tooltips/TooltipDecorator.h"
#include "ui/widgets/buttons/ButtonBase.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

class AsyncImage;
class Cost;
class LocalizedLabel;

/// The button of nearly every screen; only what looks and moves in a way of its own is a
/// `ButtonOfParts`. The data says whether it can be pressed: `IsEnabled`. Its parts are the
/// `AsyncImage` "button__icon" and the `LocalizedLabel` "button__label"; a `NotificationBadge` may
/// say where its dots are. Classes tell its style and size: "button--primary", "button--medium" and
/// so on.
class StandardButton : public ButtonBaseOf<StandardButtonData> {
public:
    /// Gives it new data.
    std::shared_ptr<StandardButtonData> SetUp(StandardButtonStyle style, const std::string& label,
                                              ButtonAction clicked,
                                              StandardButtonSize size = StandardButtonSize::Small);

    // What the document says, for data made here.
    StandardButtonStyle ButtonStyle() const { return _style; }
    void SetButtonStyle(StandardButtonStyle style);
    StandardButtonSize ButtonSize() const { return _size; }
    void SetButtonSize(StandardButtonSize size);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void OnDestroy() override;
    bool OnDataSourceChanged(BaseButtonData* data) override;
    void ApplyAttributeDefaults(StandardButtonData& data) const override;
    void OnDisabledClick(BaseButtonData& data) override;

private:
    void ApplyStyle(StandardButtonStyle style);
    void ApplySize(StandardButtonSize size);
    void FollowDots(const StandardButtonData& data);
    void ApplyIsPopLocked(const StandardButtonData& data);
    void ClearTooltip();

    StandardButtonStyle _style = StandardButtonStyle::Primary;
    StandardButtonSize _size = StandardButtonSize::Small;
    std::unique_ptr<TooltipDecorator<TrovBasicTooltip>> _tooltip;
    toolkit::ItemPtr _lockEnd, _tooltipEnd;
    base::Subscription _dots;
};

/// Tells a price too, in a `Cost` and the labels "button__anchor-cost-label", an earlier price, and
/// "button__owned-label".
class StandardButtonWithCost : public StandardButton {
protected:
    void Bind() override;
};

/// With one more picture, "button__inner-icon".
class StandardButtonWithInnerIcon : public StandardButton {
protected:
    void Bind() override;
};

}  // namespace ui
