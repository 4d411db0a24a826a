/*
 * Resolves escaped throws and tells which hits belong to a grab. Update handles the entities that
 * carry a ThrowEscapeTempComponent: it techs both fighters, splits the total knockback between
 * them according to the room behind each, freezes the fight, plays an effect and signals the
 * escape. The HitResults functions read the damage tags of a hit, and GetContinuedGrab also checks
 * the defender's animation.
 */
#include "simulation/fight/combat/Throws.h"

#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/FreezeSystem.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/movement/Anim.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/fight/movement/MovementSystems.h"
#include "simulation/model/Signals.h"
#include "simulation/scripts/runtime/TimelineSystem.h"
#include "simulation/variables/TagConstants.h"
#include "simulation/variables/Tags.h"

namespace simulation {

bool HitResults::IsGrabHit(const HitResult& result) {
    return TagUtils::Contains(result.DamageTags, TagConstants::Tag_Hit_IsGrab);
}

// The tag alone isn't enough: the defender's next or current state must also be one of
// GrabbedReactions, or else the result is null.
AssetRef<AnimString> HitResults::GetContinuedGrab(const Frame& f, const HitResult& result,
                                                  EntityRef defender) {
    const auto* anim = f.TryGet<AnimComponent>(defender);
    if (!anim || !TagUtils::Contains(result.DamageTags, TagConstants::Tag_Hit_ContinueGrab)) {
        return {};
    }
    const AssetRef<AnimString> name = Anim::GetNextOrCurrentState(*anim).Name;
    const auto& grabbed = AnimConstants::GrabbedReactions;
    return std::ranges::find(grabbed, name) != std::end(grabbed) ? name : AssetRef<AnimString>();
}

void ThrowEscapeSystem::Update(Frame& f) {
    constexpr FP kHopHeight = 0.01_fp;

    for (auto [entity, escape] : f.Filter<ThrowEscapeTempComponent>()) {
        const EntityRef attacker = escape.Attacker;
        FightingUtils::TechThrow(f, entity, attacker);
        FightingUtils::TechThrow(f, attacker, entity);

        const GameplayTuning& tuning = GameplayTuning::Get(f);
        const FP half = tuning.ThrowEscapeTotalKnockback * 0.5_fp;
        const FP behind = FightingUtils::GetDistanceToBackWall(f, entity);
        const FP behindAttacker = FightingUtils::GetDistanceToBackWall(f, attacker);
        // If one fighter has a wall close behind, the other one is pushed the rest of the way.
        FP push = half;
        // The two pushes add up to the total. With a total of 4 and 0.5 behind the escaping
        // fighter, that fighter is pushed 0.5 and the attacker 3.5. If both have a wall close
        // behind, this first branch wins.
        if (behind < half) {
            push = behind;
        } else if (behindAttacker < half) {
            push = half * 2 - behindAttacker;
        }
        // Both positions are read before any knockback is applied. The clash effect is later
        // placed midway between them.
        const FPVector3 position = f.Get<Transform3D>(entity).Position;
        const FPVector3 attackerPosition = f.Get<Transform3D>(attacker).Position;
        KnockbackMovementSystem::ApplyKnockback(f, entity, push, position);
        KnockbackMovementSystem::ApplyKnockback(f, attacker, half * 2 - push, attackerPosition);
        GravityMovementSystem::ApplyKnockup(f, entity, kHopHeight, 1, 0);

        FreezeSystem::ApplyGlobalFreeze(f, tuning.ClashFreezeTime);
        TimelineSystem::PlayTimelineOneShot(f, entity, entity, TimelineEventConstants::vfx_clash,
                                            (position + attackerPosition).XY() * 0.5_fp,
                                            f.Context().OriginalDT);
        // Removing the component keeps the same escape from being handled again in the next
        // update.
        f.Remove<ThrowEscapeTempComponent>(entity);
        f.Signal(&IOnThrowEscape::OnThrowEscape, attacker, entity);
    }
}

}  // namespace simulation
