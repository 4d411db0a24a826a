#pragma once

#include "screens/fightsetup/FighterListData.h"
#include "screens/fightsetup/GameModeOverrides.h"
#include "ui/drawers/SideDrawerBaseOverlay.h"
#include "ui/widgets/texts/Requirement.h"

namespace ui {

/// The player's team of two for duels. Begins with the last saved team, and saves each change. Must
/// be created with `std::make_shared`.
class DuelTeam : public std::enable_shared_from_this<DuelTeam> {
public:
    static constexpr int Size = 2;

    /// Offers the heroes that `mode` allows, with its rules applied. If `mode` is null, offers all
    /// heroes unchanged.
    explicit DuelTeam(const GameModeOverrides::GameMode* mode);

    const FighterListPtr Fighters = std::make_shared<FighterListData>(Size);
    const std::shared_ptr<TeamPowerData> Power = std::make_shared<TeamPowerData>();

    /// Keeps the team up to date with the player's heroes, and calls `changed` whenever the team
    /// changes. The end of the subscription closes the drawer.
    base::Subscription Follow(std::function<void()> changed);
    /// Opens the drawer in which the player chooses the team.
    void OpenDrawer(DrawerSide side);

private:
    void Restore(const FighterListData::Characters& characters);
    void Changed();

    const HeroCardGridData::CharacterLists _characters;
    const base::Subject<base::Unit> _changed;
    bool _isChosen = false;
};

}  // namespace ui
