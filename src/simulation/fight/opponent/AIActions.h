#pragma once

#include "simulation/fight/opponent/AIDifficultyBase.h"
#include "simulation/model/StatisticsComponents.h"

/// What the computer opponent can decide to do. It presses buttons like a player: an action becomes
/// the intent of the fighter's team.
namespace simulation::AIActions {

void SetIntent(Frame& f, EntityRef fighter, IntentType intent, int32_t specialIndex = -1);

/// `canAttack`: whether the fighter is free to attack.
bool CanPerformAction(Frame& f, EntityRef fighter, AIAction action,
                      const AIActionConditions& conditions, bool canAttack);
void PerformAction(Frame& f, EntityRef fighter, AIComponent& ai, AIAction action,
                   AIRangeCondition rangeCondition);

bool CheckCustomConditionVariable(Frame& f, EntityRef fighter,
                                  const AIActionConditions& conditions);
bool RangeCheck(AIRangeCondition rangeCondition, FP distance, FP range);
/// How far away the opponent may be for the intent's first hit to reach it; -1 if the fighter has
/// no such move.
FP GetEffectiveRange(Frame& f, EntityRef fighter, IntentType intent, int32_t specialIndex = -1);

/// What there is to know of an ability as a move.
AIMoveData GetMoveData(const Frame& f, const AbilityData& ability);

}  // namespace simulation::AIActions
