/*
 * Adds the element types of the stat lists, the fight panels and the milestone bar to the given
 * registry in one call, so a new type only has to join the template list.
 */
#include "ui/widgets/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/widgets/stats/FightPanels.h"
#include "ui/widgets/stats/StatDelta.h"
#include "ui/widgets/stats/StatGrid.h"
#include "ui/widgets/stats/StatWidgets.h"
#include "ui/widgets/stats/StatsBlock.h"
#include "ui/widgets/stats/TrialMilestoneBar.h"

namespace ui {

void RegisterStatElements(toolkit::ElementRegistry& registry) {
    registry.Add<FightRewards, FightStats, GearAttributes, StatAttribute, StatDelta, StatEntry,
                 StatGrid, StatGroup, StatList, StatMeter, StatNumberList, StatsBlock, StatsLine,
                 TrialMilestoneBar>();
}

}  // namespace ui
