#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// A player's progress toward the next milestone on a trial's leaderboard. The other properties are
/// computed whenever one of the first four changes; before that, the bar is empty.
class TrialMilestoneBarData : public VisualElementData {
public:
    /// Returns whether the points of the current run would increase the score.
    bool HasProjection() const { return AtRisk() > 0 && !(BestRunOnly() && Banked() >= AtRisk()); }

    UI_PROP(int64_t, Banked, 0)
    /// The points of the current run, which can still be lost.
    UI_PROP(int64_t, AtRisk, 0)
    /// The score that the next milestone requires; below 1 there is no milestone.
    UI_PROP(int64_t, Threshold, 0)
    /// Whether the score is the best run, instead of the sum of all runs.
    UI_PROP(bool, BestRunOnly, false)

    UI_PROP(std::string, ProgressText)
    UI_PROP(bool, HasMilestone, false)
    UI_PROP(float, BankedFraction, 0)
    /// Includes the points of the current run.
    UI_PROP(float, ProjectedFraction, 0)

protected:
    void OnSet() override { RefreshDerivedProperties(); }

private:
    void RefreshDerivedProperties();
};

/// Shows the score as a bar, and behind it what the current run may add.
class TrialMilestoneBar final : public VisualElementWithEditorConfigSwitch<TrialMilestoneBarData> {
protected:
    void Bind() override;
    /// New data is shown at once; changes of the same data are animated.
    bool OnDataSourceChanged(TrialMilestoneBarData* data) override;

private:
    void MoveFills(const TrialMilestoneBarData& data);

    Element *_bankedFill = nullptr, *_projectedFill = nullptr;
    Animation _animFills{*this};
};

}  // namespace ui
