/*
 * Combines the heroes of a mission's team with their health and pips from the mission's fight
 * data. GetFightEncounterTeam gives each hero the current values and observables that look the
 * hero up again in each new state of the data.
 */
#include <algorithm>

#include "heroes/roster/CharactersManager.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "modes/fighting/FightingManager.h"
#include "platform/assets/Fixed.h"
#include "platform/core/Root.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"

/// The heroes whom the player has brought into a mission, between its fights.
namespace modes {

using namespace trov::assets::fighting::common::encounters;

namespace {

/// Returns the hero's record, or an empty one if the hero isn't in the team.
const FightResolveCharacter& TeamMember(const FightingManager::FightMissionDataPtr& data,
                                        const std::string& heroID) {
    // The returned reference points into the data or to protobuf's static default, so the data
    // must outlive its use.
    if (data) {
        const auto& team = data->team_characters();
        const auto member = std::ranges::find(team, heroID, &FightResolveCharacter::character);
        if (member != team.end()) return *member;
    }
    return FightResolveCharacter::default_instance();
}

float Health(const FightResolveCharacter& member) {
    return member.has_health() ? AsFloat(member.health()) : 1;
}

std::optional<int32_t> Pips(const FightResolveCharacter& member) {
    const auto& vars = member.mission_scoped_activity_vars();
    const auto pips = vars.find("pips");
    // No entry is different from zero pips: the initial value keeps the distinction, while the
    // observable reports 0 for both.
    if (pips == vars.end()) return std::nullopt;
    return economy::WholeQuantity(AsFloat(pips->second));
}

}  // namespace

CharactersWithHealth FightingManager::GetFightEncounterTeam(
    const missions::MissionPtr& mission) const {
    CharactersWithHealth team;
    const auto data = DataOf(mission);
    if (!data) return team;
    const auto& roster = Root().MustGetManagerOfType<heroes::CharactersManager>();
    const auto changes = ObserveData(mission);
    for (const FightResolveCharacter& member : data->team_characters()) {
        const std::string& id = member.character();
        auto hero = roster.TryGetCharacter(id);
        // A team member whom the roster doesn't know is left out.
        if (!hero) continue;
        // The lambdas copy the ID, because the loop's reference points into data that may be gone
        // when a later state arrives. If the hero is no longer in the team by then, health becomes
        // 1 and pips 0.
        team.push_back(std::make_shared<const CharacterWithHealth>(
            std::move(hero), Health(member),
            changes.Select([id](const auto& now) { return Health(TeamMember(now, id)); }),
            Pips(member), changes.Select([id](const auto& now) {
                return Pips(TeamMember(now, id)).value_or(0);
            })));
    }
    return team;
}

}  // namespace modes
