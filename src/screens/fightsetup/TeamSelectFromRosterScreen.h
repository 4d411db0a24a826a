#pragma once

#include "missions/campaigns/MissionWithState.h"
#include "missions/state/MissionWithState.h"
#include "screens/fightsetup/FighterListData.h"
#include "screens/fightsetup/MissionInfoElements.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/texts/Requirement.h"

namespace ui {

class TeamSelectFromRosterScreenData : public ScreenData {
public:
    TeamSelectFromRosterScreenData();
    /// The details may be null.
    TeamSelectFromRosterScreenData(missions::MissionPtr mission,
                                   const missions::campaigns::MissionPtr& details, int teamSize);

    const missions::MissionPtr Mission;
    const std::string MissionCategory;
    const FighterListPtr FighterListData;
    std::shared_ptr<MissionRewardsElementData> FirstTimeRewards, OtherLoot;
    MissionStatusEffectElementData::List StatusEffects;
    /// Once its heroes are there; from then on the team is the player's.
    bool IsSavedRosterLoaded = false;

    const std::shared_ptr<TeamPowerData> TeamPower = std::make_shared<TeamPowerData>();

    UI_PROP(std::string, MissionTitle)
    UI_PROP(std::string, MissionSubtitle)
    UI_PROP(std::string, MissionDescription)
    UI_PROP(std::string, FormattedRecommendedPower)
};

/// Who goes into a mission: the player's heroes on one side, all about the mission on the other.
/// The first place that is free is the next to be filled. It begins with the team that the player
/// had in his last mission of that kind.
///
/// Its parts are the `FighterList` of "team-select-from-roster-screen__fighter-list", the buttons
/// in "team-select-from-roster-screen__view-map" and "…__confirm-team", and the
/// `MissionRewardsElement`s of "team-select-from-roster-screen__first-time-rewards" and
/// "team-select-from-roster-screen__other-loot-rewards".
class TeamSelectFromRosterScreen : public Screen<TeamSelectFromRosterScreenData> {
protected:
    void OnInit() override;
    void Bind() override;
    void OnDetach() override { _cache.reset(); }

private:
    void LoadTeam(const FighterListData::Characters& characters);
    void UpdateAfterFighterChange();
    void OpenRosterDrawer();
    base::Task<> ViewMap();
    base::Task<> ConfirmTeam();

    std::optional<HeroCardCache> _cache;
    int _nextSlot = -1;  ///< the one to be filled, or that was filled last
};

}  // namespace ui
