#pragma once

#include "simulation/fight/fighters/FighterStateAbilityBase.h"

/// The states of fighters that were hit, and of dead ones. The context holds the hit.
namespace simulation {

/// Plays the hit's reaction and holds the fighter for the hit's stun time. Serves blocked hits too.
class FighterStateHitReact : public FighterState {
public:
    AssetRef<EffectData> HitStunEffectData;
    AssetRef<AbilityData> AirHitStunAbility;
    // The parts of the reaction's animation after which it may end, from 0 to 1.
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

/// Gets up as soon as it can.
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

/// Thrown up and back.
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

/// Lies there until it was replaced, then leaves for the bench.
class FighterStateDeadIdle : public FighterStateDead {
public:
    FP MaxTimeInState;  // in seconds
    OBJECT_FIELDS(FighterStateDeadIdle, FighterStateDead, MaxTimeInState)
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
};

}  // namespace simulation
