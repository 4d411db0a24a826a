#pragma once

#include <optional>
#include <string>

namespace economy {
class StandardPresentationEntry;
}

namespace ui {

/// A price as it is shown to the player.
struct CostData {
    std::string Cost;
    std::string Icon;  ///< icon of the currency; empty for none

    static CostData FromBrokeragePresentation(const economy::StandardPresentationEntry& entry);

    bool operator==(const CostData&) const = default;
};

}  // namespace ui
