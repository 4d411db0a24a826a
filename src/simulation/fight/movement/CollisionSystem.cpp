/*
 * Passes the desired positions of this tick through a fixed series of corrections, then writes
 * them to the transforms. Until `Move` runs, `Transform3D` still holds the position from the start
 * of the tick, and the steps compare the two to see who moved which way. The steps share
 * `MovementTempComponent::DesiredPosition`, so later ones build on what earlier ones wrote, and
 * the radii must be read before any of them. The static functions hold the arithmetic for gaps,
 * leashes and swept boxes.
 */
#include "simulation/fight/movement/CollisionSystem.h"

#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/movement/MapService.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

namespace Vars = VariableConstants;

// These two stand for a missing limit where a clamp is needed on one side only.
constexpr FP kLeast = FP::FromRaw(std::numeric_limits<int64_t>::min());
constexpr FP kMost = FP::FromRaw(std::numeric_limits<int64_t>::max());
constexpr FP kHalf = 0.5_fp;
// If the fighters moved less than this in total, a correction is split in halves, because dividing
// by a sum near zero would give no useful shares.
constexpr FP kNoMovement = FP::FromRaw(67);  // 0.001

bool IsSet(Frame& f, EntityRef entity, AssetRef<VariableDef> variable) {
    return Variables(f).GetBool(f, entity, variable);
}

// The reference points into the component, so writing to it changes what the later steps read. The
// entity must have a `MovementTempComponent`.
FP& DesiredX(Frame& f, EntityRef entity) {
    return f.Get<MovementTempComponent>(entity).DesiredPosition.X;
}

void ReadRadii(Frame& f) {
    for (auto [entity, collider, active] : f.Filter<ColliderComponent, IsActiveComponent>()) {
        // A negative radius would move the limits of the arena beyond its walls, so it counts as
        // 0.
        collider.Radius = Max(0, Variables(f).GetFloat(f, entity, Vars::CODE_ColliderRadius));
    }
}

void KeepInsideTheArena(Frame& f) {
    const FPBounds2 bounds = MapService::GetMapData(f).Bounds;
    for (auto [entity, movement, collider, active] :
         f.Filter<MovementTempComponent, ColliderComponent, IsActiveComponent>()) {
        // This skips the floor as well as the walls.
        if (IsSet(f, entity, Vars::disable_env_collision)) continue;
        const FP x = movement.DesiredPosition.X;
        // The limits apply to the centre of the body. With walls at -10 and 10 and a radius of
        // 0.4, x stays between -9.6 and 9.6.
        const FP left = bounds.Min().X + collider.Radius;
        const FP right = bounds.Max().X - collider.Radius;
        const FP inside = Clamp(x, left, right);
        // Standing exactly at the limit also counts as a collision, with a distance of 0. A
        // desired x of -10 with a limit of -9.6 reports 0.4.
        if (inside == left) {
            f.Signal(&IOnWallCollision::OnWallCollision, entity, Abs(x - left), WallSide::LeftWall);
        } else if (inside == right) {
            f.Signal(&IOnWallCollision::OnWallCollision, entity, Abs(x - right),
                     WallSide::RightWall);
        }
        movement.DesiredPosition.X = inside;
        movement.DesiredPosition.Y = Max(movement.DesiredPosition.Y, 0);
    }
}

/// Gradually moves overlapping fighters apart. If a wall stops one of them, the other one moves the
/// rest of the way.
void Separate(Frame& f, FP& p0, FP& p1, FP radius0, FP radius1) {
    // Expects `p0` to be the left fighter. If the two have swapped sides, the penetration exceeds
    // the sum of the radii.
    const FP penetration = radius0 + radius1 - (p1 - p0);
    if (penetration <= 0) return;
    const FPBounds2 bounds = MapService::GetMapData(f).Bounds;
    const auto clamp0 = [&](FP x) {
        return Clamp(x, bounds.Min().X + radius0, bounds.Max().X - radius0);
    };
    const auto clamp1 = [&](FP x) {
        return Clamp(x, bounds.Min().X + radius1, bounds.Max().X - radius1);
    };
    // Each fighter takes half of this tick's step. The step never exceeds the penetration, so the
    // fighters end up touching at most and don't jump apart.
    const FP half =
        Min(penetration, f.DeltaTime() * GameplayTuning::Get(f).MaxSeparationSpeed) * kHalf;
    const FP free0 = p0 - half;
    const FP free1 = p1 + half;
    const FP kept0 = clamp0(free0);
    const FP kept1 = clamp1(free1);
    // What a wall takes from one fighter is added to the other. With a limit of -9.6, fighters at
    // -9.6 and -9.2 and a half step of 0.05, the left one is held at -9.6 and the right one goes
    // to -9.15 and then to -9.1. The outer clamp keeps the added part inside the arena too.
    p0 = clamp0(kept0 - (free1 - kept1));
    p1 = clamp1(kept1 + (kept0 - free0));
}

