#pragma once

#include <string>

#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"

/// The state of heroes between the fights of a mission or trial.
namespace localserver {

using TeamHero = trov::assets::fighting::common::encounters::FightResolveCharacter;
using TeamHeroes = google::protobuf::RepeatedPtrField<TeamHero>;

/// Returns the hero with this id, or null.
TeamHero* HeroIn(TeamHeroes& heroes, const std::string& id);
/// Lets the fighter start with the health left from the last fight. `hero` is null for a hero who
/// hasn't fought yet.
void SetHealth(trov::services::fighting::common::v1::FightSetupCharacter& fighter,
               const TeamHero* hero);
/// Updates a hero from the report of a fight.
void Keep(TeamHero& hero, const TeamHero& reported);
bool IsKnockedOut(const TeamHero* hero);

}  // namespace localserver
