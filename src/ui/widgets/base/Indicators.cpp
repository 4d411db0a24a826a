/*
 * Fills small indicator widgets by looking up their parts by name or type. ProgressIndicator
 * rebuilds its pips when the total changes and otherwise just switches their classes.
 */
#include "ui/widgets/base/Indicators.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void ProgressIndicator::SetTotalSteps(int total) {
    if (total == _totalSteps) return;
    _totalSteps = total;
    Element* const pips = Q("pips-container");
    if (!pips) return;
    pips->Clear();
    for (int i = 0; i < total; ++i) {
        const auto pip = std::make_shared<Element>();
        pip->AddClass("progress-pip");
        pips->Add(pip);
    }
    UpdatePips();
}

void ProgressIndicator::SetCurrentStep(int step) {
    // With 5 steps the highest value is 4, so the last pip stays unlit. The inner max keeps the
    // upper bound at 0 when there are no steps.
    _currentStep = std::clamp(step, 0, std::max(0, _totalSteps - 1));
    UpdatePips();
}

void ProgressIndicator::SetData(std::optional<int> total, std::optional<int> current) {
    // The total goes first, because the current step is clamped against it.
    SetTotalSteps(total.value_or(0));
    SetCurrentStep(current.value_or(0));
}

void ProgressIndicator::UpdatePips() {
    Element* const pips = Q("pips-container");
    if (!pips) return;
    for (int i = 0; i < pips->ChildCount(); ++i) {
        pips->Children()[i]->EnableClass("pip-active", i < _currentStep);
    }
}

void Subheader::SetText(const std::string& text) {
    if (auto* const label = Q<toolkit::Label>()) label->SetText(text);
}

void CalloutText::SetText(const std::string& text) {
    for (const char* name : {"text-value", "text-outline", "text-shadow"}) {
        WriteText(*this, name, text);
    }
}

}  // namespace ui
