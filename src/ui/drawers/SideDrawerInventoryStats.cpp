#include "ui/drawers/SideDrawerInventoryStats.h"

#include <cmath>

#include "heroes/gears/GearWithState.h"
#include "trov/assets/stat_types/client/stat_types.pb.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/stats/StatWidgets.h"

namespace ui {

namespace {

/// Elements have a `Name` of their own.
std::string NameOf(const auto& thing) { return Name(thing); }

/// At most one decimal.
std::string TextOf(const heroes::GearStatValue& stat) {
    const double value = std::round(stat.Total.ToFloat() * 10) / 10;
    const bool isWhole = value == std::trunc(value);
    const std::string number = StringUtils::Format(isWhole ? "{0:N0}" : "{0:N1}", value);
    return stat.StatType->format() == trov::assets::stat_types::client::STAT_FORMAT_PERCENTAGE
               ? number + " %"
               : number;
}

}  // namespace

void SideDrawerInventoryStats::SetStats(const std::vector<heroes::GearStatValue>& stats) {
    Clear();
    for (const auto& stat : stats) {
        const auto& shown = stat.StatType->presentable();
        AddInstance<StatGroup>(*this).SetDataAddressable(shown.icon(), NameOf(shown), TextOf(stat));
    }
}

}  // namespace ui
