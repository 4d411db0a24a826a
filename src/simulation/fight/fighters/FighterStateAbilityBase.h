#pragma once

#include "simulation/fight/fighters/FighterStateMachine.h"

namespace simulation {

/// Abilities that run during a state. They start and end with it, and so do their effects.
namespace StateAbilities {
/// Starts the ability and sets `instanceID`, which is valid before the ability applies its first
/// effects. It is 0 if the ability doesn't exist or is already running.
void Start(Frame& f, EntityRef owner, AssetRef<AbilityData> ability, bool skipFrameZero,
           uint32_t& instanceID);
/// Stops the ability, removes its effects from the owner and sets `instanceID` to 0.
void Stop(Frame& f, EntityRef owner, uint32_t& instanceID);
bool IsActive(const Frame& f, EntityRef owner, uint32_t instanceID);
}  // namespace StateAbilities

/// A state that plays an animation and runs the ability that the fighter has for it. By default,
/// the state lasts until both have ended.
class FighterStateAbilityBase : public FighterState {
public:
    std::string AnimStateName;
    FP DefaultAnimBlendTime;  // in seconds
    bool EnableRootMotion = false;
    simulation::RootMotionFlags RootMotionFlags{};
    bool BypassRootMotionBlendOnEnter = false;
    bool SnapToFirstFrame = false;
    bool HoldEndFrame = false;
    bool DisallowAnimBlendToSelf = false;
    bool ExitOnAttackWindowOpen = false;
    AssetRef<AbilityData> GlobalAbility;
    bool StopGlobalAbilityOnExit = false;
    bool ResetComboSequence = false;
    OBJECT_FIELDS(FighterStateAbilityBase, FighterState, AnimStateName, DefaultAnimBlendTime,
                  EnableRootMotion, RootMotionFlags, BypassRootMotionBlendOnEnter, SnapToFirstFrame,
                  HoldEndFrame, DisallowAnimBlendToSelf, ExitOnAttackWindowOpen, GlobalAbility,
                  StopGlobalAbilityOnExit, ResetComboSequence)

    void OnEnter(Frame& f, FighterStateContext& context) const final;
    void OnExit(Frame& f, FighterStateContext& context) const final;
    /// Handles death and stun, which end most states, then calls `OnUpdateTransitions`.
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;

protected:
    virtual bool SkipFrameZero() const { return true; }
    virtual AssetRef<AnimString> GetAnimStateName(const Frame& f,
                                                  const FighterStateContext& context) const;
    virtual FP GetAnimBlendTime(const Frame&, const FighterStateContext&) const {
        return DefaultAnimBlendTime;
    }
    virtual FP GetAnimRootMotionScalar(const Frame&, const FighterStateContext&,
                                       AssetRef<AnimString>) const {
        return 1;
    }
    virtual void OnPostEnter(Frame&, FighterStateContext&) const {}
    virtual void OnPostExit(Frame&, FighterStateContext&) const {}
    virtual bool ShouldExit(Frame& f, const FighterStateContext& context) const;
    /// Returns false if the state has ended.
    virtual bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const;
    virtual bool CanBeStunInterrupted() const { return true; }
    virtual bool CanTransitionToDead() const { return CanBeStunInterrupted(); }

    /// Switches the fighter to the default state: idle on the ground, or falling or landing in the
    /// air.
    static void DoDefaultTransition(Frame& f, EntityRef fighter);

private:
    void PlayAnimation(Frame& f, const FighterStateContext& context,
                       AssetRef<AnimString> name) const;
};

/// Functions shared by several states.
namespace StateUtils {
/// Returns true if the fighter is falling and lands within this many seconds.
bool IsLanding(const Frame& f, EntityRef fighter, FP within);
inline constexpr FP kAboutToLand = FP::FromRaw(0x51F);  // 0.02 seconds
/// Returns whether the current animation, or the one being blended in, has ended.
bool IsAnimationFinished(const Frame& f, EntityRef fighter);
/// Returns the target of the state switch in progress.
FightingEntityState GetNextState(const Frame& f, EntityRef fighter);
/// Applies an effect to the fighter for the effect's own duration.
void ApplyToSelf(Frame& f, EntityRef fighter, AssetRef<EffectData> effect);
/// Until the cooldown ends, a new block can't parry.
void StartParryCooldown(Frame& f, EntityRef fighter);
}  // namespace StateUtils

}  // namespace simulation
