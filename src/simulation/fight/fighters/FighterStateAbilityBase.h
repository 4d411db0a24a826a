#pragma once

#include "simulation/fight/fighters/FighterStateMachine.h"

namespace simulation {

/// Abilities that a state runs: they start with it and end with it, and so do their effects.
namespace StateAbilities {
/// The id is there before the ability's first effects are; 0 if the ability isn't there or runs
/// already.
void Start(Frame& f, EntityRef owner, AssetRef<AbilityData> ability, bool skipFrameZero,
           uint32_t& instanceID);
/// Takes back what the ability did to its owner, and clears the id.
void Stop(Frame& f, EntityRef owner, uint32_t& instanceID);
bool IsActive(const Frame& f, EntityRef owner, uint32_t instanceID);
}  // namespace StateAbilities

/// A state that plays an animation and runs the ability that the fighter has for it. Unless a kind
/// of state says otherwise, it lasts until both are over.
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
    /// Death and stun end most states; after them the state's own transitions are asked.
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
    /// False once the state is over.
    virtual bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const;
    virtual bool CanBeStunInterrupted() const { return true; }
    virtual bool CanTransitionToDead() const { return CanBeStunInterrupted(); }

    /// What the fighter does when it has nothing else to do, on the ground or in the air.
    static void DoDefaultTransition(Frame& f, EntityRef fighter);

private:
    void PlayAnimation(Frame& f, const FighterStateContext& context,
                       AssetRef<AnimString> name) const;
};

/// What several kinds of state ask and do.
namespace StateUtils {
/// Falling, and on the ground within that many seconds.
bool IsLanding(const Frame& f, EntityRef fighter, FP within);
inline constexpr FP kAboutToLand = FP::FromRaw(0x51F);  // 0.02 seconds
/// The animation that plays or comes next has ended.
bool IsAnimationFinished(const Frame& f, EntityRef fighter);
/// The state that the present switch leads to.
FightingEntityState GetNextState(const Frame& f, EntityRef fighter);
/// Puts an effect on the fighter for as long as the effect itself says.
void ApplyToSelf(Frame& f, EntityRef fighter, AssetRef<EffectData> effect);
/// Until it is over, a new block doesn't parry.
void StartParryCooldown(Frame& f, EntityRef fighter);
}  // namespace StateUtils

}  // namespace simulation
