/*
 * Fills tooltips that have more parts than the basic one. The base class writes the shared parts
 * first, and then the dynamic type of the data decides whether the extra parts follow. With data
 * of another type, those parts keep what they showed before.
 */
#include "ui/widgets/texts/RuneTooltip.h"

#include "platform/assets/StandardPresentables.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/items/GearElement.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

void RuneTooltipData::SetBonus(
    const zek::assets::presentables::common::presentables::NameDescriptionIconPresentable& set) {
    SetBonusTitle = Name(set);
    SetBonusImageAddress = set.icon();
}

void RuneTooltip::SetData(const TrovTooltipData& data) {
    TrovBasicTooltip::SetData(data);
    const auto* const rune = dynamic_cast<const RuneTooltipData*>(&data);
    if (!rune) return;
    // An empty address hides the picture, as for a rune without a set.
    const auto showPicture = [this](const char* name, const std::string& key) {
        auto* const image = Q<TrovImage>(name);
        if (image) image->SetImageOrNone(key);
        SetVisible(image, !key.empty());
    };
    showPicture("rune-tooltip__rune-image", rune->RuneImageAddress);
    showPicture("rune-tooltip__set-bonus-image", rune->SetBonusImageAddress);
    if (auto* const pips = Q<GearRarityElement>()) {
        // A missing rarity becomes Unspecified, so that the pips of the previous rune don't stay.
        pips->SetGearRarity(rune->RuneRarity.value_or(Rarity::Unspecified));
    }
    if (auto* const label = Q<toolkit::Label>("rune-tooltip__not-owned-label")) {
        label->SetText(StringUtils::ToUpper(std::string(InventoryStrings::NotOwned)));
        SetVisible(label, !rune->RuneIsOwned);
    }
    ShowText(*this, "rune-tooltip__set-bonus-title", rune->SetBonusTitle);
}

void TrovObjectivesTooltip::SetData(const TrovTooltipData& data) {
    TrovBasicTooltip::SetData(data);
    const auto* const objectives = dynamic_cast<const TrovObjectivesTooltipData*>(&data);
    auto* const list = Q<RequirementList>("requirements");
    // An empty vector is passed on as well, so the requirements of earlier data are replaced.
    if (objectives && list) list->SetData(objectives->Requirements);
}

}  // namespace ui
