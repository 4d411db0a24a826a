#pragma once

#include "base/DisposableCollection.h"
#include "screens/objectives/CategoryObjectives.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

class ReworkedObjectivesItemData;
using ObjectiveItemPtr = std::shared_ptr<ReworkedObjectivesItemData>;

/// An objective as shown to the player, kept up to date.
class ReworkedObjectivesItemData : public ItemVisualElementData {
public:
    static ObjectiveItemPtr CreateFrom(economy::objectives::ObjectivePtr source);
    explicit ReworkedObjectivesItemData(economy::objectives::ObjectivePtr source);

    void UpdateComputedProperties() override;

    const economy::objectives::ObjectivePtr Source;

    UI_PROP(std::string, Title)
    /// A link to where the player can work on the objective; may be empty.
    UI_PROP(std::string, CallToActionLink)
    UI_PROP(bool, CanClaimReward, false)
    UI_PROP(bool, IsClaimed, false)
    UI_PROP(int32_t, Progress, 0)
    UI_PROP(int32_t, ProgressMax, 0)
    UI_PROP(toolkit::ItemsPtr, RewardItems)
    UI_PROP(std::string, ProgressTxt)
    UI_PROP(bool, ShowCallToAction, false)

private:
    base::DisposableCollection _subscriptions;
};

using ObjectiveItems = std::vector<ObjectiveItemPtr>;

ObjectiveItems MakeObjectiveItems(const ObjectiveList& objectives);
/// Emits the objectives with those that can be claimed first and claimed ones last. They are sorted
/// again whenever one changes its state.
base::Observable<ObjectiveItems> SortedObjectiveItems(const ObjectiveList& objectives);

/// Shows an objective as a panel, as a row or as a step of a task; each has its own document. All
/// of them may contain the buttons "objectives-state-item__button-claim" and "…-cta" and the bar
/// "objectives-state-item__progress-fill". Claimed objectives have the class
/// "objective--is-complete".
class ReworkedObjectivesItem : public VisualElementWithSubscriptionsOf<ReworkedObjectivesItemData> {
protected:
    void Bind() override;
};

}  // namespace ui
