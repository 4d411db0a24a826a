#pragma once

#include <optional>
#include <string>

#include "ui/widgets/base/Rarity.h"
#include "zek/assets/presentables/common/presentables.fwd.h"

namespace toolkit {
class Element;
}

namespace ui {

/// How a rarity is displayed.
struct RarityLook {
    const char* ClassEnding;  ///< as in "hero-frame--legendary"
    const char* KeyEnding;    ///< as in "icon-gear-might-t5"
    const char* Color;        ///< as in the style sheets
};
inline constexpr RarityLook RarityLooks[] = {{"common", "t1", "8EA5D2"},
                                             {"uncommon", "t2", "44E785"},
                                             {"rare", "t3", "3EBEF5"},
                                             {"epic", "t4", "BD52FF"},
                                             {"legendary", "t5", "FFAF38"}};

/// Returns null for rarities that aren't displayed.
constexpr const RarityLook* LookOf(Rarity rarity) {
    const auto at = static_cast<size_t>(rarity) - 1;
    return at < std::size(RarityLooks) ? &RarityLooks[at] : nullptr;
}
/// Returns `Unspecified` if no rarity has this ending.
Rarity RarityOfClass(std::string_view classEnding);
/// Returns nothing if the config specifies no rarity.
std::optional<Rarity> RarityOf(
    const zek::assets::presentables::common::PresentablesContainer& presentables);

/// Gives the element the class `beginning` plus the rarity's ending, and removes those of the other
/// rarities.
void SetRarityClass(toolkit::Element& element, const std::string& beginning, Rarity rarity,
                    const char* RarityLook::*ending = &RarityLook::ClassEnding);

}  // namespace ui
