#pragma once

#include <optional>
#include <string>

#include "ui/widgets/base/Rarity.h"
#include "zek/assets/presentables/common/presentables.fwd.h"

namespace toolkit {
class Element;
}

namespace ui {

/// What a rarity is shown by.
struct RarityLook {
    const char* ClassEnding;  ///< as in "hero-frame--legendary"
    const char* KeyEnding;    ///< as in "icon-gear-might-t5"
    const char* Color;        ///< that of the sheets
};
inline constexpr RarityLook RarityLooks[] = {{"common", "t1", "8EA5D2"},
                                             {"uncommon", "t2", "44E785"},
                                             {"rare", "t3", "3EBEF5"},
                                             {"epic", "t4", "BD52FF"},
                                             {"legendary", "t5", "FFAF38"}};

/// None for those that aren't shown.
constexpr const RarityLook* LookOf(Rarity rarity) {
    const auto at = static_cast<size_t>(rarity) - 1;
    return at < std::size(RarityLooks) ? &RarityLooks[at] : nullptr;
}
/// Unspecified for the ending of no class.
Rarity RarityOfClass(std::string_view classEnding);
/// None where config doesn't say it.
std::optional<Rarity> RarityOf(
    const zek::assets::presentables::common::PresentablesContainer& presentables);

/// Leaves the element with the class that `beginning` and the rarity's ending make, or with none.
void SetRarityClass(toolkit::Element& element, const std::string& beginning, Rarity rarity,
                    const char* RarityLook::*ending = &RarityLook::ClassEnding);

}  // namespace ui
