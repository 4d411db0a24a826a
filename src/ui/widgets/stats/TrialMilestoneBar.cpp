/*
 * Shows the progress to a milestone as two fills: the banked points and what they would become
 * with the points at risk. The data class derives the fractions and texts from the raw numbers.
 * `Bind` connects these properties to the labels and fills, which slide when a fraction changes
 * but jump when the data source does.
 */
#include "ui/widgets/stats/TrialMilestoneBar.h"

#include <algorithm>

#include "ui/core/strings/TrialsFormat.h"
#include "ui/core/strings/TrialsStrings.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {

namespace {

constexpr float MoveSeconds = 0.35f;

// `threshold` has to be positive. Points beyond it count as a full bar: 1500 of 1000 gives 1.
float Fraction(double value, int64_t threshold) {
    return static_cast<float>(std::clamp(value / static_cast<double>(threshold), 0.0, 1.0));
}

}  // namespace

void TrialMilestoneBarData::RefreshDerivedProperties() {
    const bool hasMilestone = Threshold() > 0;
    const auto banked = static_cast<double>(Banked()), atRisk = static_cast<double>(AtRisk());
    const std::string points = TrialsFormat::Points(Banked());
    // With 300 banked and 200 at risk, the projection is 500, or 300 if only the best run counts,
    // as the new run doesn't beat it. Without a milestone both fills are full.
    const double projected = BestRunOnly() ? std::max(banked, atRisk) : banked + atRisk;
    SetHasMilestone(hasMilestone);
    SetProgressText(hasMilestone ? points + " / " + TrialsFormat::Points(Threshold()) : points);
    SetBankedFraction(hasMilestone ? Fraction(banked, Threshold()) : 1);
    SetProjectedFraction(hasMilestone ? Fraction(projected, Threshold()) : 1);
}

void TrialMilestoneBar::Bind() {
    if (auto* const label = Q<LocalizedLabel>("trial-milestone-bar__label")) {
        label->SetLocalizationKey(TrialsStrings::NextMilestone);
    }
    // `MoveFills` uses both pointers without a check, so they have to be set before any data
    // arrives. The two labels below are optional.
    _bankedFill = &MustQ(*this, "trial-milestone-bar__banked-fill");
    _projectedFill = &MustQ(*this, "trial-milestone-bar__projected-fill");
    auto* const progress =
        TryQFromInstance<OutlinedLabel>(*this, "trial-milestone-bar__progress-label");
    auto* const threshold =
        TryQFromInstance<OutlinedLabel>(*this, "trial-milestone-bar__threshold-label");
    RegisterPropertyChangeCallback("Banked", [progress](TrialMilestoneBarData& data) {
        if (progress) progress->SetText(TrialsFormat::Points(data.Banked()));
    });
    RegisterPropertyChangeCallback("Threshold", [threshold](TrialMilestoneBarData& data) {
        if (threshold) threshold->SetText(" / " + TrialsFormat::Points(data.Threshold()));
    });
    // Either fraction moves both fills, since they share one sequence.
    for (const char* const fraction : {"BankedFraction", "ProjectedFraction"}) {
        RegisterPropertyChangeCallback(fraction,
                                       [this](TrialMilestoneBarData& data) { MoveFills(data); });
    }
}

bool TrialMilestoneBar::OnDataSourceChanged(TrialMilestoneBarData* data) {
    if (!data) return false;
    MoveFills(*data);
    // Skips the animation, so the bar doesn't slide from the values of its previous data.
    _animFills.End(true);
    return true;
}

void TrialMilestoneBar::MoveFills(const TrialMilestoneBarData& data) {
    const auto sequence = _animFills.Begin();
    for (const auto& [fill, fraction] : {std::pair(_bankedFill, data.BankedFraction()),
                                         {_projectedFill, data.ProjectedFraction()}}) {
        // A fraction of 0.25 becomes a width of 25.
        sequence->Insert(0, MarbolenTween::Width(*fill, fraction * 100, MoveSeconds,
                                                 engine::Ease::OutQuad, 0, {}, true));
    }
    _projectedFill->EnableClass("trial-milestone-bar__fill--hidden", !data.HasProjection());
}

}  // namespace ui
