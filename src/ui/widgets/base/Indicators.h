#pragma once

#include "ui/foundation/elements/IconBase.h"
#include "ui/foundation/tween/StillElement.h"

namespace ui {

/// Steps as a row of pips, in its part "pips-container". Those that are done are lit.
class ProgressIndicator : public VisualElementWithSubscriptions {
public:
    int TotalSteps() const { return _totalSteps; }
    void SetTotalSteps(int total);
    int CurrentStep() const { return _currentStep; }
    /// From 0 to the last one.
    void SetCurrentStep(int step);
    /// What isn't given is 0.
    void SetData(std::optional<int> total, std::optional<int> current);

private:
    void UpdatePips();

    int _totalSteps = 0, _currentStep = 0;
};

/// A heading.
class Subheader : public StillElement {
public:
    void SetText(const std::string& text);
};

/// Holds what says a level.
class Level : public StillElement {};

/// A text that stands out: the labels "text-value", "text-outline" and "text-shadow" lie one over
/// the other.
class CalloutText : public toolkit::Element {
public:
    void SetText(const std::string& text);
};

/// A small icon whose owner gives it a tooltip.
class IconExtraSmallWithTooltip : public VisualElementWithSubscriptions {
public:
    IconBase* Icon() { return Q<IconBase>(); }
};

}  // namespace ui
