#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/texts/StatElement.h"

namespace heroes {
class GearWithState;
struct GearStatValue;
}  // namespace heroes

namespace ui {

/// A stat and its change, which is unset if it doesn't change.
struct StatDeltaData : StatElementData {
    std::optional<float> StatDelta;

    static StatDeltaData CreateStatDeltaData(const heroes::GearStatValue& stat,
                                             std::optional<float> upgraded = {});
    /// Returns one element for each of the gear's stats. `upgraded` may have fewer values.
    static std::vector<StatDeltaData> CreateStatDeltaDataListFromGear(
        const heroes::GearWithState& gear, const std::vector<float>& upgraded = {});
};

/// The change of a stat, which is only visible if there is one: the label "stat-delta__label" and
/// "stat-delta__arrow", which points up with the class "stat-delta--increase".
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

/// Replaces the content of the container with an instance of the document "StatDelta" for each
/// stat. A null container is ignored.
void ShowStats(toolkit::Element* container, const std::vector<StatDeltaData>& stats);
/// Animates the rows of the container, one after the other.
MarbolenTween::Sequence RevealStats(toolkit::Element* container);

}  // namespace ui
