#pragma once

#include <string>
#include <vector>

#include "base/Observable.h"
#include "missions/campaigns/CampaignWithState.h"
#include "screens/heroes/HeroCardData.h"

namespace missions {
class MissionWithState;
using MissionPtr = std::shared_ptr<const MissionWithState>;
}  // namespace missions

namespace ui {

/// A hero of a team that the player has chosen before.
struct TeamMember {
    std::string CharacterId;  ///< empty for none
    ui::RosterPosition RosterPosition = ui::RosterPosition::Unspecified;

    bool operator==(const TeamMember&) const = default;
};
using TeamMembers = std::vector<TeamMember>;

/// A mission of a campaign with its place. All are null where there is none.
struct MissionInCampaign {
    missions::campaigns::VolumePtr Volume;
    missions::campaigns::BookPtr Book;
    missions::campaigns::MissionPtr Details;
};

/// The kinds of missions, which are running, and the team that the player last chose for each kind.
namespace MissionStartHelper {

/// "prg" in a campaign, "rifts", "event", or what the mission itself says.
std::string GetMissionCategory(const missions::MissionWithState& mission);
// The category of the activity that a running mission is.
std::string GetActivityCategory(const missions::MissionWithState& mission);
std::string GetActivityCategory(const missions::campaigns::MissionWithState& mission);
/// The story's mission that the player is in.
base::Observable<MissionInCampaign> GetCurrentActiveMissionObservable();
/// The rift that the player is in; null for none.
base::Observable<missions::MissionPtr> GetCurrentActiveRiftObservable();
/// The screen from which a mission of that category is chosen.
std::string GetMissionStackClearLocation(const std::string& missionCategory);

/// Those without a hero are left out.
void SaveSelectedTeamMembers(const std::string& missionCategory, const TeamMembers& members);
/// So many at most, or all for 0. None where nothing readable is stored.
TeamMembers GetSavedSelectedTeamMembers(const std::string& missionCategory, int maxTeamSize);

}  // namespace MissionStartHelper
}  // namespace ui
