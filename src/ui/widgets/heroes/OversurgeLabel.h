#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class OversurgeLabelSize : int32_t { Medium, Large };
ENUM_NAMES(OversurgeLabelSize, Medium, Large)

/// Shows a hero's Oversurge level in the label "level-1". If the level changes, "arrow" and the new
/// level in "level-2" are also visible.
class OversurgeLabel : public TrovVisualElement {
public:
    OversurgeLabel() { SetSize(OversurgeLabelSize::Medium); }

    void SetSize(OversurgeLabelSize size);
    void SetIsNotOwned(bool notOwned) { EnableClass("oversurge-label--not-owned", notOwned); }
    /// Shows "MAX" instead of the level.
    void SetIsMax(bool isMax);
    /// No change is shown if `newValue` is empty.
    void SetData(const std::string& currentValue, const std::string& newValue = {});

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    bool _isMax = false;
    std::string _currentValue, _newValue;
};

}  // namespace ui
