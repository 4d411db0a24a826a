/*
 * Adds the element classes of the objective screens to the toolkit's registry; a new class has to
 * join the template arguments below to be registered with them.
 */
#include "screens/objectives/Elements.h"

#include "screens/objectives/ObjectivesComponent.h"
#include "screens/objectives/ReworkedObjectiveStates.h"
#include "screens/objectives/ReworkedObjectivesScreen.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterObjectivesElements(toolkit::ElementRegistry& registry) {
    registry.Add<ObjectivesCheckbox, ObjectivesComponent, ReworkedObjectiveClaimAllButton,
                 ReworkedObjectiveProgressTracker, ReworkedObjectivesItem, ReworkedObjectivesScreen,
                 ReworkedObjectivesStateDaily, ReworkedObjectivesStateList,
                 ReworkedObjectivesStateTasks>();
}

}  // namespace ui
