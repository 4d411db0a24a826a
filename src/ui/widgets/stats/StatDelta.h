#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/texts/StatElement.h"

namespace heroes {
class GearWithState;
struct GearStatValue;
}  // namespace heroes

namespace ui {

/// One stat and how it changes; none for no change.
struct StatDeltaData : StatElementData {
    std::optional<float> StatDelta;

    static StatDeltaData CreateStatDeltaData(const heroes::GearStatValue& stat,
                                             std::optional<float> upgraded = {});
    /// One for each of the gear's stats; `upgraded` may know fewer.
    static std::vector<StatDeltaData> CreateStatDeltaDataListFromGear(
        const heroes::GearWithState& gear, const std::vector<float>& upgraded = {});
};

/// The change of a stat, which is shown only while there is one: the label "stat-delta__label" and
/// "stat-delta__arrow", which the class "stat-delta--increase" turns upwards.
class StatDelta : public TrovVisualElement {
public:
    void SetData(const StatDeltaData& data);
    void SetDelta(const std::string& text);
    void SetDelta(float change, bool usePercentages = false) {
        SetDelta(StatElement::ConvertValue(change, usePercentages));
    }
    void SetPositiveDelta(bool increase) { EnableClass("stat-delta--increase", increase); }
    void SetShowDelta(bool show);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;
    void AnimateSetup() override;

private:
    std::string _text;
    bool _isShown = false;
    Animation _animShowHide{*this};
};

/// Fills the container with a "StatDelta" document for each, in the place of what is there. None is
/// ignored.
void ShowStats(toolkit::Element* container, const std::vector<StatDeltaData>& stats);
/// Lets its rows come one after the other.
MarbolenTween::Sequence RevealStats(toolkit::Element* container);

}  // namespace ui
