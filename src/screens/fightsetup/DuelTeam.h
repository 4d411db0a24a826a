#pragma once

#include "screens/fightsetup/FighterListData.h"
#include "screens/fightsetup/GameModeOverrides.h"
#include "ui/drawers/SideDrawerBaseOverlay.h"
#include "ui/widgets/texts/Requirement.h"

namespace ui {

/// The two heroes with whom the player meets others. It begins as the player had it last, and is
/// remembered whenever he changes it. Made with `std::make_shared`.
class DuelTeam : public std::enable_shared_from_this<DuelTeam> {
public:
    static constexpr int Size = 2;

    /// With heroes as the mode allows them; null for all as they are.
    explicit DuelTeam(const GameModeOverrides::GameMode* mode);

    const FighterListPtr Fighters = std::make_shared<FighterListData>(Size);
    const std::shared_ptr<TeamPowerData> Power = std::make_shared<TeamPowerData>();

    /// Keeps the heroes up, and calls back whenever the team is another. The drawer goes with it.
    base::Subscription Follow(std::function<void()> changed);
    /// Lets the player choose.
    void OpenDrawer(DrawerSide side);

private:
    void Restore(const FighterListData::Characters& characters);
    void Changed();

    const HeroCardGridData::CharacterLists _characters;
    const base::Subject<base::Unit> _changed;
    bool _isChosen = false;
};

}  // namespace ui
