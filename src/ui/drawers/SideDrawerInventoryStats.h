#pragma once

#include <vector>

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace heroes {
struct GearStatValue;
}

namespace ui {

/// Shows one line for each stat that a rune improves.
class SideDrawerInventoryStats : public VisualElementWithSubscriptions {
public:
    void SetStats(const std::vector<heroes::GearStatValue>& stats);
};

}  // namespace ui
