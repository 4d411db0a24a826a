#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/items/ItemVisualElementData.h"

namespace ui {

/// One statistic of a fight, such as the number of hits.
class StatsLineData : public ItemVisualElementData {
public:
    StatsLineData() = default;
    StatsLineData(const std::string& label, const std::string& value) {
        SetStatLabel(label);
        SetStatValue(value);
    }

    UI_PROP(std::string, StatLabel)
    UI_PROP(std::string, StatValue)
};
using StatsLines = std::vector<std::shared_ptr<StatsLineData>>;

/// Shows a statistic, in labels that its document binds.
class StatsLine : public VisualElementWithSubscriptionsOf<StatsLineData> {};

/// A list of statistics, in "content".
class StatsBlock : public VisualElementWithSubscriptions {
public:
    void ClearStats();
    void AddStat(const std::shared_ptr<StatsLineData>& data);
};

}  // namespace ui