void KeepFightersApart(Frame& f) {
    std::array<EntityRef, 2> fighters;
    for (auto [entity, team] : f.Filter<TeamComponent>()) {
        // Slot 0 is the left side, team 1. The order matters, since the distances below are taken
        // as right minus left.
        fighters[team.TeamID == 1 ? 0 : 1] = CollisionSystem::GetMainCollisionEntity(f, entity);
    }
    const auto [left, right] = fighters;
    if (!left || !right) return;
    FP& desired0 = DesiredX(f, left);
    FP& desired1 = DesiredX(f, right);
    FP p0 = desired0;
    FP p1 = desired1;
    const FP t0 = f.Get<Transform3D>(left).Position.X;
    const FP t1 = f.Get<Transform3D>(right).Position.X;
    if (IsSet(f, left, Vars::disable_char_collision) ||
        IsSet(f, right, Vars::disable_char_collision)) {
        // With a target of 0, the fighters may overlap fully but still can't pass each other. One
        // fighter with the variable is enough to switch the bodies off for both.
        CollisionSystem::ResolveGap(p0, p1, t1 - t0, p0 - t0, p1 - t1, 0);
    } else {
        const FP radius0 = f.Get<ColliderComponent>(left).Radius;
        const FP radius1 = f.Get<ColliderComponent>(right).Radius;
        const auto* buffer0 = f.TryGet<DistanceBufferTempComponent>(left);
        const auto* buffer1 = f.TryGet<DistanceBufferTempComponent>(right);
        FP extra;
        if (buffer0 && buffer1) {
            // Of two buffers the smaller one counts, so 0.3 and 0.5 add 0.3. A single buffer
            // counts in full.
            extra = Min(buffer0->DistanceBuffer, buffer1->DistanceBuffer) * kHalf * 2;
        } else if (buffer0 || buffer1) {
            extra = (buffer0 ? buffer0 : buffer1)->DistanceBuffer;
        }
        // `ResolveGap` stops the fighters from coming closer but accepts an overlap that existed
        // at the start of the tick. `Separate` then reduces that overlap by the radii alone, so
        // the extra distance never pushes apart fighters who already stand closer than it asks.
        CollisionSystem::ResolveGap(p0, p1, t1 - t0, p0 - t0, p1 - t1, extra + radius0 + radius1);
        Separate(f, p0, p1, radius0, radius1);
    }
    desired0 = p0;
    desired1 = p1;
}

// Only the assist gives way here. It is measured against the place where the enemy's main fighter
// stood at the start of the tick, not against the enemy's desired position.
void KeepAssistsApart(Frame& f) {
    for (auto [entity, benched, active, transform, movement, collider] :
         f.Filter<IsBenchedComponent, IsActiveComponent, Transform3D, MovementTempComponent,
                  ColliderComponent>()) {
        const EntityRef enemy = FightingUtils::GetEnemyTeamMainFighter(f, entity);
        if (!f.Has<FighterComponent>(entity) || !f.Exists(enemy) ||
            !IsSet(f, entity, Vars::enable_assist_collision)) {
            continue;
        }
        const auto* buffer = f.TryGet<DistanceBufferTempComponent>(entity);
        movement.DesiredPosition = CollisionSystem::ClampMovementToOpponent(
            f, collider, transform, movement.DesiredPosition, f.Get<ColliderComponent>(enemy),
            f.Get<Transform3D>(enemy), buffer ? buffer->DistanceBuffer : FP(), false);
    }
}

