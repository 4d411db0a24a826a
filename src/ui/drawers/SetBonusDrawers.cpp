/*
 * Fills two drawers about rune sets as they initialize, after the base class has applied the
 * general drawer data. One sorts the bonus tiers it is given into an active and an inactive list,
 * with the runes that count toward a tier below it. The other takes a single gear set and shows
 * its tiers against the number of worn runes, then the runes themselves. Containers are emptied
 * before they are filled, so placeholder content from the layout doesn't remain.
 */
#include "ui/drawers/SetBonusDrawers.h"

#include <algorithm>

#include "heroes/gears/GearsManager.h"
#include "platform/assets/StandardPresentables.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/gears/GearRow.h"
#include "ui/widgets/texts/GearUtils.h"
#include "ui/widgets/texts/RuneSetBonusRow.h"
#include "ui/widgets/texts/RuneTooltip.h"

namespace ui {

namespace {

using heroes::GearPtr;

void AddRune(toolkit::Element& container, const heroes::GearWithState& rune, bool isChecked) {
    auto& row = AddInstance<GearRow>(container);
    row.SetData(rune, nullptr, false, false, isChecked);
    row.SetTooltip(GearUtils::TooltipOf(rune));
}

}  // namespace

void ActiveInactiveSetBonusDrawer::OnInit() {
    ScreenWithSideDrawer::OnInit();
    WriteText(*this, "active-header", RuneStrings::ActiveBonusHeader);
    WriteText(*this, "inactive-header", RuneStrings::InactiveBonusHeader);
    WriteText(*this, "no-active-bonuses", RuneStrings::NoActiveBonuses);
    WriteText(*this, "no-inactive-bonuses", RuneStrings::NoInactiveBonuses);
    // The order matters, because `BonusIsActive` is used as the index: false picks entry 0, the
    // inactive list, and true picks entry 1, the active one. An entry is null if the layout lacks
    // that container.
    Element* const lists[] = {Q("inactive-bonuses-container"), Q("active-bonuses-container")};
    for (Element* const list : lists) {
        if (list) list->Clear();
    }
    for (const auto& bonus : Data()->AllSetBonusData) {
        RuneSetBonusRowData data =
            GearUtils::BonusOf(*bonus.GearSet, bonus.GearSet->tiers(bonus.Tier),
                               static_cast<int>(bonus.RelevantRunes.size()));
        Element* const list = lists[data.BonusIsActive];
        if (!list) continue;
        const auto group = std::make_shared<Element>();
        group->AddClass("bonus-group");
        list->Add(group);
        AddInstance<RuneSetBonusRow>(*group).SetData(std::move(data));
        for (const GearPtr& rune : bonus.RelevantRunes) AddRune(*group, *rune, false);
    }
    // A missing container counts as an empty list.
    EnableClass("no-inactive-bonuses", !lists[0] || lists[0]->ChildCount() == 0);
    EnableClass("no-active-bonuses", !lists[1] || lists[1]->ChildCount() == 0);
}

void SetBonusInfoDrawer::OnInit() {
    ScreenWithSideDrawer::OnInit();
    WriteText(*this, "header", RuneStrings::RuneSetBonus);
    WriteText(*this, "subheader", RuneStrings::RuneSet);
    if (!Data()->GearSet) return;
    const auto& set = *Data()->GearSet;
    // Counts worn runes and not distinct templates: for a set of A, B and C, a hero who wears A, A
    // and X gets 2.
    const auto worn = std::ranges::count_if(Data()->EquippedRunes, [&](const GearPtr& rune) {
        return std::ranges::count(set.templates_in_set(), rune->Now()->TemplateID) > 0;
    });
    if (Element* const tiers = Q("set-bonus-row-container")) {
        tiers->Clear();
        for (const auto& tier : set.tiers()) {
            AddInstance<RuneSetBonusRow>(*tiers).SetData(
                GearUtils::BonusOf(set, tier, static_cast<int>(worn)));
        }
    }
    if (Element* const runes = Q("gear-row-container")) {
        runes->Clear();
        ShowRunes(*runes);
    }
}

// Works in two passes over the set's templates: owned ones get a row at once, the others are
// collected in `missing` and appended afterwards. If the set is A, B, C and only B is owned, the
// rows are B, A, C. The first owned gear of a template stands for it, so duplicates add no rows.
void SetBonusInfoDrawer::ShowRunes(Element& container) {
    const auto* const gears = GameUIManager::ManagerOfType<heroes::GearsManager>();
    // Without a manager the worn runes serve as the owned ones. Each row found is then checked,
    // and missing runes get no row because no proxy can be created.
    const auto owned = gears ? gears->PlayerGears() : Data()->EquippedRunes;
    const auto isOf = [](const std::string& id) {
        return [&id](const GearPtr& gear) { return gear->Now()->TemplateID == id; };
    };
    std::vector<std::string> missing;
    for (const std::string& id : Data()->GearSet->templates_in_set()) {
        const auto rune = std::ranges::find_if(owned, isOf(id));
        if (rune == owned.end()) {
            missing.push_back(id);
        } else {
            AddRune(container, **rune, std::ranges::any_of(Data()->EquippedRunes, isOf(id)));
        }
    }
    for (const std::string& id : missing) {
        const auto rune = gears ? gears->CreateGearProxy(id, nullptr, 1) : nullptr;
        if (!rune) continue;
        // Changes a copy, so that the data returned by `TooltipOf` stays as it was.
        const auto tooltip = std::make_shared<RuneTooltipData>(*GearUtils::TooltipOf(*rune));
        tooltip->SubTitle.clear();
        tooltip->RuneIsOwned = false;
        auto& row = AddInstance<GearRow>(container);
        row.SetData({.IconAddress = tooltip->RuneImageAddress,
                     .Title = tooltip->Title,
                     .GearRarity = tooltip->RuneRarity},
                    nullptr);
        row.SetDisabled(true);
        row.SetTooltip(tooltip);
    }
}

}  // namespace ui
