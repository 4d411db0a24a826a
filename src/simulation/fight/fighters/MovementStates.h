/*
 * Declares the states as shared, tunable data with const hooks: what changes during a state lives
 * in the FighterStateContext passed to each hook, not in these objects. Most derive from
 * FighterStateAbilityBase and override just the hooks where they differ from it.
 * FighterStateCustom derives from FighterState directly and handles entry, update and exit itself.
 */
#pragma once

#include "simulation/fight/fighters/FighterStateAbilityBase.h"

/// The states of fighters that are neither attacking nor reacting to a hit.
namespace simulation {

// Entering it marks the fighter as active and alive and removes the dead marker. It leaves by
// itself for running, falling or landing.
class FighterStateIdle : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateIdle, FighterStateAbilityBase)

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
};

/// Runs towards the opponent. The animation is scaled to a constant speed.
class FighterStateRun : public FighterStateAbilityBase {
public:
    FP RunSpeed;  // per second
    OBJECT_FIELDS(FighterStateRun, FighterStateAbilityBase, RunSpeed)

protected:
    FP GetAnimRootMotionScalar(const Frame& f, const FighterStateContext& context,
                               AssetRef<AnimString> name) const override;
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
};

// Launches the fighter once on entry with the three values below, then waits until the fighter
// falls.
class FighterStateJump : public FighterStateAbilityBase {
public:
    FP JumpHeight;
    FP FloatTime;
    FP GravityScale;
    OBJECT_FIELDS(FighterStateJump, FighterStateAbilityBase, JumpHeight, FloatTime, GravityScale)

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
};

// Lasts until the fighter is about to land, or ends in Idle if it is already on the ground.
class FighterStateJumpFallLoop : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateJumpFallLoop, FighterStateAbilityBase)

protected:
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
};

/// Slides towards the opponent and attacks when the opponent is in range.
class FighterStateDashBase : public FighterStateAbilityBase {
public:
    // Multiplied by the fighter's dash_speed variable on entry, so this is the speed at a factor
    // of 1.
    FP DashSpeed;
    OBJECT_FIELDS(FighterStateDashBase, FighterStateAbilityBase, DashSpeed)

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    void OnPostExit(Frame& f, FighterStateContext& context) const override;
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
};

/// The start of a dash.
class FighterStateDash : public FighterStateDashBase {
public:
    // Frames since the start of the dash during which it can't turn into an attack, even if the
    // opponent is in range. At 0 the first update may attack.
    int32_t MinimumDashFrames = 0;
    OBJECT_FIELDS(FighterStateDash, FighterStateDashBase, MinimumDashFrames)

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
};

// A single push on entry, made with the knockback system from the start position in the context.
// Distance and Deceleration shape that push.
class FighterStateDodge : public FighterStateAbilityBase {
public:
    FP Distance;
    FP Deceleration;
    OBJECT_FIELDS(FighterStateDodge, FighterStateAbilityBase, Distance, Deceleration)

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
};

// Leaving this state starts the parry cooldown, which keeps a player from parrying again at once
// by releasing and pressing block.
class FighterStateBlock : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateBlock, FighterStateAbilityBase)

protected:
    void OnPostExit(Frame& f, FighterStateContext& context) const override;
};

// Overrides OnUpdate itself rather than the transition hook, so the state goes on exactly as long
// as the fighter is stunned or hit-stunned.
class FighterStateStun : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateStun, FighterStateAbilityBase)
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;
};

/// Plays the animation given in its context until the fighter is switched to another state. For
/// scripts.
class FighterStateCustom : public FighterState {
public:
    OBJECT_FIELDS(FighterStateCustom, FighterState)
    void OnEnter(Frame& f, FighterStateContext& context) const override;
    void OnExit(Frame& f, FighterStateContext& context) const override;
    // Never ends by itself; a switch from elsewhere has to end it.
    bool OnUpdate(Frame&, FighterStateContext&) const override { return true; }
};

// Takes its animation from the cinematic context and, unlike FighterStateCustom, doesn't skip the
// animation's first frame.
class FighterStateCinematic : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateCinematic, FighterStateAbilityBase)

protected:
    bool SkipFrameZero() const override { return false; }
    AssetRef<AnimString> GetAnimStateName(const Frame& f,
                                          const FighterStateContext& context) const override;
};

}  // namespace simulation
