#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class OversurgeLabelSize : int32_t { Medium, Large };
ENUM_NAMES(OversurgeLabelSize, Medium, Large)

/// A hero's Oversurge level in the label "level-1", or how it changes: then "arrow" and "level-2"
/// show, too.
class OversurgeLabel : public TrovVisualElement {
public:
    OversurgeLabel() { SetSize(OversurgeLabelSize::Medium); }

    void SetSize(OversurgeLabelSize size);
    void SetIsNotOwned(bool notOwned) { EnableClass("oversurge-label--not-owned", notOwned); }
    /// Says "MAX" in place of the level.
    void SetIsMax(bool isMax);
    /// Without a new value there is no change.
    void SetData(const std::string& currentValue, const std::string& newValue = {});

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    bool _isMax = false;
    std::string _currentValue, _newValue;
};

}  // namespace ui
