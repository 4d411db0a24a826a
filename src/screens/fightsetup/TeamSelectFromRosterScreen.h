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
    /// `details` may be null.
    TeamSelectFromRosterScreenData(missions::MissionPtr mission,
                                   const missions::campaigns::MissionPtr& details, int teamSize);

    const missions::MissionPtr Mission;
    const std::string MissionCategory;
    const FighterListPtr FighterListData;
    std::shared_ptr<MissionRewardsElementData> FirstTimeRewards, OtherLoot;
    MissionStatusEffectElementData::List StatusEffects;
    /// Set once the saved team is loaded. From then on only the player changes the team.
    bool IsSavedRosterLoaded = false;

    const std::shared_ptr<TeamPowerData> TeamPower = std::make_shared<TeamPowerData>();

    UI_PROP(std::string, MissionTitle)
    UI_PROP(std::string, MissionSubtitle)
    UI_PROP(std::string, MissionDescription)
    UI_PROP(std::string, FormattedRecommendedPower)
};

/// Lets the player choose the team for a mission, and shows the mission's details beside it. The
/// next hero goes to the first free slot. Begins with the team of the player's last mission of the
/// same category.
///
/// Its document contains the `FighterList` in "team-select-from-roster-screen__fighter-list", the
/// buttons in "team-select-from-roster-screen__view-map" and "…__confirm-team", and the
/// `MissionRewardsElement`s in "team-select-from-roster-screen__first-time-rewards" and
/// "team-select-from-roster-screen__other-loot-rewards".
class TeamSelectFromRosterScreen : public Screen<TeamSelectFromRosterScreenData> {
protected:
    void OnInit() override;
    void Bind() override;
    void OnDetach() override { _cache.reset(); }

private:
    void ShowCosts();
    void LoadTeam(const FighterListData::Characters& characters);
    void UpdateAfterFighterChange();
    void OpenRosterDrawer();
    base::Task<> ViewMap();
    base::Task<> ConfirmTeam();

    std::optional<HeroCardCache> _cache;
    int _nextSlot = -1;  ///< the slot to fill next, or else the last one filled
};

}  // namespace ui
