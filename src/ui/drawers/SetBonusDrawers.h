#pragma once

#include "heroes/gears/GearWithState.h"
#include "trov/assets/gears/common/gears.fwd.h"
#include "ui/drawers/ScreenWithSideDrawer.h"

namespace ui {

using GearSetPtr = std::shared_ptr<const trov::assets::gears::common::GearSet>;

struct ActiveInactiveSetBonusDrawerData : SideDrawerBaseData {
    /// A tier of a set, and the hero's runes that count for it.
    struct SetBonusData {
        GearSetPtr GearSet;
        int Tier = 0;  ///< its place among the set's
        std::vector<heroes::GearPtr> RelevantRunes;
    };
    ActiveInactiveSetBonusDrawerData() = default;
    explicit ActiveInactiveSetBonusDrawerData(std::vector<SetBonusData> bonuses)
        : AllSetBonusData(std::move(bonuses)) {}

    std::vector<SetBonusData> AllSetBonusData;
};

/// What the sets of a hero's runes bring, and what they would bring with more pieces. Its lists are
/// "active-bonuses-container" and "inactive-bonuses-container"; the drawer has the classes
/// "no-active-bonuses" and "no-inactive-bonuses" while they are empty.
class ActiveInactiveSetBonusDrawer : public ScreenWithSideDrawer<ActiveInactiveSetBonusDrawerData> {
protected:
    void OnInit() override;
};

struct SetBonusInfoDrawerData : SideDrawerBaseData {
    SetBonusInfoDrawerData() = default;
    SetBonusInfoDrawerData(GearSetPtr set, std::vector<heroes::GearPtr> equippedRunes)
        : GearSet(std::move(set)), EquippedRunes(std::move(equippedRunes)) {}

    GearSetPtr GearSet;
    std::vector<heroes::GearPtr> EquippedRunes;  ///< the hero's
};

/// All about one set: its tiers in "set-bonus-row-container", and its runes in
/// "gear-row-container", those first that the player has.
class SetBonusInfoDrawer : public ScreenWithSideDrawer<SetBonusInfoDrawerData> {
protected:
    void OnInit() override;

private:
    void ShowRunes(toolkit::Element& container);
};

}  // namespace ui
