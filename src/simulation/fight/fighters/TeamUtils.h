#pragma once

#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/model/Teams.h"

namespace simulation {

enum class TagInSpecialState : int32_t { Unavailable, Available, Queued, Active };
ENUM_NAMES(TagInSpecialState, Unavailable, Available, Queued, Active)

/// A team's queries and actions. For the members of a team, see `Teams.h`.
namespace TeamUtils {

/// Returns whether all fighters of the team are dead.
bool IsDead(Frame& f, EntityRef team);

ActionFailedReason CanTagIn(Frame& f, EntityRef team, bool isEnhanced);
/// Replaces the main fighter with the benched one. Returns false if either doesn't exist.
bool TagIn(Frame& f, EntityRef team, TagInType type, bool skipTagOutSequence);
/// Only exchanges the roles of the main and the benched fighter. Returns false if there is no
/// benched fighter.
bool SwapMainFighter(Frame& f, EntityRef team, TagInType type);

TagInSpecialState GetTagInSpecialState(Frame& f, EntityRef team, int32_t specialIndex);
bool CanTagInSpecial(Frame& f, EntityRef team, int32_t specialIndex);
/// Starts the special, or queues it until the main fighter's attack recovers. Returns false if the
/// team lacks a fighter.
bool TagInSpecial(Frame& f, EntityRef team, int32_t specialIndex);
/// Positions the benched fighter and signals the tag-in special. Scripts do the rest.
bool ActivateTagInSpecial(Frame& f, EntityRef team, int32_t specialIndex);

// The main fighter stays frozen until `ResetFreeze`.
void ApplyFreeze(Frame& f, EntityRef team);
void ResetFreeze(Frame& f, EntityRef team);

}  // namespace TeamUtils

}  // namespace simulation
