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

    /// Returns the player's chosen heroes, without those who are knocked out.
    FighterListData::Characters Fighters() const;

    missions::MissionPtr Mission;
    missions::NodePtr MissionNode;
    std::string ScreenOnReturn;  ///< the snapshot to restore after the fight
    /// All heroes in the mission.
    modes::CharactersWithHealth Team;
    int32_t MaxPips = 0;  ///< 0 if the heroes have no pips
    const FighterListPtr HomeFighters = std::make_shared<FighterListData>(2);
    FighterListPtr AwayFighters = std::make_shared<FighterListData>(2, "hero-card--opponent");
    const std::shared_ptr<TeamPowerData> HomePower = std::make_shared<TeamPowerData>();
    const std::shared_ptr<TeamPowerData> AwayPower = std::make_shared<TeamPowerData>();
};

/// Shown before a mission's fight: the player chooses two heroes of the mission's team, and sees
/// the opponents. Begins with the heroes of the last fight, or else with the first heroes of the
/// team.
///
/// Its document contains a `MatchScreenDuo` in "fighter-select-from-team-screen__home-fighters" and
/// a `TeamPower` in "team-power__home", the same two for "away", and the buttons in
/// "team-select-from-roster-screen__confirm-team" and "team-select-from-roster-screen__heal".
class FighterSelectFromTeamScreen : public Screen<FighterSelectFromTeamScreenData> {
public:
    /// Returns the heroes who can fight in the order in which they are suggested: first those in
    /// `preferred`, in that order, then those with the most pips, then the strongest.
    static modes::CharactersWithHealth InOrder(const modes::CharactersWithHealth& team,
                                               const std::vector<std::string>& preferred);

protected:
    void OnInit() override;
    void Bind() override;
    void OnDetach() override { _cache.reset(); }

    /// Called when the player may have changed the fighters or healed them.
    virtual void OnTeamChanged() {}
    /// Returns the heroes who can be healed, or null for all heroes in the mission.
    virtual FighterListPtr ToHeal() const { return nullptr; }
    /// Returns the heroes from whom the player can choose.
    virtual modes::CharactersWithHealth Roster() const { return Data()->Team; }
    static bool CanFight(const modes::CharacterWithHealthPtr& hero);
    virtual base::Task<> Fight();
    StandardButtonData& HealButton();
    /// True while the drawer with the heroes is open.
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
