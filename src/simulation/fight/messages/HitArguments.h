#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/HitResult.h"
#include "simulation/scripts/messages/GameMessage.h"

/// What scripts are told of attacks and hits, as arguments of messages.
namespace simulation::HitArguments {

using Arguments = std::vector<GameMessageArgument>;

/// Which special it is; nothing for other attacks.
Arguments OfSpecial(const Frame& f, EntityRef attacker, AttackType type, int32_t index);
/// `withStatistics`: also how far the attacker's combo is.
Arguments OfHit(Frame& f, const HitResult& result, FP preMitigationDamage = 0,
                bool withStatistics = false);
/// The tags of the hit's effect, and others for what became of it. The array belongs to nobody.
VariableArrayPtr GetHitTags(Frame& f, const HitResult& result);

}  // namespace simulation::HitArguments
