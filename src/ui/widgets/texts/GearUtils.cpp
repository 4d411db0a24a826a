#include "ui/widgets/texts/GearUtils.h"

#include "heroes/gears/GearWithState.h"
#include "platform/assets/StandardPresentables.h"
#include "platform/buffs/Buffs.h"
#include "toolkit/controls/Label.h"
#include "toolkit/look/Documents.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/widgets/texts/RuneSetBonusRow.h"

namespace ui::GearUtils {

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
        RuneSetBonusRowData data;
        data.Title = Name(set.presentable());
        data.Subtitle = StringUtils::Format(RuneStrings::RuneSetPiece, tier.pieces());
        if (!now->Equip.EquipId.empty()) {
            data.ProgressCurrent = now->GearSetPieceCount;
            data.ProgressTotal = tier.pieces();
        }
        data.BonusIsActive = now->GearSetPieceCount >= tier.pieces();
        data.StatusStyle = ActivityStatusStyle::COLOR;
        if (!tier.buffs().templates().empty()) {
            const auto& buff = tier.buffs().templates(0);
            data.IconAddress = Icon(buff);
            data.Description = Description(buff);
        }
        row->SetData(std::move(data));
        rows->Add(instance);
    }
    return rows;
}

}  // namespace ui::GearUtils
