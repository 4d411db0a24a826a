#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

struct StatElementData {
    float StatValue = 0;
    std::optional<std::string> StatTitle, StatIconAddress;  ///< unset to keep the previous value
    std::optional<bool> UsePercentages;                     ///< unset to keep the previous value
};

/// One of a hero's stats. Its parts are the image "stat-element__icon", the `LineHeightLabel`
/// "stat-element__title-label" and the label "stat-element__stat-label". There is only room for a
/// title if it has one, which is marked by the class "stat-element--display-title".
class StatElement : public TrovVisualElement {
public:
    void SetData(const StatElementData& data);
    void SetValue(float value) { SetStatValue(ConvertValue(value, _usePercentages)); }

    void SetIconAddress(const std::string& key);
    const std::string& Title() const { return _title; }
    void SetTitle(const std::string& title);
    const std::string& StatValue() const { return _statValue; }
    void SetStatValue(const std::string& value);

    /// Percentages have up to one decimal place. Other values are truncated to whole numbers.
    static std::string ConvertValue(float value, bool usePercentages);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    std::string _iconAddress, _title, _statValue;
    bool _usePercentages = false;
};

}  // namespace ui
