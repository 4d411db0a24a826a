#pragma once

#include "base/DisposableCollection.h"
#include "screens/objectives/CategoryObjectives.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

class ReworkedObjectivesItemData;
using ObjectiveItemPtr = std::shared_ptr<ReworkedObjectivesItemData>;

/// One objective, which it follows.
class ReworkedObjectivesItemData : public ItemVisualElementData {
public:
    static ObjectiveItemPtr CreateFrom(economy::objectives::ObjectivePtr source);
    explicit ReworkedObjectivesItemData(economy::objectives::ObjectivePtr source);

    void UpdateComputedProperties() override;

    const economy::objectives::ObjectivePtr Source;

    UI_PROP(std::string, Title)
    UI_PROP(std::string, CallToActionLink)  ///< where the player gets on with it; may be empty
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
/// First what can be claimed, last what has been; sorted anew when one changes its state.
base::Observable<ObjectiveItems> SortedObjectiveItems(const ObjectiveList& objectives);

/// Shows an objective: as a panel, a line, or one of several steps, by three documents. Each may
/// have the buttons "objectives-state-item__button-claim" and "…-cta", and the bar
/// "objectives-state-item__progress-fill". One that is claimed has the class
/// "objective--is-complete".
class ReworkedObjectivesItem : public VisualElementWithSubscriptionsOf<ReworkedObjectivesItemData> {
protected:
    void Bind() override;
};

}  // namespace ui