void KeepTeamsTogether(Frame& f) {
    if (IsSet(f, f.SingletonEntity<WorldComponent>(), Vars::disable_char_leash)) return;
    const auto left = CollisionSystem::GetLeashedEntities(f, TeamUtils::GetTeamByID(f, 1));
    const auto right = CollisionSystem::GetLeashedEntities(f, TeamUtils::GetTeamByID(f, 2));
    if (!f.Exists(left.Anchor) || !f.Exists(right.Anchor)) return;

    const FP length = GameplayTuning::Get(f).MaxDistanceBetweenPlayers;
    FP& p1 = DesiredX(f, left.Anchor);
    FP& p2 = DesiredX(f, right.Anchor);
    // The leash is measured between the edges of the bodies, so both radii are added to its
    // length.
    const FP excess = p2 - p1 -
                      (f.Get<ColliderComponent>(left.Anchor).Radius +
                       f.Get<ColliderComponent>(right.Anchor).Radius + length);
    if (excess > 0) {
        // Only movement away from the enemy counts. If the left anchor retreated by 0.1 and the
        // right one by 0.2, an excess of 0.3 moves the left one forward by 0.1 and the right one
        // by 0.2. An anchor that didn't retreat isn't dragged along.
        const FP away1 = Max(0, f.Get<Transform3D>(left.Anchor).Position.X - p1);
        const FP away2 = Max(0, p2 - f.Get<Transform3D>(right.Anchor).Position.X);
        const FP away = away1 + away2;
        p1 += (away < kNoMovement ? kHalf : away1 / away) * excess;
        p2 -= (away < kNoMovement ? kHalf : away2 / away) * excess;
    }
    // This comes after the correction of the anchors, because each leashed fighter is limited by
    // the final position of the enemy's anchor.
    for (const auto& [leashed, anchor] :
         {std::pair{left.Leashed, right.Anchor}, {right.Leashed, left.Anchor}}) {
        if (!leashed) continue;
        FPVector3& position = f.Get<MovementTempComponent>(leashed).DesiredPosition;
        position = CollisionSystem::ClampToPoint(
            position, f.Get<MovementTempComponent>(anchor).DesiredPosition,
            f.Get<ColliderComponent>(anchor).Radius + f.Get<ColliderComponent>(leashed).Radius,
            length, !IsSet(f, leashed, Vars::disable_char_collision));
    }
}

/// When projectiles of opposing teams meet, the one with the lower priority ends. With equal
/// priorities, both end.
void StopProjectiles(Frame& f) {
    // Projectiles beyond this number are left out of the test and pass through the others.
    constexpr int kMaxColliders = 32;
    // These are half sizes: the boxes are 0.1 wide and 2 high, whatever radius the collider has.
    constexpr FPVector2 kExtents{0.05_fp, 1};

    std::array<EntityRef, kMaxColliders> colliders;
    int count = 0;
    for (auto [entity, member, transform, movement, collider, active] :
         f.Filter<TeamMember, Transform3D, MovementTempComponent, ColliderComponent,
                  IsActiveComponent>(Without<FighterComponent>{})) {
        if (count < kMaxColliders) colliders[count++] = entity;
    }
    for (int i = 0; i < count; ++i) {
        for (int j = i + 1; j < count; ++j) {
            const EntityRef a = colliders[i];
            const EntityRef b = colliders[j];
            if (f.Get<TeamMember>(a).TeamEntity == f.Get<TeamMember>(b).TeamEntity) continue;
            const FPVector2 from = f.Get<Transform3D>(a).Position.XY();
            const FPVector2 fromB = f.Get<Transform3D>(b).Position.XY();
            // These are references, so a projectile stopped by one pair sweeps only its shortened
            // way in the pairs that follow.
            FPVector3& to = f.Get<MovementTempComponent>(a).DesiredPosition;
            FPVector3& toB = f.Get<MovementTempComponent>(b).DesiredPosition;
            const FPVector2 way = to.XY() - from;
            const auto hit = CollisionSystem::TestSweptBox({from, kExtents}, way, {fromB, kExtents},
                                                           toB.XY() - fromB);
            if (!hit) continue;
            // Both projectiles use the x that `a` has at the impact. If `a` goes from 0 to 1 and
            // `b` from 1 to 0, they meet at time 0.45 and x is 0.45.
            const FP x = from.X + hit->CollisionTime * way.X;
            const int32_t priority = f.Get<ColliderComponent>(a).Priority;
            const int32_t priorityB = f.Get<ColliderComponent>(b).Priority;
            if (priority <= priorityB) {
                to.X = x;
                f.Signal(&IOnProjectileCollision::OnProjectileCollision, a);
            }
            if (priorityB <= priority) {
                toB.X = x;
                f.Signal(&IOnProjectileCollision::OnProjectileCollision, b);
            }
        }
    }
}

