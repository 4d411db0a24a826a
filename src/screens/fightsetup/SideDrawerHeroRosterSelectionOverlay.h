#pragma once

#include "screens/fightsetup/FighterListData.h"
#include "ui/drawers/SideDrawerBaseOverlay.h"

namespace ui {

class SideDrawerHeroRosterSelectionData : public SideDrawerBaseOverlayData {
public:
    using Characters = HeroCardGridData::CharacterLists;

    SideDrawerHeroRosterSelectionData() { IsInSnapshots = false; }  // the team is gone then
    /// A drawer over that team, with the heroes that it may have; the document is its body.
    SideDrawerHeroRosterSelectionData(FighterListPtr team, std::optional<Characters> characters,
                                      std::function<void()> onFightersChanged,
                                      const std::string& document = "FighterSelectionContent");

    /// Where the team isn't.
    DrawerSide Side = DrawerSide::Right;
    /// After each tap that may have changed the team.
    std::function<void()> OnFightersChanged;
    /// The opener's own, which the drawer changes in place.
    FighterListPtr FighterListData = std::make_shared<ui::FighterListData>();
    int32_t MaxPips = 0;  ///< on the heroes' cards; 0 where they have none
    /// All of the player's, if it isn't set.
    std::optional<Characters> OfferedCharacters;
};

/// All heroes that a team may have, the strongest first, in the `HeroCardGrid` of
/// "hero-roster-selection-content__roster-grid". A tap puts a hero on the team's first free place,
/// or takes it off the team.
class SideDrawerHeroRosterSelectionOverlay
    : public SideDrawerBaseOverlay<SideDrawerHeroRosterSelectionData> {
protected:
    void OnInit() override;
    void OnSideDrawerContentLoaded() override;

private:
    void OnHeroCardsReady();
    void OnCharacterClicked(int index, const heroes::ICharacterPtr& character);
    /// Marks the card of a hero on the team with its place, and any other as free.
    void Mark(HeroCardData& card);

    const std::shared_ptr<HeroCardGridData> _grid = std::make_shared<HeroCardGridData>();
};

}  // namespace ui
