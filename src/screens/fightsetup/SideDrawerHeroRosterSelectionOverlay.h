#pragma once

#include "screens/fightsetup/FighterListData.h"
#include "ui/drawers/SideDrawerBaseOverlay.h"

namespace ui {

class SideDrawerHeroRosterSelectionData : public SideDrawerBaseOverlayData {
public:
    using Characters = HeroCardGridData::CharacterLists;

    // Not part of snapshots, because the team is gone when they are restored.
    SideDrawerHeroRosterSelectionData() { IsInSnapshots = false; }
    /// Edits `team` with the heroes in `characters`. `document` is the body of the drawer.
    SideDrawerHeroRosterSelectionData(FighterListPtr team, std::optional<Characters> characters,
                                      std::function<void()> onFightersChanged,
                                      const std::string& document = "FighterSelectionContent");

    /// The side of the screen opposite the team.
    DrawerSide Side = DrawerSide::Right;
    /// Called after each tap that may have changed the team.
    std::function<void()> OnFightersChanged;
    /// The opener's team, which the drawer changes in place.
    FighterListPtr FighterListData = std::make_shared<ui::FighterListData>();
    int32_t MaxPips = 0;  ///< pips on the heroes' cards; 0 if heroes have none
    /// The heroes to choose from. If unset, all of the player's heroes.
    std::optional<Characters> OfferedCharacters;
};

/// Shows all heroes that a team may have, the strongest first, in the `HeroCardGrid` in
/// "hero-roster-selection-content__roster-grid". A tap puts a hero in the team's first free slot,
/// or takes it off the team.
class SideDrawerHeroRosterSelectionOverlay
    : public SideDrawerBaseOverlay<SideDrawerHeroRosterSelectionData> {
protected:
    void OnInit() override;
    void OnSideDrawerContentLoaded() override;

private:
    void OnHeroCardsReady();
    void OnCharacterClicked(int index, const heroes::ICharacterPtr& character);
    /// Marks the card with the hero's slot in the team, or as free if the hero isn't in the team.
    void Mark(HeroCardData& card);

    const std::shared_ptr<HeroCardGridData> _grid = std::make_shared<HeroCardGridData>();
};

}  // namespace ui
