#pragma once

#include <string>

#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"

/// Heroes as missions and trials keep them between two fights.
namespace localserver {

using TeamHero = trov::assets::fighting::common::encounters::FightResolveCharacter;
using TeamHeroes = google::protobuf::RepeatedPtrField<TeamHero>;

/// Null for whoever isn't among them.
TeamHero* HeroIn(TeamHeroes& heroes, const std::string& id);
/// Lets a fighter begin with the health that the last fight has left; null for a fresh one.
void SetHealth(trov::services::fighting::common::v1::FightSetupCharacter& fighter,
               const TeamHero* hero);
/// What the report of a fight tells of a hero joins what is known.
void Keep(TeamHero& hero, const TeamHero& reported);
bool IsKnockedOut(const TeamHero* hero);

}  // namespace localserver
