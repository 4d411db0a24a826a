/*
 * Converts between rarities, class endings and config values, and switches an element's rarity
 * class. It relies on `RarityLooks` being in the order of the enum, starting at `T1`.
 */
#include "ui/widgets/base/RarityLook.h"

#include "platform/assets/Presentables.h"
#include "toolkit/core/Element.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

using zek::assets::presentables::common::presentables::RarityPresentable;

Rarity RarityOfClass(std::string_view classEnding) {
    // Counts from 1 because 0 is `Unspecified`: "rare" is the third entry and gives `T3`.
    int tier = 0;
    for (const RarityLook& look : RarityLooks) {
        ++tier;
        if (look.ClassEnding == classEnding) return static_cast<Rarity>(tier);
    }
    return Rarity::Unspecified;
}

std::optional<Rarity> RarityOf(
    const zek::assets::presentables::common::PresentablesContainer& presentables) {
    const auto found =
        zek::assets::presentables::common::TryGetPresentable<RarityPresentable>(presentables);
    if (!found) return {};
    return static_cast<Rarity>(found->rarity());
}

void SetRarityClass(toolkit::Element& element, const std::string& beginning, Rarity rarity,
                    const char* RarityLook::*ending) {
    // For `Unspecified` and from `T6` on, this is null and matches no entry, so all five classes
    // are removed.
    const RarityLook* const shown = LookOf(rarity);
    for (const RarityLook& look : RarityLooks) {
        element.EnableClass(beginning + look.*ending, &look == shown);
    }
}

}  // namespace ui
