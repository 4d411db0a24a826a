#pragma once

#include "simulation/fight/opponent/AIDifficultyBase.h"
#include "simulation/model/StatisticsComponents.h"

/// The actions of the computer opponent. It plays like a player who presses buttons: each action
/// becomes an intent of the fighter's team.
namespace simulation::AIActions {

void SetIntent(Frame& f, EntityRef fighter, IntentType intent, int32_t specialIndex = -1);

/// `canAttack` is whether the fighter is currently free to attack.
bool CanPerformAction(Frame& f, EntityRef fighter, AIAction action,
                      const AIActionConditions& conditions, bool canAttack);
void PerformAction(Frame& f, EntityRef fighter, AIComponent& ai, AIAction action,
                   AIRangeCondition rangeCondition);

bool CheckCustomConditionVariable(Frame& f, EntityRef fighter,
                                  const AIActionConditions& conditions);
bool RangeCheck(AIRangeCondition rangeCondition, FP distance, FP range);
/// Returns the distance from which the first hit of the intent's move can reach the opponent, or -1
/// if the fighter has no such move.
FP GetEffectiveRange(Frame& f, EntityRef fighter, IntentType intent, int32_t specialIndex = -1);

/// Derives the range and the timing of a move from its ability.
AIMoveData GetMoveData(const Frame& f, const AbilityData& ability);

}  // namespace simulation::AIActions