void Move(Frame& f) {
    for (auto [entity, transform, movement, active] :
         f.Filter<Transform3D, MovementTempComponent, IsActiveComponent>()) {
        const FPVector3 from = transform.Position;
        // The copy keeps the values for the signal independent of the component while the handlers
        // run.
        const MovementTempComponent wanted = movement;
        transform.Position = wanted.DesiredPosition;
        f.Signal(&IOnMoveComplete::OnMoveComplete, entity, from, wanted.DesiredPosition,
                 wanted.IsTeleport);
        // A desired position and its distance buffer serve for one move. An entity that gets no
        // new position is skipped by the filters in the next tick.
        f.Remove<MovementTempComponent>(entity);
        f.Remove<DistanceBufferTempComponent>(entity);
    }
}

}  // namespace

void CollisionSystem::Update(Frame& f) {
    ReadRadii(f);
    KeepInsideTheArena(f);
    KeepFightersApart(f);
    KeepAssistsApart(f);
    KeepTeamsTogether(f);
    StopProjectiles(f);
    Move(f);
}

EntityRef CollisionSystem::GetMainCollisionEntity(Frame& f, EntityRef team) {
    const EntityRef main = TeamUtils::GetMainFighter(f, team);
    const EntityRef bench = TeamUtils::GetBenchFighter(f, team);
    // A benched fighter can only take the main fighter's place while it is active and solid. The
    // main fighter is the fallback and isn't checked.
    if (!f.Has<IsActiveComponent>(bench) || IsSet(f, bench, Vars::disable_char_collision)) {
        return main;
    }
    const FP ahead = f.Get<Transform3D>(bench).Position.X - f.Get<Transform3D>(main).Position.X;
    // Ahead means further right for team 1 and further left for team 2. At equal positions the
    // main fighter is chosen.
    return (f.Get<TeamComponent>(team).TeamID == 1 ? ahead > 0 : ahead < 0) ? bench : main;
}

CollisionSystem::LeashedEntities CollisionSystem::GetLeashedEntities(Frame& f, EntityRef team) {
    LeashedEntities entities{TeamUtils::GetMainFighter(f, team),
                             TeamUtils::GetBenchFighter(f, team)};
    auto& [anchor, leashed] = entities;
    const auto phase = FightingUtils::TryGetAttackPhase(f, leashed);
    // While a benched fighter attacks, before its recovery, the team's rear fighter becomes the
    // anchor. If team 1 has its main fighter at 2 and the attacker at 0, the two swap roles, and
    // the leash to the enemy is measured from 0.
    if (phase && *phase != AttackPhase::Recovery) {
        const FP ahead =
            f.Get<Transform3D>(anchor).Position.X - f.Get<Transform3D>(leashed).Position.X;
        if (f.Get<TeamComponent>(team).TeamID == 1 ? ahead > 0 : ahead < 0) {
            std::swap(anchor, leashed);
        }
    }
    // This must follow the swap, since it applies to whichever fighter ended up as the leashed
    // one.
    if (!f.Has<IsActiveComponent>(leashed) || FightingUtils::IsTaggingOut(f, leashed)) leashed = {};
    return entities;
}

void CollisionSystem::ResolveGap(FP& desiredPos0, FP& desiredPos1, FP startGap, FP delta0X,
                                 FP delta1X, FP target) {
    // A smaller distance at the start lowers the target, so fighters who already overlap aren't
    // thrown apart in one tick. Fighters who start on swapped sides get a gap of 0.
    const FP gap = Max(0, Min(startGap, target));
    const FP overlap = gap - (desiredPos1 - desiredPos0);
    if (overlap <= 0) return;
    const FP towards0 = Max(0, delta0X);
    const FP towards1 = Max(0, -delta1X);
    const FP both = towards0 + towards1;
    // Say the fighters start at 0 and 2, want 1.2 and 1.6, and the target is 0.8. The overlap is
    // 0.4 and the movements are 1.2 and 0.4, so the left one gives back three quarters and ends at
    // 0.9, the right one at 1.7.
    const FP share = both < kNoMovement ? kHalf : towards0 / both;
    desiredPos0 -= share * overlap;
    desiredPos1 += (1 - share) * overlap;
}

FPVector3 CollisionSystem::ClampToPoint(FPVector3 position, const FPVector3& point, FP buffer,
                                        FP maxDistance, bool preserveSide) {
    const FP far = buffer + maxDistance;
    const bool isRight = position.X >= point.X;
    // With a point at 5, a buffer of 0.8 and a distance of 4, the right side allows 5.8 to 9.8 and
    // the left side 0.2 to 4.2. Without `preserveSide` the whole range from 0.2 to 9.8 is allowed.
    // The side is that of the given position, and a position equal to the point counts as right.
    position.X = Clamp(position.X, point.X + (preserveSide && isRight ? buffer : -far),
                       point.X + (preserveSide && !isRight ? -buffer : far));
    return position;
}

