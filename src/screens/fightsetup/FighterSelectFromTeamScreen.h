#pragma once

#include "missions/state/MissionWithState.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "screens/fightsetup/FighterListData.h"
#include "screens/heroes/HeroCardGrid.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/texts/Requirement.h"

namespace ui {

class StandardButtonData;

class FighterSelectFromTeamScreenData : public ScreenData {
public:
    FighterSelectFromTeamScreenData();
    FighterSelectFromTeamScreenData(missions::MissionPtr mission, missions::NodePtr node,
                                    std::string screenOnReturn);

    /// Of the two at home, whoever isn't knocked out.
    FighterListData::Characters Fighters() const;

    missions::MissionPtr Mission;
    missions::NodePtr MissionNode;
    std::string ScreenOnReturn;  ///< the snapshot for after the fight
    /// All heroes in the mission.
    modes::CharactersWithHealth Team;
    int32_t MaxPips = 0;  ///< 0 where heroes have none
    const FighterListPtr HomeFighters = std::make_shared<FighterListData>(2);
    FighterListPtr AwayFighters = std::make_shared<FighterListData>(2, "hero-card--opponent");
    const std::shared_ptr<TeamPowerData> HomePower = std::make_shared<TeamPowerData>();
    const std::shared_ptr<TeamPowerData> AwayPower = std::make_shared<TeamPowerData>();
};

/// Before a mission's fight: which two of its heroes fight whom. It begins with those of the last
/// fight, or else with the team's first ones.
///
/// Its parts are a `MatchScreenDuo` in "fighter-select-from-team-screen__home-fighters" and a
/// `TeamPower` in "team-power__home", the same for "away", and the buttons in
/// "team-select-from-roster-screen__confirm-team" and "team-select-from-roster-screen__heal".
class FighterSelectFromTeamScreen : public Screen<FighterSelectFromTeamScreenData> {
public:
    /// The order in which they are asked to fight: by `preferred` ids, then whoever has the most
    /// pips, then the strongest first. Who can't fight is left out.
    static modes::CharactersWithHealth InOrder(const modes::CharactersWithHealth& team,
                                               const std::vector<std::string>& preferred);

protected:
    void OnInit() override;
    void Bind() override;
    void OnDetach() override { _cache.reset(); }

    /// The player may have chosen others, or healed them.
    virtual void OnTeamChanged() {}
    /// Who can get a heal; null for all heroes in the mission.
    virtual FighterListPtr ToHeal() const { return nullptr; }
    /// From whom the player can choose.
    virtual modes::CharactersWithHealth Roster() const { return Data()->Team; }
    static bool CanFight(const modes::CharacterWithHealthPtr& hero);
    virtual base::Task<> Fight();
    StandardButtonData& HealButton();
    /// Whether the drawer with the heroes is open.
    bool IsChoosing() const { return _isChoosing; }

private:
    void FillInitialFighters();
    void UpdateAfterFighterChange();
    void UpdateFightButton();
    void OpenRosterDrawer();
    void OnHeal();

    std::optional<HeroCardCache> _cache;
    bool _isChoosing = false;
};

}  // namespace ui
