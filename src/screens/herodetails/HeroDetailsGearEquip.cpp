#include "screens/herodetails/HeroDetailsGearEquip.h"

#include <algorithm>

#include "heroes/gears/GearsUtils.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/drawers/SetBonusDrawers.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/gears/GearSocketSlot.h"
#include "ui/widgets/stats/StatDelta.h"
#include "ui/widgets/texts/GearUtils.h"
#include "ui/widgets/texts/RuneSetBonusRow.h"

namespace ui {

namespace {

/// The sockets in their order, with the parts that show them.
constexpr std::pair<const char*, const char*> sockets[] = {
    {heroes::GearConstants::SocketIdMight, "might"},
    {heroes::GearConstants::SocketIdResilience, "resilience"},
    {heroes::GearConstants::SocketIdAgility, "agile"},
    {heroes::GearConstants::SocketIdTactics, "tactics"}};

std::vector<heroes::GearPtr> RunesOf(const heroes::CharacterValues& hero) {
    std::vector<heroes::GearPtr> runes;
    for (const auto& [socket, part] : sockets) {
        const auto found = hero.EquippedGears.find(socket);
        if (found != hero.EquippedGears.end()) runes.push_back(found->second);
    }
    return runes;
}

/// All tiers of the sets to which the hero's runes belong.
void ShowBonuses(const heroes::CharacterValues& hero) {
    std::vector<ActiveInactiveSetBonusDrawerData::SetBonusData> bonuses;
    for (const heroes::GearSet& set : hero.EquippedGearSets) {
        std::vector<heroes::GearPtr> members;
        for (const heroes::GearPtr& rune : RunesOf(hero)) {
            const auto& ids = set.Data->templates_in_set();
            if (std::ranges::find(ids, rune->Now()->TemplateID) != ids.end())
                members.push_back(rune);
        }
        for (int tier = 0; tier < set.Data->tiers_size(); ++tier) {
            bonuses.push_back({set.Data, tier, members});
        }
    }
    ScreenManager::Instance()->ShowOverlay<ActiveInactiveSetBonusDrawer>(
        std::make_shared<ActiveInactiveSetBonusDrawerData>(std::move(bonuses)));
}

}  // namespace

void HeroDetailsGearEquip::Bind() {
    WriteText(*this, "set-bonus-header", RuneStrings::SetBonus);
    Subs.Add(MustQ(*this, "set-bonus-container").On<toolkit::ClickEvent>([this](auto&) {
        ShowBonuses(*Hero()->Now());
    }));
    HeroDetailsPage::Bind();
}

void HeroDetailsGearEquip::ShowHero(const heroes::CharacterValues& now) {
    for (const auto& [socket, part] : sockets) {
        const auto found = now.EquippedGears.find(socket);
        auto& slot = MustQFromInstance<GearSocketSlot>(*this, part);
        slot.SetStatClass(socket);
        slot.SetShowTitle(true);
        slot.SetData(found == now.EquippedGears.end() ? nullptr : found->second);
    }
    std::vector<StatDeltaData> stats;
    for (const heroes::GearPtr& rune : RunesOf(now)) {
        std::ranges::copy(StatDeltaData::CreateStatDeltaDataListFromGear(*rune),
                          std::back_inserter(stats));
    }
    ShowStats(Q("equip-gear__stat-container"), stats);

    Element& bonuses = MustQ(*this, "set-bonus-list");
    bonuses.Clear();
    for (const heroes::GearSet& set : now.EquippedGearSets) {
        for (const auto& tier : set.Data->tiers()) {
            if (set.EquippedPieces < tier.pieces()) continue;
            const auto bonus = GearUtils::BonusOf(*set.Data, tier, set.EquippedPieces);
            AddInstance<RuneSetBonusRow>(bonuses).SetData(
                {bonus.IconAddress, bonus.Title, bonus.Subtitle});
        }
    }
    SetVisible(Q("set-bonus-container"), !now.EquippedGearSets.empty());
}

}  // namespace ui
