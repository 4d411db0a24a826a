#pragma once

#include "simulation/fight/fighters/FighterStateAbilityBase.h"

/// The states of attacking fighters. Their context identifies the attack.
namespace simulation {

class FighterStateAttack : public FighterStateAbilityBase {
public:
    // While it lasts, the next attack continues the combo.
    AssetRef<EffectData> ComboSequenceEffectData;
    OBJECT_FIELDS(FighterStateAttack, FighterStateAbilityBase, ComboSequenceEffectData)

    /// Returns null if there is no such attack.
    static AssetRef<AnimString> GetAnim(AttackType type, int32_t index);

protected:
    AssetRef<AnimString> GetAnimStateName(const Frame& f,
                                          const FighterStateContext& context) const override;
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    void OnPostExit(Frame& f, FighterStateContext& context) const override;
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
};

/// The attack that ends a tag-in.
class FighterStateTagIn : public FighterStateAttack {
public:
    OBJECT_FIELDS(FighterStateTagIn, FighterStateAttack)

protected:
    AssetRef<AnimString> GetAnimStateName(const Frame& f,
                                          const FighterStateContext& context) const override;
};

/// The intro of a special attack. Everybody else is frozen until it ends.
class FighterStateAttackIntro : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateAttackIntro, FighterStateAbilityBase)

protected:
    AssetRef<AnimString> GetAnimStateName(const Frame& f,
                                          const FighterStateContext& context) const override;
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    void OnPostExit(Frame& f, FighterStateContext& context) const override;
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
    bool CanBeStunInterrupted() const override { return false; }
    bool CanTransitionToDead() const override { return true; }
};

/// The startup of a charged attack.
class FighterStateAttackStartup : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateAttackStartup, FighterStateAbilityBase)

protected:
    AssetRef<AnimString> GetAnimStateName(const Frame& f,
                                          const FighterStateContext& context) const override;
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
};

/// Holds the charge until it is released or the maximum charge time is over.
class FighterStateAttackIdle : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateAttackIdle, FighterStateAbilityBase)

protected:
    AssetRef<AnimString> GetAnimStateName(const Frame& f,
                                          const FighterStateContext& context) const override;
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
};

/// Starts a cinematic and lasts until it ends.
class FighterStateUltimate : public FighterState {
public:
    OBJECT_FIELDS(FighterStateUltimate, FighterState)
    void OnEnter(Frame& f, FighterStateContext& context) const override;
    void OnExit(Frame& f, FighterStateContext& context) const override;
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;
};

class FighterStateUltimateRelease : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateUltimateRelease, FighterStateAbilityBase)
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;

protected:
    bool CanBeStunInterrupted() const override { return false; }
};

/// The state of both fighters after the defender has escaped a throw.
class FighterStateThrowFail : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateThrowFail, FighterStateAbilityBase)

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
};

}  // namespace simulation
