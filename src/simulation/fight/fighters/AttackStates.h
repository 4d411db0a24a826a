#pragma once

#include "simulation/fight/fighters/FighterStateAbilityBase.h"

/// The states of attacking fighters. Their context says which attack it is.
namespace simulation {

class FighterStateAttack : public FighterStateAbilityBase {
public:
    AssetRef<EffectData> ComboSequenceEffectData;  // lets the string of attacks go on
    OBJECT_FIELDS(FighterStateAttack, FighterStateAbilityBase, ComboSequenceEffectData)

    /// Null for an attack that isn't there.
    static AssetRef<AnimString> GetAnim(AttackType type, int32_t index);

protected:
    AssetRef<AnimString> GetAnimStateName(const Frame& f,
                                          const FighterStateContext& context) const override;
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    void OnPostExit(Frame& f, FighterStateContext& context) const override;
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
};

/// The attack at the end of a tag-in.
class FighterStateTagIn : public FighterStateAttack {
public:
    OBJECT_FIELDS(FighterStateTagIn, FighterStateAttack)

protected:
    AssetRef<AnimString> GetAnimStateName(const Frame& f,
                                          const FighterStateContext& context) const override;
};

/// Everybody else stands still while a special begins.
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

/// The beginning of a charged attack.
class FighterStateAttackStartup : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateAttackStartup, FighterStateAbilityBase)

protected:
    AssetRef<AnimString> GetAnimStateName(const Frame& f,
                                          const FighterStateContext& context) const override;
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
};

/// Holds the charge until it is released, or for as long as the fighter can.
class FighterStateAttackIdle : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateAttackIdle, FighterStateAbilityBase)

protected:
    AssetRef<AnimString> GetAnimStateName(const Frame& f,
                                          const FighterStateContext& context) const override;
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
};

/// Lasts as long as the cinematic that it starts.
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

/// The defender got out of the throw.
class FighterStateThrowFail : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateThrowFail, FighterStateAbilityBase)

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
};

}  // namespace simulation
