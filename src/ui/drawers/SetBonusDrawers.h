#pragma once

#include "heroes/gears/GearWithState.h"
#include "trov/assets/gears/common/gears.fwd.h"
#include "ui/drawers/ScreenWithSideDrawer.h"

namespace ui {

using GearSetPtr = std::shared_ptr<const trov::assets::gears::common::GearSet>;

struct ActiveInactiveSetBonusDrawerData : SideDrawerBaseData {
    /// One tier of a gear set, and the hero's runes that count toward it.
    struct SetBonusData {
        GearSetPtr GearSet;
        int Tier = 0;  ///< index into the set's tiers
        std::vector<heroes::GearPtr> RelevantRunes;
    };
    ActiveInactiveSetBonusDrawerData() = default;
    explicit ActiveInactiveSetBonusDrawerData(std::vector<SetBonusData> bonuses)
        : AllSetBonusData(std::move(bonuses)) {}

    std::vector<SetBonusData> AllSetBonusData;
};

/// Lists the set bonuses of a hero's runes: active ones in "active-bonuses-container", and those
/// that need more pieces in "inactive-bonuses-container". While a list is empty, the drawer has the
/// class "no-active-bonuses" or "no-inactive-bonuses".
class ActiveInactiveSetBonusDrawer : public ScreenWithSideDrawer<ActiveInactiveSetBonusDrawerData> {
protected:
    void OnInit() override;
};

struct SetBonusInfoDrawerData : SideDrawerBaseData {
    SetBonusInfoDrawerData() = default;
    SetBonusInfoDrawerData(GearSetPtr set, std::vector<heroes::GearPtr> equippedRunes)
        : GearSet(std::move(set)), EquippedRunes(std::move(equippedRunes)) {}

    GearSetPtr GearSet;
    std::vector<heroes::GearPtr> EquippedRunes;  ///< the runes that the hero wears
};

/// Describes one gear set: its tiers in "set-bonus-row-container" and its runes in
/// "gear-row-container", with the runes that the player owns first.
class SetBonusInfoDrawer : public ScreenWithSideDrawer<SetBonusInfoDrawerData> {
protected:
    void OnInit() override;

private:
    void ShowRunes(toolkit::Element& container);
};

}  // namespace ui
