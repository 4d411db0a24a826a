#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

struct TooltipData {
    virtual ~TooltipData() = default;

    /// How long an element with a tooltip of its own must be pressed.
    std::optional<int64_t> ToolTipShowDurationInMS;
};

/// What all tooltips have in common. Concrete ones place themselves beside their target.
class AnyTooltip : public VisualElementWithSubscriptions {
public:
    virtual void Show(toolkit::Element& target) {}
    /// Ends with `HideCompleted`.
    virtual void Hide() {}
    virtual void HideCompleted() {
        const auto keep = shared_from_this();  // the callback takes it away
        if (HideCallback) HideCallback();
    }
    std::function<void()> HideCallback;
};

/// A panel of information about an element, filled from a `T`.
template <class T>
class Tooltip : public AnyTooltip {
public:
    using Data = T;
    virtual void SetData(const T& data) {}
};

/// How telemetry learns of tooltips. Either may be empty.
namespace TooltipAnalytics {
inline std::function<std::string()> GetCurrentScreenName;
inline std::function<void(const std::string& screen, const std::string& tooltipId, double seconds)>
    OnTooltipDismissed;
}  // namespace TooltipAnalytics

}  // namespace ui
