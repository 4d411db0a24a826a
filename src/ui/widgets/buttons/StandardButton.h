#pragma once

#include "ui/foundation/tooltips/TooltipDecorator.h"
#include "ui/widgets/buttons/ButtonBase.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

class AsyncImage;
class Cost;
class LocalizedLabel;

/// The button that nearly all screens use. Only buttons with a look and animations of their own are
/// `ButtonOfParts`. `IsEnabled` in its data says whether it can be pressed.
///
/// Its parts are the `AsyncImage` "button__icon" and the `LocalizedLabel` "button__label". A
/// `NotificationBadge` can determine where its red dot appears. Style and size are set by classes
/// such as "button--primary" and "button--medium".
class StandardButton : public ButtonBaseOf<StandardButtonData> {
public:
    /// Gives the button new data, which is returned.
    std::shared_ptr<StandardButtonData> SetUp(StandardButtonStyle style, const std::string& label,
                                              ButtonAction clicked,
                                              StandardButtonSize size = StandardButtonSize::Small);

    // Attributes of the document, which are the defaults for data created by the button.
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

/// Also shows a price, in a `Cost` and the labels "button__anchor-cost-label" for an earlier price
/// and "button__owned-label".
class StandardButtonWithCost : public StandardButton {
protected:
    void Bind() override;
};

/// Has a second image, "button__inner-icon".
class StandardButtonWithInnerIcon : public StandardButton {
protected:
    void Bind() override;
};

}  // namespace ui
