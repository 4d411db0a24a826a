#pragma once

#include "simulation/fight/fighters/FighterStateAbilityBase.h"

/// The states of dead fighters and of fighters that were hit. The context contains the hit.
namespace simulation {

/// Plays the hit's reaction and keeps the fighter stunned for the hit's stun time. Also used for
/// blocked hits.
class FighterStateHitReact : public FighterState {
public:
    AssetRef<EffectData> HitStunEffectData;
    AssetRef<AbilityData> AirHitStunAbility;
    // How much of the reaction's animation must have played before each transition, from 0 to 1.
    FP AirBlendOutTime;
    FP HitReactBlendOutTime;
    FP HitReactToDeadBlendOutTime;
    FP HitReactToStunBlendOutTime;
    OBJECT_FIELDS(FighterStateHitReact, FighterState, HitStunEffectData, AirHitStunAbility,
                  AirBlendOutTime, HitReactBlendOutTime, HitReactToDeadBlendOutTime,
                  HitReactToStunBlendOutTime)

    void OnEnter(Frame& f, FighterStateContext& context) const override;
    void OnExit(Frame& f, FighterStateContext& context) const override;
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;

private:
    bool ShouldFall(Frame& f, EntityRef fighter, const FighterStateHitReactContext& reaction) const;
};

class FighterStateHitReactFallLoop : public FighterStateAbilityBase {
public:
    FP BlendHeightStart;
    FP BlendHeightEnd;
    FP BlendTimeStart;
    FP BlendTimeEnd;
    FP IgnoreAnimHeightThreshold;
    OBJECT_FIELDS(FighterStateHitReactFallLoop, FighterStateAbilityBase, BlendHeightStart,
                  BlendHeightEnd, BlendTimeStart, BlendTimeEnd, IgnoreAnimHeightThreshold)

protected:
    AssetRef<AnimString> GetAnimStateName(const Frame& f,
                                          const FighterStateContext& context) const override;
    FP GetAnimBlendTime(const Frame& f, const FighterStateContext& context) const override;
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
    bool CanBeStunInterrupted() const override { return false; }
};

/// Lies on the ground, and gets up as soon as possible.
class FighterStateHitReactKnockdownIdle : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateHitReactKnockdownIdle, FighterStateAbilityBase)
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;

protected:
    bool CanBeStunInterrupted() const override { return false; }
};

class FighterStateHitReactFallLand : public FighterStateHitReactKnockdownIdle {
public:
    OBJECT_FIELDS(FighterStateHitReactFallLand, FighterStateHitReactKnockdownIdle)
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;
};

class FighterStateGetUp : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateGetUp, FighterStateAbilityBase)

protected:
    bool CanBeStunInterrupted() const override { return false; }
};

class FighterStateHitReactWall : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateHitReactWall, FighterStateAbilityBase)
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    bool CanBeStunInterrupted() const override { return false; }
};

/// The fighter is thrown up and back.
class FighterStateStagger : public FighterStateAbilityBase {
public:
    FP KnockUpDistance;
    FP KnockUpGravityScale;
    FP KnockBackDistance;
    FP KnockupFloatTime;
    OBJECT_FIELDS(FighterStateStagger, FighterStateAbilityBase, KnockUpDistance,
                  KnockUpGravityScale, KnockBackDistance, KnockupFloatTime)

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    void OnPostExit(Frame& f, FighterStateContext& context) const override;
    bool ShouldExit(Frame&, const FighterStateContext&) const override { return false; }
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
    bool CanBeStunInterrupted() const override { return false; }
};

class FighterStateDead : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateDead, FighterStateAbilityBase)
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    bool CanBeStunInterrupted() const override { return false; }
};

/// The dead fighter stays on the ground until it has been replaced, then moves to the bench.
class FighterStateDeadIdle : public FighterStateDead {
public:
    FP MaxTimeInState;  // in seconds
    OBJECT_FIELDS(FighterStateDeadIdle, FighterStateDead, MaxTimeInState)
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
};

}  // namespace simulation
