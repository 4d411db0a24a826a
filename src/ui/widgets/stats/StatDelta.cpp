/*
 * Turns the stats of a gear into rows with a value and its change, and animates them. `ShowStats`
 * gives the same data to the `StatElement` and the `StatDelta` of a row, and `RevealStats` can
 * then bring in the rows. `StatDelta` keeps its text and visibility in fields, from which
 * `UpdateElement` restores them.
 */
#include "ui/widgets/stats/StatDelta.h"

#include "heroes/gears/GearWithState.h"
#include "platform/assets/StandardPresentables.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/stat_types/client/stat_types.pb.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;

// `upgraded` is taken as the change itself; the total isn't subtracted from it.
StatDeltaData StatDeltaData::CreateStatDeltaData(const heroes::GearStatValue& stat,
                                                 std::optional<float> upgraded) {
    StatDeltaData data;
    data.StatValue = stat.Total.ToFloat();
    data.StatTitle = Name(stat.StatType->presentable());
    data.StatIconAddress = stat.StatType->presentable().icon();
    data.UsePercentages =
        stat.StatType->format() == trov::assets::stat_types::client::STAT_FORMAT_PERCENTAGE;
    data.StatDelta = upgraded;
    return data;
}

std::vector<StatDeltaData> StatDeltaData::CreateStatDeltaDataListFromGear(
    const heroes::GearWithState& gear, const std::vector<float>& upgraded) {
    std::vector<StatDeltaData> all;
    for (const heroes::GearStatValue& stat : gear.Now()->Stats) {
        // Read before the element is added, so it is the index of the current stat. With three
        // stats and one value in `upgraded`, the first stat gets it and the others stay without a
        // change.
        const size_t at = all.size();
        all.push_back(CreateStatDeltaData(
            stat, at < upgraded.size() ? std::optional(upgraded[at]) : std::nullopt));
    }
    return all;
}

void StatDelta::SetData(const StatDeltaData& data) {
    // A change of 0 is still shown, but without the class for an increase. Without a change, the
    // old text stays in place while it fades out.
    if (data.StatDelta) {
        SetDelta(*data.StatDelta, data.UsePercentages.value_or(false));
        SetPositiveDelta(*data.StatDelta > 0);
    }
    SetShowDelta(data.StatDelta.has_value());
}

void StatDelta::SetDelta(const std::string& text) {
    _text = text;
    WriteText(*this, "stat-delta__label", text);
}

void StatDelta::UpdateElement() {
    SetDelta(_text);
    SetShowDelta(_isShown);
}

// A change that isn't shown goes straight to the end of its animation.
void StatDelta::AnimateSetup() {
    if (!_isShown) _animShowHide.End(true);
}

void StatDelta::SetShowDelta(bool show) {
    _isShown = show;
    // The class is added before the fade in, but removed only after the fade out. The label fades
    // from 0.2 to 0.35 seconds and the arrow also moves until 0.35, which is when the callback
    // runs.
    if (show) AddClass("stat-delta--visible");
    const auto sequence = _animShowHide.Begin();
    if (Element* const arrow = Q("stat-delta__arrow")) {
        sequence->Insert(0, MarbolenTween::Fade(*arrow, show, 0.12f));
        sequence->Insert(0, MarbolenTween::Scale(*arrow, show ? 1 : 0.25f, 0.35f, Ease::OutBack));
        sequence->Insert(0, MarbolenTween::PosX(*arrow, show ? 0 : -10, 0.35f, Ease::OutBack));
    }
    if (Element* const label = Q("stat-delta__label")) {
        sequence->Insert(0.2f, MarbolenTween::Fade(*label, show, 0.15f));
    }
    if (!show) {
        sequence->InsertCallback(0.35f, [this] { RemoveClass("stat-delta--visible"); });
    }
}

void StatDelta::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    // `SetDelta` is overloaded, so the lambda picks the version for text. The other setters can be
    // passed directly.
    attributes.Add<std::string>("delta-value", [](Element& element, const std::string& text) {
        static_cast<StatDelta&>(element).SetDelta(text);
    });
    attributes.Add("show-delta", &StatDelta::SetShowDelta);
    attributes.Add("delta-increase", &StatDelta::SetPositiveDelta);
}

void ShowStats(toolkit::Element* container, const std::vector<StatDeltaData>& stats) {
    if (!container) return;
    container->Clear();
    for (const StatDeltaData& stat : stats) {
        toolkit::Element& row = AddInstance(*container, "StatDelta");
        if (auto* const element = row.Q<StatElement>()) element->SetData(stat);
        if (auto* const delta = row.Q<StatDelta>()) delta->SetData(stat);
    }
}

MarbolenTween::Sequence RevealStats(toolkit::Element* container) {
    const auto reveal = MarbolenTween::MarbolenTweenSequence();
    if (!container) return reveal;
    float at = 0;
    for (const auto& row : container->Children()) {
        // Hides the row right away, as its own tween may start much later. Rows start 0.22 seconds
        // apart and slide for 0.35, so they overlap: the third one moves from 0.44 to 0.79.
        row->InlineStyle().SetOpacity(0);
        reveal->Insert(at, MarbolenTween::FadeFromTo(*row, 0, 1, 0.12f));
        reveal->Insert(at, MarbolenTween::PosXFromTo(*row, -10, 0, 0.35f, Ease::OutBack));
        at += 0.22f;
    }
    return reveal;
}

}  // namespace ui
