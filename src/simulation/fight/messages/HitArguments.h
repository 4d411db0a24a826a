#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/HitResult.h"
#include "simulation/scripts/messages/GameMessage.h"

/// Arguments of the messages that tell scripts about attacks and hits.
namespace simulation::HitArguments {

using Arguments = std::vector<GameMessageArgument>;

/// Identifies the special attack. Returns nothing for other attacks.
Arguments OfSpecial(const Frame& f, EntityRef attacker, AttackType type, int32_t index);
/// `withStatistics` adds the progress of the attacker's combo.
Arguments OfHit(Frame& f, const HitResult& result, FP preMitigationDamage = 0,
                bool withStatistics = false);
/// Returns the tags of the hit's effect and those that describe its outcome. The array has no
/// owner.
VariableArrayPtr GetHitTags(Frame& f, const HitResult& result);

}  // namespace simulation::HitArguments
