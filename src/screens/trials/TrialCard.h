#pragma once

#include "screens/trials/TrialCardData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/items/SelectionContainers.h"

namespace ui {

class StandardButtonData;

/// A trial in the list of trials, with a button that opens it.
class TrialCard final : public VisualElementWithSubscriptionsOf<TrialCardData> {
protected:
    void Bind() override;

private:
    void ShowStatus(const TrialCardData& data);
    void ShowWindow(const TrialCardData& data);
    void Enter();

    std::shared_ptr<StandardButtonData> _enter;
};

/// The list of trials, side by side.
class TrialList final : public ItemViewSingleSelectionContainer {
public:
    TrialList() : ItemViewSingleSelectionContainer("triallist-list") {}
};

/// Makes the `StandardButton` in the instance `button` open the trial's leaderboard.
void SetUpRanks(toolkit::Element& parent, const char* button, const TrialCardDataPtr& trial,
                const std::string& label = {});

/// Shows in a `TimerLabel` when the trial begins or ends. The label is hidden if there is no end.
void ShowTimer(toolkit::Element& parent, const char* timer, const TrialCardData& trial);

}  // namespace ui
