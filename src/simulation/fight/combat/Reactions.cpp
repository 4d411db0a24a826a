/*
 * Keeps a doubly linked list of reaction entities per owner and feeds it from fight signals. The
 * signal handlers detect an attack, a throw that can be escaped, a projectile about to arrive or
 * the start of the fight, and call AddReaction with a short lifetime. Update ages the entries and
 * removes the expired ones. ReactionsOwnerComponent points to the head of the list, so adding and
 * removing must keep it and both neighbours' links in step.
 */
#include "simulation/fight/combat/Reactions.h"

#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/model/StatisticsComponents.h"

namespace simulation {

namespace {
// The raw value has 16 fractional bits: 6554 / 65536 is about 0.10001.
constexpr FP kShortTime = FP::FromRaw(6554);  // 0.1
constexpr FP kBlockBreakTime = 0.25_fp;
constexpr FP kAttackRange = 2;
}  // namespace

// The walk stops at the first entry whose priority is equal or higher, so a new entry goes ahead
// of its equals: adding 3 to 1, 3, 5 gives 1, new 3, old 3, 5. A reaction whose asset isn't found
// gets the default priority. The same reaction can be listed more than once, as duplicates aren't
// merged.
EntityRef ReactionsSystem::AddReaction(Frame& f, EntityRef fighter, AssetRef<Reaction> reaction,
                                       FP duration) {
    const Reaction* asset = f.FindAsset(reaction);
    const FP priority = asset ? asset->Priority : FP();
    auto& owner = f.Add<ReactionsOwnerComponent>(fighter);
    EntityRef before;
    EntityRef after = owner.NextReaction;
    while (const auto* other = f.TryGet<ReactionComponent>(after)) {
        if (other->Priority >= priority) break;
        before = after;
        after = other->NextReaction;
    }
    const EntityRef entity = EntityUtils::Create(f);
    f.Set(entity, ReactionComponent{.Reaction = reaction,
                                    .Priority = priority,
                                    .NextReaction = after,
                                    .PrevReaction = before,
                                    .MaxDuration = duration,
                                    .Delay = -1});
    f.Set(entity, ChildComponent{.Owner = fighter});
    if (auto* previous = f.TryGet<ReactionComponent>(before)) {
        previous->NextReaction = entity;
    } else {
        // No entry precedes it, so it becomes the new head; this also covers an empty list.
        owner.NextReaction = entity;
    }
    if (auto* next = f.TryGet<ReactionComponent>(after)) next->PrevReaction = entity;
    return entity;
}

// Expects an entity that AddReaction made, since it reads both the ReactionComponent and the
// ChildComponent. The links are patched before the entity is destroyed, and the owner changes only
// if the removed entry was its head.
void ReactionsSystem::RemoveReaction(Frame& f, EntityRef reaction) {
    const ReactionComponent removed = f.Get<ReactionComponent>(reaction);
    if (auto* previous = f.TryGet<ReactionComponent>(removed.PrevReaction)) {
        previous->NextReaction = removed.NextReaction;
    }
    if (auto* next = f.TryGet<ReactionComponent>(removed.NextReaction)) {
        next->PrevReaction = removed.PrevReaction;
    }
    auto* owner = f.TryGet<ReactionsOwnerComponent>(f.Get<ChildComponent>(reaction).Owner);
    if (owner && owner->NextReaction == reaction) owner->NextReaction = removed.NextReaction;
    f.Destroy(reaction);
}

void ReactionsSystem::Update(Frame& f) {
    for (auto [entity, reaction] : f.Filter<ReactionComponent>()) {
        reaction.TimeAlive += f.DeltaTime();
        // A MaxDuration of 0 turns expiry off.
        if (reaction.MaxDuration > 0 && reaction.TimeAlive > reaction.MaxDuration) {
            RemoveReaction(f, entity);
        }
    }
}

void ReactionsSystem::OnAttackStarted(Frame& f, EntityRef source, AttackType type, int32_t) {
    if (!f.Has<FighterComponent>(source)) return;
    // Only medium attacks threaten from a distance, because they dash at the opponent first.
    if (type != AttackType::Medium &&
        FightingUtils::GetDistanceToOpponent(f, source) > kAttackRange) {
        return;
    }
    const EntityRef enemy = FightingUtils::GetEnemyTeamMainFighter(f, source);
    if (!f.Exists(enemy)) return;
    // Throws and launchers add two reactions: this one lasts 0.25 seconds, the general
    // AttackIncoming below about 0.1.
    if (type == AttackType::Throw || type == AttackType::Launcher) {
        AddReaction(f, enemy, ReactionConstants::BlockBreakIncoming, kBlockBreakTime);
    }
    AddReaction(f, enemy, ReactionConstants::AttackIncoming, kShortTime);
}

void ReactionsSystem::OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown&) {
    if (result.AttackType == AttackType::Throw && result.Has(HitResultFlags::Hit) &&
        FightingUtils::CanThrowEscape(f, result.Defender)) {
        AddReaction(f, result.Defender, ReactionConstants::ThrowEscapeWindowEntered, kShortTime);
    }
}

void ReactionsSystem::OnMoveComplete(Frame& f, EntityRef entity, const FPVector3& from,
                                     const FPVector3& to, bool) {
    const auto* kinematic = f.TryGet<KinematicComponent>(entity);
    if (!kinematic || !f.Has<ProjectileComponent>(entity)) return;
    const EntityRef enemy = FightingUtils::GetEnemyTeamMainFighter(f, entity);
    const auto* target = f.TryGet<Transform3D>(enemy);
    const FP speed = kinematic->Speed.Magnitude();
    // Speed must be checked before the divisions below, so a projectile at rest adds no reaction.
    if (!target || speed == 0) return;
    const FP arrival = (to - target->Position).Magnitude() / speed;
    const FP previousArrival = (from - target->Position).Magnitude() / speed;
    // True only for the move that crosses the threshold, so later moves closer in don't add the
    // reaction again. At speed 10, going from 1.2 to 0.9 units away changes the arrival time from
    // 0.12 to 0.09 seconds and triggers it; the next move starts at 0.09 and doesn't.
    if (arrival < kShortTime && previousArrival >= kShortTime) {
        AddReaction(f, enemy, ReactionConstants::ProjectileIncoming, kShortTime);
    }
}

void ReactionsSystem::OnFightStart(Frame& f) {
    // Here the list belongs to the entity with the AIComponent itself, so no enemy is looked up.
    for (auto [entity, ai] : f.Filter<AIComponent>()) {
        AddReaction(f, entity, ReactionConstants::FightStart, kShortTime);
    }
}

}  // namespace simulation
