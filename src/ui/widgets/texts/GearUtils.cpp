/*
 * Turns the state of runes and their sets into texts, tooltip data and rows.
 * `BuildRuneSetBonusRows` goes through the tiers of a set, lets `BonusOf` fill in the data of
 * each, and passes it to a row made from the template. The other functions only build values and
 * create no elements.
 */
#include "ui/widgets/texts/GearUtils.h"

#include <cmath>

#include "heroes/gears/GearWithState.h"
#include "platform/assets/StandardPresentables.h"
#include "platform/buffs/Buffs.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/stat_types/client/stat_types.pb.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/texts/RuneSetBonusRow.h"
#include "ui/widgets/texts/RuneTooltip.h"

namespace ui::GearUtils {

std::string TextOf(const heroes::GearStatValue& stat) {
    // Rounded to tenths before the test for a whole number, so that 9.96 becomes "10" and not
    // "10.0", while 12.46 becomes "12.5".
    const double value = std::round(stat.Total.ToFloat() * 10) / 10;
    const bool isWhole = value == std::trunc(value);
    const std::string number = StringUtils::Format(isWhole ? "{0:N0}" : "{0:N1}", value);
    // Only the sign is added; the value is not multiplied by 100, so it must already be in
    // percent.
    return stat.StatType->format() == trov::assets::stat_types::client::STAT_FORMAT_PERCENTAGE
               ? number + " %"
               : number;
}

RuneSetBonusRowData BonusOf(const GearSet& set, const SetTier& tier, int pieces) {
    RuneSetBonusRowData data;
    data.Title = Name(set.presentable());
    data.Subtitle = StringUtils::Format(RuneStrings::RuneSetPiece, tier.pieces());
    // Not limited to the tier's total: with 4 pieces, a tier that needs 2 is active and has a
    // progress of 4 out of 2.
    data.ProgressCurrent = pieces;
    data.ProgressTotal = tier.pieces();
    data.BonusIsActive = pieces >= tier.pieces();
    data.StatusStyle = ActivityStatusStyle::COLOR;
    // Only the first buff is described. A tier without buffs keeps the default icon and
    // description.
    if (!tier.buffs().templates().empty()) {
        const auto& buff = tier.buffs().templates(0);
        data.IconAddress = Icon(buff);
        data.Description = Description(buff);
    }
    return data;
}

std::shared_ptr<const RuneTooltipData> TooltipOf(const heroes::GearWithState& rune) {
    const auto now = rune.Now();
    const auto tooltip = std::make_shared<RuneTooltipData>();
    tooltip->Title = now->Presentable.Name;
    tooltip->SubTitle = StringUtils::Format(RuneStrings::LevelWithValue, now->LevelXP.Level);
    tooltip->Description = now->Presentable.Description;
    tooltip->RuneImageAddress = now->Presentable.Icon;
    tooltip->RuneRarity = RarityOf(now->Template->presentables());
    tooltip->RuneIsOwned = true;
    // Without a set, the tooltip's set bonus is left unset.
    if (now->Template->has_gear_set()) {
        tooltip->SetBonus(now->Template->gear_set().presentable());
    }
    return tooltip;
}

std::shared_ptr<toolkit::Element> BuildRuneSetBonusRows(const heroes::GearWithState& rune,
                                                        const toolkit::Template& rowTemplate) {
    const auto now = rune.Now();
    if (!now->Template->has_gear_set()) {
        const auto label = std::make_shared<toolkit::Label>(RuneStrings::NoSetBonus);
        label->AddClass("trov-paragraph-sm");
        return label;
    }
    const auto& set = now->Template->gear_set();
    const auto rows = std::make_shared<toolkit::Element>();
    for (const auto& tier : set.tiers()) {
        const auto instance = rowTemplate.Instantiate();
        RuneSetBonusRow* const row = instance->Q<RuneSetBonusRow>();
        if (!row) continue;
        RuneSetBonusRowData data = BonusOf(set, tier, now->GearSetPieceCount);
        // The number of pieces counts toward a hero's set, so a rune that isn't equipped shows no
        // progress. Both values are cleared together.
        if (now->Equip.EquipId.empty()) data.ProgressCurrent = data.ProgressTotal = std::nullopt;
        row->SetData(std::move(data));
        // The whole instance is added, not just the row found inside it, so the rest of the
        // template's content is kept.
        rows->Add(instance);
    }
    return rows;
}

}  // namespace ui::GearUtils
