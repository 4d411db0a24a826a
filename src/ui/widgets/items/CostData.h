#pragma once

#include <optional>
#include <string>

namespace economy {
class StandardPresentationEntry;
}

namespace ui {

/// A price as the player reads it.
struct CostData {
    std::string Cost;
    std::string Icon;  ///< the currency's; empty for none

    static CostData FromBrokeragePresentation(const economy::StandardPresentationEntry& entry);

    bool operator==(const CostData&) const = default;
};

}  // namespace ui
