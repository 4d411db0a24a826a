/*
 * Measures moves, stuns and frame advantage in a training fight. `Update` works in stages that
 * build on one another: `UpdateSide` finds the move and phase of each side, `UpdateStun` places a
 * stun on the opponent's timeline, and `UpdateExchange` compares when the two sides became free.
 * Timelines are built once from ability data and cached in `_timelines`, and the sides keep
 * pointers into that cache. Where the simulation offers no elapsed time, a `FrameCount` carries on
 * from the last known one.
 */
#include "devtools/framedata/FrameDataTracker.h"

#include <algorithm>

#include "devtools/framedata/FrameDataSettings.h"
#include "fight/core/Frames.h"
#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/effects/AbilitySystem.h"
#include "simulation/fight/effects/FighterEffects.h"
#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fight/effects/VariableEffects.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/setup/RuntimeConfig.h"
#include "simulation/variables/VariableConstants.h"

namespace devtools {

using simulation::AttributeEffectData, simulation::HitEventEffectData;
using simulation::EntityRef, simulation::Frame, simulation::FP;
using simulation::FighterStateMachineComponent, simulation::SpawnProjectileEffectData;

namespace FightingUtils = simulation::FightingUtils;
namespace Vars = simulation::VariableConstants;

namespace {

// Hits and projectiles give the active bands, and the latest of them also gives the stun. Recovery
// and advantage are then derived from that last hit, so they come after the loop.
MoveTimeline Build(const Frame& f, const simulation::AbilityData& ability, std::string name) {
    MoveTimeline move{.MoveName = std::move(name)};
    int lastHit = 0;
    for (const auto reference : ability.EffectData) {
        const auto* const effect = f.FindAsset(reference);
        if (!effect) continue;
        const int start = RoundToInt(effect->StartTime);
        const auto* hit = dynamic_cast<const HitEventEffectData*>(effect);
        const auto* const projectile = dynamic_cast<const SpawnProjectileEffectData*>(effect);
        if (hit || projectile) {
            const int lasts = hit ? RoundToInt(Max(hit->Duration, 0)) : 0;
            // The end is exclusive and the final frame still counts: a hit at 10 that lasts 2
            // gives the band 10 to 13. A projectile is active only on the frame that spawns it.
            move.Bands.push_back({start, start + lasts + 1});
            // Effects may come in any order, so an earlier hit adds its band but doesn't replace
            // the stun of a later one. Of two hits with the same start, the one listed last
            // counts.
            if (start < lastHit) continue;
            if (projectile) hit = f.FindAsset(projectile->HitData);
            lastHit = start;
            move.LastHitHitStun = hit ? RoundToInt(hit->HitStunTime) : 0;
            move.LastHitBlockStun = hit ? RoundToInt(hit->BlockStunTime) : 0;
            move.LastHitIsProjectile = projectile != nullptr;
        } else if (const auto* const attribute = dynamic_cast<const AttributeEffectData*>(effect);
                   attribute && attribute->Variable == Vars::attack_window) {
            // With several attack windows, the latest end counts.
            move.AttackWindowEnd =
                std::max(move.AttackWindowEnd, RoundToInt(effect->StartTime + effect->Duration));
        }
    }
    // An attack window that outlasts the ability lengthens the move: a window to 34 and a duration
    // of 30 give 34 frames.
    move.TotalFrames = move.StunAxisFrames =
        std::max(move.AttackWindowEnd, CeilToInt(ability.Duration));
    if (!move.HasHits()) {
        // Cleared only after it has counted towards `TotalFrames`.
        move.AttackWindowEnd = 0;
        return move;
    }
    // `StartupFrames` and `PhaseAt` rely on this order.
    std::ranges::sort(move.Bands, {}, &ActiveBand::Start);
    // Leaves room for the whole stun of the last hit: a hit at 10 with 24 frames of stun needs an
    // axis of 34, even if the move takes 30.
    move.StunAxisFrames =
        std::max(move.TotalFrames, lastHit + std::max(move.LastHitHitStun, move.LastHitBlockStun));
    move.StartupFrames = move.Bands.front().Start;
    // Runs from the start of the last hit to the end of the attack window, or of the move if there
    // is no window. A last hit at 10 in a move of 30 frames leaves 20, so 24 frames of hit stun
    // give +4 on hit, and 14 of block stun give -6 on block.
    move.RecoveryFrames =
        (move.AttackWindowEnd > 0 ? move.AttackWindowEnd : move.TotalFrames) - lastHit;
    move.OnHit = move.LastHitHitStun - move.RecoveryFrames;
    move.OnBlock = move.LastHitBlockStun - move.RecoveryFrames;
    return move;
}

/// Returns the latest effect that stuns the fighter, or null if there is none.
const simulation::EffectInstanceComponent* FindStun(const Frame& f, EntityRef fighter) {
    const simulation::EffectInstanceComponent* newest = nullptr;
    const auto* const effects = f.TryGet<simulation::EffectComponent>(fighter);
    if (!effects) return nullptr;
    for (const EntityRef entity : f.Resolve(effects->Effects)) {
        const auto* const effect = f.TryGet<simulation::EffectInstanceComponent>(entity);
        if (!effect || effect->IsStopped) continue;
        const auto* const data =
            f.FindAsset(simulation::AssetRef<AttributeEffectData>(effect->EffectData));
        if (!data || data->Variable != Vars::hit_stun) continue;
        // Several stuns can be present at once. The most recently started one counts, and the
        // first found wins a tie.
        if (!newest || effect->StartWorldTick > newest->StartWorldTick) newest = effect;
    }
    return newest;
}

/// Returns the frame of the opponent's move at which the hit that stuns the fighter begins.
std::optional<int> FindCause(const Frame& f, const SideState& side, const SideState& opponent) {
    const auto* const state = f.TryGet<FighterStateMachineComponent>(side.Entity);
    const auto* const reaction =
        state ? state->Context.Context.TryAs<simulation::FighterStateHitReactContext>() : nullptr;
    // Only a hit by this opponent can be placed on this opponent's timeline.
    if (!reaction || !opponent.Timeline || reaction->HitResult.Attacker != opponent.Entity) {
        return std::nullopt;
    }
    const auto* const hit = f.FindAsset(reaction->HitResult.HitData.OriginalStaticData);
    if (!hit) return std::nullopt;
    const int start = RoundToInt(hit->StartTime);
    const auto& bands = opponent.Timeline->Bands;
    // The start is rounded as in `Build`, so the two can be compared exactly. A hit that matches
    // no band isn't placed, and the caller estimates the start instead.
    const bool isInMove = std::ranges::find(bands, start, &ActiveBand::Start) != bands.end();
    return isInMove ? std::optional(start) : std::nullopt;
}

/// Updates the side's stun and its position on the timeline of the opponent's move.
void UpdateStun(const Frame& f, SideState& side, const SideState& opponent) {
    if (!side.Valid) return;
    if (side.Phase != FramePhase::HitStun && side.Phase != FramePhase::BlockStun) {
        // The last count seen may fall short of the full length, so it is completed once, on the
        // first update after the stun.
        if (side.WasStunned && side.StunStartElapsed >= 0) side.StunElapsedFrames = side.StunFrames;
        side.WasStunned = false;
        side.StunEffectStartTick = -1;
        side.StunCount.Stop();
        return;
    }
    const bool isBlock = side.Phase == FramePhase::BlockStun;
    const int opponentElapsed = opponent.MoveActive ? opponent.ElapsedFrames : 0;
    const auto* const effect = FindStun(f, side.Entity);
    const int elapsed = effect ? FloorToInt(effect->TimeElapsed) : 0;
    // The start tick is compared too, so an effect that returns under the same ID begins a new
    // stun.
    if (effect &&
        (effect->ID != side.StunEffectId || effect->StartWorldTick != side.StunEffectStartTick)) {
        side.StunEffectId = effect->ID;
        side.StunEffectStartTick = effect->StartWorldTick;
        // Without a known cause, the start is counted back from the present: at frame 18 of the
        // opponent's move, a stun that has run for 5 frames began at 13.
        side.StunStartElapsed =
            FindCause(f, side, opponent).value_or(std::max(0, opponentElapsed - elapsed));
        side.StunFrames = std::max(1, RoundToInt(effect->Duration));
        side.StunIsBlock = isBlock;
    } else if (!effect && !side.WasStunned) {
        // The stun has begun without an effect to read, so its expected length comes from the last
        // hit of the opponent's move, and `StunCount` starts at 0.
        const MoveTimeline* const cause = opponent.Timeline;
        side.StunStartElapsed = FindCause(f, side, opponent).value_or(opponentElapsed);
        side.StunFrames = !cause ? 0 : isBlock ? cause->LastHitBlockStun : cause->LastHitHitStun;
        side.StunIsBlock = isBlock;
        side.StunElapsedFrames = 0;
        side.StunCount.Follow(f, 0);
    }
    if (side.StunStartElapsed >= 0) {
        // Following the effect lets the count go on from the right place if the effect disappears
        // while the stun lasts. Counting pauses while the fighter is frozen.
        if (effect) side.StunCount.Follow(f, elapsed);
        side.StunElapsedFrames =
            effect ? elapsed
                   : side.StunCount.Advance(f, side.StunElapsedFrames,
                                            f.Has<simulation::FreezeComponent>(side.Entity));
        // A stun that outlasts its expected length stretches it, so the elapsed frames don't
        // exceed the total.
        side.StunFrames = std::max(side.StunFrames, side.StunElapsedFrames);
    }
    side.WasStunned = true;
}

// A closed attack window keeps a side busy even without a move or a stun. The frame is recorded
// only on the change from busy to free, for `UpdateExchange` to compare.
void UpdateBusy(const Frame& f, SideState& side) {
    const bool isStunned = side.Phase == FramePhase::HitStun || side.Phase == FramePhase::BlockStun;
    const bool isBusy =
        side.Valid && (side.MoveActive || isStunned ||
                       FightingUtils::IsNormalAttackWindowClosed(fight::ForQuery(f), side.Entity));
    if (side.Busy && !isBusy) side.BecameFreeFrame = f.Number();
    side.Busy = isBusy;
}

// `LastMeasuredAdvantage` is kept, so the previous result stays until another is measured. The
// start tick of -1 makes a running stun effect count as new on the next update.
void ResetExchange(SideState& side) {
    side.StunElapsedFrames = 0;
    side.StunStartElapsed = side.StunEffectStartTick = -1;
    side.StunCount.Stop();
    side.AttackedThisExchange = side.WasBusyThisExchange = false;
}

}  // namespace

// Expects the bands sorted by start. A gap between two bands counts as startup of the next: with
// bands 5 to 7 and 12 to 14, frame 6 is active, 9 is startup and 14 is recovery.
FramePhase MoveTimeline::PhaseAt(int frame) const {
    if (!HasHits()) return frame < TotalFrames ? FramePhase::Startup : FramePhase::Recovery;
    for (const ActiveBand& band : Bands) {
        if (frame < band.Start) return FramePhase::Startup;
        if (frame < band.EndExclusive) return FramePhase::Active;
    }
    return FramePhase::Recovery;
}

// Takes over a time known from the simulation, from which `Advance` can continue.
void FrameCount::Follow(const Frame& f, FP elapsed) {
    _elapsed = elapsed;
    _lastFrame = f.Number();
}

// Adds the frames since the last call, scaled by the time modifier. The fraction is kept and only
// the result is rounded down: from 4 at half speed, the next two frames return 4 and 5. A count
// without a last frame begins at `elapsed`, and a second call for the same frame adds nothing.
int FrameCount::Advance(const Frame& f, int elapsed, bool isPaused) {
    if (_lastFrame < 0) {
        _elapsed = elapsed;
    } else if (f.Number() > _lastFrame && !isPaused) {
        _elapsed += f.TimeModifier() * (f.Number() - _lastFrame);
    }
    // Moves on during a pause too, so the paused frames aren't added afterwards.
    _lastFrame = f.Number();
    return FloorToInt(_elapsed);
}

FrameDataTracker& FrameDataTracker::Instance() {
    static FrameDataTracker tracker;
    return tracker;
}

// Replaces the sides together with the cache that their `Timeline` pointers lead into.
void FrameDataTracker::Reset() { *this = {}; }

void FrameDataTracker::Update(const Frame* frame) {
    if (!frame || !frame->Context().RuntimeConfig<simulation::RuntimeConfig>().IsTraining) {
        if (_isActive) Reset();
        return;
    }
    _isActive = true;
    // `_isActive` is already set here, so the joints gizmo can draw while these overlays are off.
    if (!FrameDataDebugSettings::AnyEnabled()) return;
    // A side whose team isn't in this frame stays invalid.
    _left.Valid = _right.Valid = false;
    for (const auto [entity, team] : frame->Filter<simulation::TeamComponent>()) {
        SideState& side = team.TeamID == 1 ? _left : _right;
        side.TeamID = team.TeamID;
        UpdateSide(*frame, side, team.MainFighter);
    }
    // Each call reads the opponent's move and elapsed frames, so both sides have to be updated
    // first.
    UpdateStun(*frame, _left, _right);
    UpdateStun(*frame, _right, _left);
    UpdateExchange(*frame);
}

void FrameDataTracker::UpdateSide(const Frame& f, SideState& side, EntityRef fighter) {
    side.Entity = fighter;
    side.Valid = f.Exists(fighter);
    side.MoveActive = false;
    side.Phase = FramePhase::Neutral;
    if (!side.Valid) return;
    if (const MoveTimeline* const move = FollowMove(f, side)) {
        // The pointer stays after the move ends, as the opponent's stun and the count at rest
        // still need it.
        side.Timeline = move;
        side.MoveActive = true;
        side.Phase = move->PhaseAt(side.ElapsedFrames);
        return;
    }
    if (FightingUtils::IsHitStunned(fight::ForQuery(f), fighter) ||
        FightingUtils::IsHitReacting(f, fighter)) {
        using enum simulation::FightingEntityState;
        const auto state = FightingUtils::GetState(f, fighter);
        const bool isBlocking = state == Block || state == BlockReact;
        side.Phase = isBlocking ? FramePhase::BlockStun : FramePhase::HitStun;
        // A stun interrupts the move, so its remaining frames must not go on counting.
        side.MoveCount.Stop();
        return;
    }
    // While the fighter is idle, the remaining frames of its last move continue to pass.
    const auto* const state = f.TryGet<FighterStateMachineComponent>(fighter);
    const bool isAtRest = !state || state->Context.Context.Kind == 0;
    if (side.Timeline && side.ElapsedFrames < side.Timeline->TotalFrames && isAtRest) {
        side.ElapsedFrames =
            std::min(side.MoveCount.Advance(f, side.ElapsedFrames), side.Timeline->TotalFrames);
    } else {
        side.MoveCount.Stop();
    }
}

const MoveTimeline* FrameDataTracker::FollowMove(const Frame& f, SideState& side) {
    const auto attack = FightingUtils::TryGetCurrentAttackAbility(f, side.Entity);
    const auto* const state = f.TryGet<FighterStateMachineComponent>(side.Entity);
    const auto* const context =
        state ? state->Context.Context.TryAs<simulation::FighterStateAttackContext>() : nullptr;
    if (!attack || attack->Type == simulation::AttackType::None || !context ||
        !FightingUtils::IsAttacking(f, side.Entity)) {
        return nullptr;
    }
    const MoveTimeline* const move = TimelineOf(f, side.Entity, context->AnimName);
    if (!move) return nullptr;
    const auto* const abilities = f.TryGet<simulation::AbilityComponent>(side.Entity);
    const auto time =
        abilities ? simulation::AbilitySystem::TryGetAbilityTime(f, *abilities, attack->InstanceID)
                  : std::nullopt;
    // An ability without a time is treated as having run to its end.
    const FP elapsed = time.value_or(move->TotalFrames);
    side.ElapsedFrames = std::min(FloorToInt(elapsed), move->TotalFrames);
    // Gives `UpdateSide` the point from which to count on once the fighter is at rest.
    side.MoveCount.Follow(f, elapsed);
    return move;
}

const MoveTimeline* FrameDataTracker::TimelineOf(
    const Frame& f, EntityRef fighter, simulation::AssetRef<simulation::AnimString> animation) {
    const auto* const combat = f.TryGet<simulation::CombatComponent>(fighter);
    if (!combat || !animation) return nullptr;
    // The entry is made even if the data isn't found, so a failed lookup isn't repeated on each
    // frame. Fighters with the same combat data share their timelines.
    const auto [entry, isNew] = _timelines.try_emplace({combat->Info.Id, animation.Id});
    std::optional<MoveTimeline>& move = entry->second;
    if (isNew) {
        const auto* const info = f.FindAsset(combat->Info);
        const auto* const name = f.FindAsset(animation);
        const auto* const ability =
            info && name ? f.FindAsset(info->GetAbilityData(name->Value)) : nullptr;
        if (ability) move = Build(f, *ability, name->Value);
    }
    return move ? &*move : nullptr;
}

// An exchange begins when either side becomes busy and ends when both are free. The flags gathered
// in between decide what can be measured at the end.
void FrameDataTracker::UpdateExchange(const Frame& f) {
    UpdateBusy(f, _left);
    UpdateBusy(f, _right);
    const bool areFree = !_left.Busy && !_right.Busy;
    if (!_exchangeInProgress) {
        if (areFree) return;
        _exchangeInProgress = true;
        ++_exchangeId;
        ResetExchange(_left);
        ResetExchange(_right);
    }
    for (SideState* const side : {&_left, &_right}) {
        side->AttackedThisExchange |= side->MoveActive;
        side->WasBusyThisExchange |= side->Busy;
    }
    if (!areFree) return;
    _exchangeInProgress = false;
    // If one side was never busy, there is nothing to compare, and an attacker's old value is
    // cleared.
    const bool isMeasurable = _left.WasBusyThisExchange && _right.WasBusyThisExchange;
    // Positive if the left side was free first: free at frames 120 and 124, the left side gets +4
    // and the right -4.
    const int leftIsEarlier = _right.BecameFreeFrame - _left.BecameFreeFrame;
    const auto measure = [&](SideState& side, int advantage) {
        // A side that didn't attack keeps the value of its last attack.
        if (!side.AttackedThisExchange) return;
        side.LastMeasuredAdvantage = isMeasurable ? std::optional(advantage) : std::nullopt;
    };
    measure(_left, leftIsEarlier);
    measure(_right, -leftIsEarlier);
}

}  // namespace devtools
