#pragma once

#include <string>
#include <vector>

#include "screens/heroes/HeroCardData.h"

namespace missions {
class MissionWithState;
}

namespace ui {

/// A hero of a team that the player has chosen before.
struct TeamMember {
    std::string CharacterId;  ///< empty for none
    ui::RosterPosition RosterPosition = ui::RosterPosition::Unspecified;

    bool operator==(const TeamMember&) const = default;
};
using TeamMembers = std::vector<TeamMember>;

/// The kinds of missions, and the team that the player last chose for each.
namespace MissionStartHelper {

/// "prg" in a campaign, "rifts", "event", or what the mission itself says.
std::string GetMissionCategory(const missions::MissionWithState& mission);
/// The screen from which a mission of that category is chosen.
std::string GetMissionStackClearLocation(const std::string& missionCategory);

/// Those without a hero are left out.
void SaveSelectedTeamMembers(const std::string& missionCategory, const TeamMembers& members);
/// So many at most, or all for 0. None where nothing readable is stored.
TeamMembers GetSavedSelectedTeamMembers(const std::string& missionCategory, int maxTeamSize);

}  // namespace MissionStartHelper
}  // namespace ui
