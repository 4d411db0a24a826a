#pragma once

#include "economy/objectives/ObjectiveWithState.h"
#include "screens/trials/TrialCardData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// Shows the value of a trial's current run beside its ladder: tier, points, streak, the tier's
/// challenge, and the progress toward the next milestone.
class TrialDetails final : public VisualElementWithSubscriptionsOf<TrialCardData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(TrialCardData* data) override;
    void OnDetach() override;

private:
    void CountPoints(TrialCardData& trial);
    void FollowChallenge(const std::vector<economy::objectives::ObjectivePtr>& objectives);
    void ShowChallenge();

    std::vector<economy::objectives::ObjectivePtr> _objectives;
    base::Subscription _objectiveList;
    base::DisposableCollection _progress;
    Animation _counting{*this};
};

}  // namespace ui
