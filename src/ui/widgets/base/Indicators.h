#pragma once

#include "ui/foundation/elements/IconBase.h"
#include "ui/foundation/tween/StillElement.h"

namespace ui {

/// Shows progress as a row of pips in "pips-container". Pips of completed steps are lit.
class ProgressIndicator : public VisualElementWithSubscriptions {
public:
    int TotalSteps() const { return _totalSteps; }
    void SetTotalSteps(int total);
    int CurrentStep() const { return _currentStep; }
    /// Clamped to the range from 0 to the last step.
    void SetCurrentStep(int step);
    /// Missing values count as 0.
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

/// The container of the elements that show a level.
class Level : public StillElement {};

/// Emphasized text. The labels "text-value", "text-outline" and "text-shadow" lie on top of each
/// other.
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
