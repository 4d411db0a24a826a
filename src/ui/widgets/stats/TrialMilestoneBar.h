#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// How far a player is on the way to the next milestone of a trial's leaderboard. What follows from
/// the first four stays as it is until one of them changes: until then the bar is empty.
class TrialMilestoneBarData : public VisualElementData {
public:
    /// Whether the run's points would add to the score.
    bool HasProjection() const { return AtRisk() > 0 && !(BestRunOnly() && Banked() >= AtRisk()); }

    UI_PROP(int64_t, Banked, 0)
    /// The points of the present run, which a loss may still take.
    UI_PROP(int64_t, AtRisk, 0)
    /// The score that the next milestone asks for; below 1 there is none.
    UI_PROP(int64_t, Threshold, 0)
    /// Whether the best run is the score, and not the sum of all.
    UI_PROP(bool, BestRunOnly, false)

    UI_PROP(std::string, ProgressText)
    UI_PROP(bool, HasMilestone, false)
    UI_PROP(float, BankedFraction, 0)
    /// With the present run.
    UI_PROP(float, ProjectedFraction, 0)

protected:
    void OnSet() override { RefreshDerivedProperties(); }

private:
    void RefreshDerivedProperties();
};

/// The score as a bar, and behind it what the present run may add.
class TrialMilestoneBar final : public VisualElementWithEditorConfigSwitch<TrialMilestoneBarData> {
protected:
    void Bind() override;
    /// Another score is there at once; a change of the same one moves the fills.
    bool OnDataSourceChanged(TrialMilestoneBarData* data) override;

private:
    void MoveFills(const TrialMilestoneBarData& data);

    Element *_bankedFill = nullptr, *_projectedFill = nullptr;
    Animation _animFills{*this};
};

}  // namespace ui
