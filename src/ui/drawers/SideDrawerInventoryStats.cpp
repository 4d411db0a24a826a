/*
 * Turns a list of stats into rows, one `StatGroup` for each, with the icon and name of the stat
 * type and the value as text.
 */
#include "ui/drawers/SideDrawerInventoryStats.h"

#include "heroes/gears/GearWithState.h"
#include "trov/assets/stat_types/client/stat_types.pb.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/stats/StatWidgets.h"
#include "ui/widgets/texts/GearUtils.h"

namespace ui {

namespace {

/// Calls the free function `Name`, which `Element::Name` would hide inside members.
std::string NameOf(const auto& thing) { return Name(thing); }

}  // namespace

void SideDrawerInventoryStats::SetStats(const std::vector<heroes::GearStatValue>& stats) {
    // Makes each call replace the earlier rows; an empty list leaves the element empty.
    Clear();
    for (const auto& stat : stats) {
        // Every stat must have its `StatType` set, as it is dereferenced unchecked.
        const auto& shown = stat.StatType->presentable();
        AddInstance<StatGroup>(*this).SetDataAddressable(shown.icon(), NameOf(shown),
                                                         GearUtils::TextOf(stat));
    }
}

}  // namespace ui
