#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

struct StatElementData {
    float StatValue = 0;
    std::optional<std::string> StatTitle, StatIconAddress;  ///< none: as it was
    std::optional<bool> UsePercentages;                     ///< none: as it was
};

/// One of a hero's numbers. Its parts are the image "stat-element__icon",
/// "stat-element__title-label" with fixed lines, and the label "stat-element__stat-label". Without
/// a title it has none of the room for it either, by the class "stat-element--display-title".
class StatElement : public TrovVisualElement {
public:
    void SetData(const StatElementData& data);
    void SetValue(float value) { SetStatValue(ConvertValue(value, _usePercentages)); }

    void SetIconAddress(const std::string& key);
    const std::string& Title() const { return _title; }
    void SetTitle(const std::string& title);
    const std::string& StatValue() const { return _statValue; }
    void SetStatValue(const std::string& value);

    /// Whole numbers are cut, not rounded; a share keeps its decimals.
    static std::string ConvertValue(float value, bool usePercentages);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    std::string _iconAddress, _title, _statValue;
    bool _usePercentages = false;
};

}  // namespace ui
