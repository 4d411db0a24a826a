#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/items/ItemVisualElementData.h"

namespace ui {

/// What a fight has counted, such as hits.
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

/// Its document binds the two labels.
class StatsLine : public VisualElementWithSubscriptionsOf<StatsLineData> {};

/// Such lines below one another, in "content".
class StatsBlock : public VisualElementWithSubscriptions {
public:
    void ClearStats();
    void AddStat(const std::shared_ptr<StatsLineData>& data);
};

}  // namespace ui
