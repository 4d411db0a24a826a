#pragma once

#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/model/Teams.h"

namespace simulation {

enum class TagInSpecialState : int32_t { Unavailable, Available, Queued, Active };
ENUM_NAMES(TagInSpecialState, Unavailable, Available, Queued, Active)

/// What a team does and may do. Who is in it stands in `Teams.h`.
namespace TeamUtils {

/// Whether none of the team's fighters is left.
bool IsDead(Frame& f, EntityRef team);

ActionFailedReason CanTagIn(Frame& f, EntityRef team, bool isEnhanced);
/// The bench fighter comes in, the main fighter leaves. False if the team lacks one of them.
bool TagIn(Frame& f, EntityRef team, TagInType type, bool skipTagOutSequence);
/// Exchanges the roles of main fighter and bench, and nothing else.
bool SwapMainFighter(Frame& f, EntityRef team, TagInType type);

TagInSpecialState GetTagInSpecialState(Frame& f, EntityRef team, int32_t specialIndex);
bool CanTagInSpecial(Frame& f, EntityRef team, int32_t specialIndex);
/// Waits for the main fighter's attack to recover. False if the team lacks a fighter.
bool TagInSpecial(Frame& f, EntityRef team, int32_t specialIndex);
/// Places the bench fighter and leaves the rest to the scripts that are told.
bool ActivateTagInSpecial(Frame& f, EntityRef team, int32_t specialIndex);

// The main fighter stands still until the freeze is taken back.
void ApplyFreeze(Frame& f, EntityRef team);
void ResetFreeze(Frame& f, EntityRef team);

}  // namespace TeamUtils

}  // namespace simulation
