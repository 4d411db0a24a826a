#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

class SimpleProgressBarData : public VisualElementDataWithComputedProperties {
public:
    void UpdateComputedProperties() override;

    UI_PROP(float, Value, 0)
    UI_PROP(float, MaxValue, 0)
    /// How much of the bar is full, in percent.
    UI_PROP(float, Fill, 0)
};

/// A bar whose part "simple-progress-bar__fill" is as wide as its data is full.
class SimpleProgressBar : public VisualElementWithEditorConfigSwitch<SimpleProgressBarData> {
protected:
    void Bind() override;
};

}  // namespace ui
