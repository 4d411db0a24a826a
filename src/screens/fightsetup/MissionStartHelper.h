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

/// A member of a team that the player chose earlier.
struct TeamMember {
    std::string CharacterId;  ///< empty for a free slot
    ui::RosterPosition RosterPosition = ui::RosterPosition::Unspecified;

    bool operator==(const TeamMember&) const = default;
};
using TeamMembers = std::vector<TeamMember>;

/// A campaign mission with its volume and book. All are null if there is no such mission.
struct MissionInCampaign {
    missions::campaigns::VolumePtr Volume;
    missions::campaigns::BookPtr Book;
    missions::campaigns::MissionPtr Details;
};

/// Determines the categories of missions and which missions are running, and remembers the team
/// that the player last chose for each category.
namespace MissionStartHelper {

/// Returns "prg" for a campaign mission, "rifts", "event", or else the category in the mission's
/// own data.
std::string GetMissionCategory(const missions::MissionWithState& mission);
// Returns the category of the activity by which a running mission is known.
std::string GetActivityCategory(const missions::MissionWithState& mission);
std::string GetActivityCategory(const missions::campaigns::MissionWithState& mission);
/// Emits the campaign mission that the player is in.
base::Observable<MissionInCampaign> GetCurrentActiveMissionObservable();
/// Emits the rift that the player is in, or null if there is none.
base::Observable<missions::MissionPtr> GetCurrentActiveRiftObservable();
/// Returns the screen on which the player chooses missions of the category.
std::string GetMissionStackClearLocation(const std::string& missionCategory);

/// Members without a hero aren't saved.
void SaveSelectedTeamMembers(const std::string& missionCategory, const TeamMembers& members);
/// Returns at most `maxTeamSize` members, or all of them if it is 0. Returns none if no readable
/// team is saved.
TeamMembers GetSavedSelectedTeamMembers(const std::string& missionCategory, int maxTeamSize);

}  // namespace MissionStartHelper
}  // namespace ui
