#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

struct TooltipData {
    virtual ~TooltipData() = default;

    /// How long the element must be pressed before the tooltip appears. Used by `WithTooltip`.
    std::optional<int64_t> ToolTipShowDurationInMS;
};

/// The base of all tooltips. Derived classes place themselves next to the target.
class AnyTooltip : public VisualElementWithSubscriptions {
public:
    virtual void Show(toolkit::Element& target) {}
    /// Overrides must call `HideCompleted` in the end.
    virtual void Hide() {}
    virtual void HideCompleted() {
        const auto keep = shared_from_this();  // the callback removes the tooltip
        if (HideCallback) HideCallback();
    }
    std::function<void()> HideCallback;
};

/// A tooltip that is filled from a `T`.
template <class T>
class Tooltip : public AnyTooltip {
public:
    using Data = T;
    virtual void SetData(const T& data) {}
};

/// Hooks for telemetry. Either may be empty.
namespace TooltipAnalytics {
inline std::function<std::string()> GetCurrentScreenName;
inline std::function<void(const std::string& screen, const std::string& tooltipId, double seconds)>
    OnTooltipDismissed;
}  // namespace TooltipAnalytics

}  // namespace ui
