/*
 * Carries the health and activity variables of heroes from one fight of a mission to the next.
 */
#include "localserver/MissionTeams.h"

#include <algorithm>

#include "trov/services/fighting/common/v1/fighting.pb.h"

namespace localserver {

// The pointer leads into the list itself, so changes through it are kept.
TeamHero* HeroIn(TeamHeroes& heroes, const std::string& id) {
    const auto found = std::ranges::find(heroes, id, &TeamHero::character);
    return found == heroes.end() ? nullptr : &*found;
}

void SetHealth(trov::services::fighting::common::v1::FightSetupCharacter& fighter,
               const TeamHero* hero) {
    if (hero && hero->has_health()) *fighter.mutable_starting_health() = hero->health();
}

// Values missing from the report keep what the hero had before.
void Keep(TeamHero& hero, const TeamHero& reported) {
    if (reported.has_health()) *hero.mutable_health() = reported.health();
    for (const auto& [key, value] : reported.mission_scoped_activity_vars()) {
        (*hero.mutable_mission_scoped_activity_vars())[key] = value;
    }
}

// A hero without an entry or a health value is unhurt, not knocked out.
bool IsKnockedOut(const TeamHero* hero) {
    return hero && hero->has_health() && hero->health().value() <= 0;
}

}  // namespace localserver