FPVector3 CollisionSystem::ClampMovementToPoint(const Frame& f, const ColliderComponent& collider,
                                                const Transform3D& transform, FPVector3 destination,
                                                const FPVector3& point, FP buffer,
                                                bool enableLeash) {
    const FP distance = collider.Radius + buffer;
    const FP length = enableLeash ? GameplayTuning::Get(f).MaxDistanceBetweenPlayers : FP();
    // The side depends on where the entity stands, not on the destination, so a fast move can't
    // jump over the point. From 0 towards 4, with the point at 3 and a distance of 0.8, it stops
    // at 2.2.
    if (point.X > transform.Position.X) {
        const FP near = point.X - distance;
        destination.X = Clamp(destination.X, enableLeash ? near - length : kLeast, near);
    } else {
        const FP near = point.X + distance;
        destination.X = Clamp(destination.X, near, enableLeash ? near + length : kMost);
    }
    return destination;
}

FPVector3 CollisionSystem::ClampMovementToOpponent(
    const Frame& f, const ColliderComponent& collider, const Transform3D& transform,
    const FPVector3& destination, const ColliderComponent& otherCollider,
    const Transform3D& otherTransform, FP additionalDistance, bool enableLeash) {
    // The called function adds only the mover's own radius, so the opponent's radius goes into the
    // buffer.
    return ClampMovementToPoint(f, collider, transform, destination, otherTransform.Position,
                                otherCollider.Radius + additionalDistance, enableLeash);
}

std::optional<CollisionSystem::SweptHit> CollisionSystem::TestSweptBox(const FPBounds2& a,
                                                                       FPVector2 va,
                                                                       const FPBounds2& b,
                                                                       FPVector2 vb) {
    struct Span {
        FP Entry = -32768;
        FP Exit = 32768;
    };
    // Returns the time span in which the Minkowski difference of the boxes, moving by `v`, contains
    // the origin along one axis.
    const auto overlap = [](FP min, FP max, FP v) -> std::optional<Span> {
        // Without relative movement along this axis, the boxes are either apart for the whole tick
        // or overlap all the time. In the second case the wide default span leaves the decision to
        // the other axis. This also avoids dividing by zero.
        if (v == 0) return max < 0 || min > 0 ? std::nullopt : std::optional(Span());
        const FP inverse = 1 / v;
        // A negative speed reaches the upper edge first, so the ends are swapped to keep the entry
        // before the exit.
        return inverse > 0 ? Span{min * inverse, max * inverse}
                           : Span{max * inverse, min * inverse};
    };
    // Treats `a` as standing still and gives `b` the whole relative movement. For boxes at 0 and 1
    // with half widths of 0.05 that move towards each other by 1, v is -2 and the difference spans
    // -1.1 to -0.9, so the entry is 0.45 and the exit 0.55.
    const FPVector2 v = vb - va;
    const FPBounds2 difference{a.Center - b.Center, a.Extents + b.Extents};
    const auto x = overlap(difference.Min().X, difference.Max().X, v.X);
    const auto y = overlap(difference.Min().Y, difference.Max().Y, v.Y);
    if (!x || !y) return std::nullopt;
    // The boxes meet once they overlap on both axes, so the later entry counts.
    const FP enter = Max(x->Entry, y->Entry);
    // Boxes that overlap before the tick begins have a negative entry and give no hit. An entry
    // after the earlier exit means that the axes overlap at different times.
    if (enter < 0 || enter > 1 || enter > Min(x->Exit, y->Exit)) return std::nullopt;
    // The normal lies on the axis that closed last and points against the relative movement. Equal
    // entries choose y.
    const FPVector2 normal =
        x->Entry > y->Entry ? FPVector2{v.X > 0 ? -1 : 1, 0} : FPVector2{0, v.Y > 0 ? -1 : 1};
    return SweptHit{enter, normal};
}

void WallCollisionSystem::OnWallCollision(Frame& f, EntityRef victim, FP xSpeed, WallSide) {
    ShouldWallReact(f, victim, xSpeed);
}

bool WallCollisionSystem::ShouldWallReact(Frame&, EntityRef, FP) { return false; }

}  // namespace simulation
