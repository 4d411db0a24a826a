#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

class SimpleProgressBarData : public VisualElementDataWithComputedProperties {
public:
    void UpdateComputedProperties() override;

    UI_PROP(float, Value, 0)
    UI_PROP(float, MaxValue, 0)
    /// The filled part of the bar, in percent.
    UI_PROP(float, Fill, 0)
};

/// A progress bar. The width of its part "simple-progress-bar__fill" is the `Fill` of its data.
class SimpleProgressBar : public VisualElementWithEditorConfigSwitch<SimpleProgressBarData> {
protected:
    void Bind() override;
};

}  // namespace ui
