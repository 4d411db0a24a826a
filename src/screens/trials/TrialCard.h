#pragma once

#include "screens/trials/TrialCardData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/items/SelectionContainers.h"

namespace ui {

class StandardButtonData;

/// A trial in the list of those that there are, with a button that leads into it.
class TrialCard final : public VisualElementWithSubscriptionsOf<TrialCardData> {
protected:
    void Bind() override;

private:
    void ShowStatus(const TrialCardData& data);
    void ShowWindow(const TrialCardData& data);
    void Enter();

    std::shared_ptr<StandardButtonData> _enter;
};

/// The trials side by side.
class TrialList final : public ItemViewSingleSelectionContainer {
public:
    TrialList() : ItemViewSingleSelectionContainer("triallist-list") {}
};

/// Makes the `StandardButton` in that instance lead to the trial's leaderboard.
void SetUpRanks(toolkit::Element& parent, const char* button, const TrialCardDataPtr& trial,
                const std::string& label = {});

/// What a `TimerLabel` says of the trial: when it begins or ends. One without an end has none.
void ShowTimer(toolkit::Element& parent, const char* timer, const TrialCardData& trial);

}  // namespace ui
