/*
 * Shows the hero's runes in their sockets, the stats they give and the set bonuses they activate.
 * `ShowHero` rebuilds all of this from the values it gets whenever the hero changes. Taps on a
 * socket and on the switch button both end in `ChangeRunes`, while a tap on the bonuses opens an
 * overlay built from the hero's values at that moment.
 */
#include "screens/herodetails/HeroDetailsGearEquip.h"

#include <algorithm>

#include "screens/herodetails/EquipGearScreen.h"
#include "screens/herodetails/Runes.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/drawers/SetBonusDrawers.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/gears/GearSocketSlot.h"
#include "ui/widgets/stats/StatDelta.h"
#include "ui/widgets/texts/GearUtils.h"
#include "ui/widgets/texts/RuneSetBonusRow.h"

namespace ui {

namespace {

/// Lists all tiers of the sets to which the hero's runes belong.
void ShowBonuses(const heroes::CharacterValues& hero) {
    // Gets one entry for each tier of each set, including tiers that the hero hasn't reached. All
    // entries of a set share the same members: the hero's runes whose template belongs to the set.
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
    MustQFromInstance<StandardButton>(*this, "hero-details-gear-equip__switch-button")
        .SetUp(
            StandardButtonStyle::Primary, Text{"ID_SCREENS_SPECIALMOVE_VORDEL_INVALID_TEMP_DELETE"},
            [this] {
                // The button isn't tied to a socket, so it opens the screen at this one, with no
                // rune preselected.
                ChangeRunes(heroes::GearConstants::SocketIdMight, nullptr);
                return LeadingAway(*this);
            },
            StandardButtonSize::Medium);
    // Comes last, because it subscribes to the hero and can thereby call `ShowHero` at once.
    HeroDetailsPage::Bind();
}

void HeroDetailsGearEquip::ChangeRunes(const char* socket, const heroes::GearPtr& rune) {
    ScreenManager::Instance()->ShowScreen<EquipGearScreen>(
        std::make_shared<EquipGearScreenData>(Hero(), socket, rune));
}

void HeroDetailsGearEquip::ShowHero(const heroes::CharacterValues& now) {
    for (const RuneSocket& socket : RuneSockets) {
        const heroes::GearPtr rune = RuneIn(socket.Id, now);
        auto& slot = MustQFromInstance<GearSocketSlot>(*this, socket.Part);
        slot.SetStatClass(socket.Id);
        slot.SetShowTitle(true);
        // Replaces the handler on each update, so that a tap passes on the rune that is in the
        // socket now. The socket is captured by reference, so the entries of `RuneSockets` must
        // outlive the slots.
        slot.SetData(rune, [this, &socket, rune] { ChangeRunes(socket.Id, rune); });
    }
    std::vector<StatDeltaData> stats;
    for (const heroes::GearPtr& rune : RunesOf(now)) {
        std::ranges::copy(StatDeltaData::CreateStatDeltaDataListFromGear(*rune),
                          std::back_inserter(stats));
    }
    ShowStats(Q("equip-gear__stat-container"), stats);
    ShowText(*this, "no-runes",
             stats.empty() ? std::string(Text{"ID_SCREENS_RUNES_BASE_NONE_WORN"}) : "");

    Element& bonuses = MustQ(*this, "set-bonus-list");
    // Without this, each change of the hero would add the same rows again.
    bonuses.Clear();
    for (const heroes::GearSet& set : now.EquippedGearSets) {
        for (const auto& tier : set.Data->tiers()) {
            // With 3 pieces equipped, a tier that needs 2 gets a row and one that needs 4 doesn't.
            // Going on instead of stopping here means that the tiers needn't be sorted by pieces.
            if (set.EquippedPieces < tier.pieces()) continue;
            const auto bonus = GearUtils::BonusOf(*set.Data, tier, set.EquippedPieces);
            AddInstance<RuneSetBonusRow>(bonuses).SetData(
                {bonus.IconAddress, bonus.Title, bonus.Subtitle});
        }
    }
    // Counts the rows rather than the sets, since a hero can have a set without reaching any of
    // its tiers. An empty text replaces the message once there is a bonus.
    ShowText(*this, "no-set-bonus",
             bonuses.ChildCount() == 0 ? std::string(RuneStrings::NoActiveBonuses) : "");
}

}  // namespace ui
