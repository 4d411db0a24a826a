/*
 * Drives a fighter through the stages of an attack, each state choosing its animation, setting
 * flags on entry and switching to its successor from an update hook. A charged attack goes from
 * startup to idle and then to the attack; an intro leads straight to the attack; the ultimate
 * waits for a cinematic before its release. The states share the attack context, which SwitchState
 * receives along with the next state, so the type and index stay known. Hooks that switch state
 * themselves return false right after. Flags and freezes set on entry are cleared by exit hooks,
 * sometimes those of the following state.
 */
#include "simulation/fight/fighters/AttackStates.h"

#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/FreezeSystem.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/fight/movement/Anim.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/fight/movement/MovementSystems.h"
#include "simulation/scripts/runtime/TimelineSystem.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

using AnimTable = std::span<const AssetRef<AnimString>>;

/// Returns null if the index is outside the table.
AssetRef<AnimString> At(AnimTable table, int32_t index) {
    // The cast turns a negative index into a huge number, so one comparison rejects both ends: -1
    // fails just as an index equal to the size does.
    return static_cast<size_t>(index) < table.size() ? table[index] : AssetRef<AnimString>();
}

bool IsChargeUpAction(const FighterStateContext& context) {
    // TryAs gives null if the context belongs to another kind of state, which then counts as no
    // charge-up.
    const auto* attack = context.Context.TryAs<FighterStateAttackContext>();
    return attack && attack->AttackType == AttackType::ChargeUpAction;
}

void SetFlag(Frame& f, EntityRef fighter, AssetRef<VariableDef> variable, bool value) {
    Variables(f).SetVariable(f, fighter, variable, value);
}

}  // namespace

AssetRef<AnimString> FighterStateAttack::GetAnim(AttackType type, int32_t index) {
    using namespace AnimConstants;
    switch (type) {
        case AttackType::Light:
            return At(LightAttacks, index);
        case AttackType::Medium:
            return At(MediumAttacks, index);
        case AttackType::AirLight:
            return At(AirLightAttacks, index);
        case AttackType::AirMedium:
            return At(AirMediumAttacks, index);
        case AttackType::Special:
            return At(SpecialAttacks, index);
        case AttackType::AirSpecial:
            return At(AirSpecialAttacks, index);
        case AttackType::Alt:
            return At(AltAttacks, index);
        // From here on each type has a single animation, and the index is ignored.
        case AttackType::Throw:
            return attack_throw;
        case AttackType::Launcher:
            return attack_launcher;
        case AttackType::ChargeUpAction:
            return charge_up_action;
        default:
            return {};
    }
}

AssetRef<AnimString> FighterStateAttack::GetAnimStateName(
    const Frame&, const FighterStateContext& context) const {
    const auto* attack = context.Context.TryAs<FighterStateAttackContext>();
    return attack ? GetAnim(attack->AttackType, attack->AttackIndex) : AssetRef<AnimString>();
}

void FighterStateAttack::OnPostEnter(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    FighterStateAttackContext& attack = context.Context.Attack();
    bool isLast = false;
    if (attack.AttackType == AttackType::Special) {
        SetFlag(f, fighter, VariableConstants::CODE_IsSpecialAttacking, true);
    } else if (attack.AttackType == AttackType::Light || attack.AttackType == AttackType::Medium) {
        const AnimTable chain = attack.AttackType == AttackType::Light
                                    ? AnimTable(AnimConstants::LightAttacks)
                                    : AnimTable(AnimConstants::MediumAttacks);
        // An index outside the chain sets no flag and doesn't count as the last attack. In a chain
        // of four, index 3 is the last.
        if (At(chain, attack.AttackIndex)) {
            SetFlag(f, fighter, VariableConstants::CODE_IsBasicAttacking, true);
            isLast = attack.AttackIndex == std::ssize(chain) - 1;
        }
    }
    // OnUpdateTransitions compares against this name to tell whether the fighter still plays this
    // attack's animation.
    attack.AnimName = Anim::GetNextOrCurrentState(f.Get<AnimComponent>(fighter)).Name;
    KnockbackMovementSystem::ResetKnockback(f, fighter);
    f.Signal(&IOnAttackStarted::OnAttackStarted, fighter, attack.AttackType, attack.AttackIndex);
    FightingUtils::SetFighterAttackPhase(f, fighter, attack, AttackPhase::Startup, false);
    // The last light or medium attack of a chain doesn't extend the combo sequence. All other
    // attack types do, since isLast stays false for them.
    if (!isLast) StateUtils::ApplyToSelf(f, fighter, ComboSequenceEffectData);
}

bool FighterStateAttack::OnUpdateTransitions(Frame& f, FighterStateContext& context) const {
    const FighterStateAttackContext& attack = context.Context.Attack();
    const auto& anim = f.Get<AnimComponent>(context.Owner);
    // A finished special fades to idle while the fighter remains in this state until the base
    // class decides otherwise. The name check leaves an animation alone that something else has
    // started, and it also keeps the fade from restarting on the next update, when idle is already
    // the coming animation.
    if (attack.AttackType == AttackType::Special && Anim::IsCurrentStateFinished(anim) &&
        Anim::GetNextOrCurrentState(anim).Name == attack.AnimName) {
        Anim::CrossFade(f, context.Owner, AnimConstants::idle, 0.2_fp);
    }
    return FighterStateAbilityBase::OnUpdateTransitions(f, context);
}

void FighterStateAttack::OnPostExit(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    const FighterStateAttackContext& attack = context.Context.Attack();
    // Sent before the flags are cleared, so receivers can still see what kind of attack is ending.
    f.Signal(&IOnAttackEnded::OnAttackEnded, fighter, attack.AttackType, attack.AttackIndex);
    // All four are cleared whatever the attack type, because some were set elsewhere:
    // CODE_IsSpecialIntroOrAttacking, for one, comes from the intro state.
    SetFlag(f, fighter, VariableConstants::CODE_IsSpecialAttacking, false);
    SetFlag(f, fighter, VariableConstants::CODE_IsSpecialIntroOrAttacking, false);
    SetFlag(f, fighter, VariableConstants::CODE_IsDashAttacking, false);
    SetFlag(f, fighter, VariableConstants::CODE_IsBasicAttacking, false);
}

AssetRef<AnimString> FighterStateTagIn::GetAnimStateName(const Frame&,
                                                         const FighterStateContext&) const {
    return AnimConstants::tag_in_release;
}

AssetRef<AnimString> FighterStateAttackIntro::GetAnimStateName(
    const Frame& f, const FighterStateContext& context) const {
    // Only the two special types have intro tables here; the others use the base class's
    // animation.
    if (const auto* attack = context.Context.TryAs<FighterStateAttackContext>()) {
        if (attack->AttackType == AttackType::Special) {
            return At(AnimConstants::SpecialAttackIntros, attack->AttackIndex);
        }
        if (attack->AttackType == AttackType::AirSpecial) {
            return At(AnimConstants::AirSpecialAttackIntros, attack->AttackIndex);
        }
    }
    return FighterStateAbilityBase::GetAnimStateName(f, context);
}

void FighterStateAttackIntro::OnPostEnter(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    FighterStateAttackContext& attack = context.Context.Attack();
    f.Signal(&IOnAttackIntro::OnAttackIntro, fighter, attack.AttackType, attack.AttackIndex);
    FightingUtils::SetFighterAttackPhase(f, fighter, attack, AttackPhase::Startup, false);
    // The freeze has no end of its own, so OnPostExit has to lift it. The owner is left out so
    // that its intro can play on.
    FreezeSystem::ApplyGlobalFreezeExceptOwner(f, FightingConstants::kIndefinitely, fighter);
    SetFlag(f, fighter, VariableConstants::CODE_IsSpecialIntroOrAttacking, true);
    // Only the first two specials have a variable that can name a unified timeline: index 0 uses
    // the first, index 1 the second.
    if (attack.AttackIndex != 0 && attack.AttackIndex != 1) return;
    const auto unified = Variables(f).TryGetVariable(
        f, fighter,
        attack.AttackIndex == 0 ? VariableConstants::Anim_Attack_Special_Unified_1
                                : VariableConstants::Anim_Attack_Special_Unified_2);
    // The variable may be unset or hold no asset, and then no timeline is played.
    if (unified && unified->GetAsset()) {
        TimelineSystem::PlayTimelineOneShot(f, fighter, fighter,
                                            TimelineSystem::Name(unified->GetAsset()), {}, 0);
    }
}

bool FighterStateAttackIntro::OnUpdateTransitions(Frame& f, FighterStateContext& context) const {
    // Returning true stays in the intro. An owner without an AnimComponent has nothing to wait for
    // and goes on to the attack at once.
    if (f.Has<AnimComponent>(context.Owner) && !StateUtils::IsAnimationFinished(f, context.Owner)) {
        return true;
    }
    FightingUtils::SwitchState(f, context.Owner, FightingEntityState::Attack, context);
    return false;
}

void FighterStateAttackIntro::OnPostExit(Frame& f, FighterStateContext& context) const {
    // This runs on each way out of the intro, so an interrupted one doesn't leave the others
    // frozen either.
    FreezeSystem::ResetAll(f);
    const FightingEntityState next = StateUtils::GetNextState(f, context.Owner);
    // The flag must span intro and attack without a gap. If the attack follows, its own OnPostExit
    // clears the flag; if any other state does, nothing later in this chain would, so it is
    // cleared here.
    if (next != FightingEntityState::Attack && next != FightingEntityState::AttackIntro) {
        SetFlag(f, context.Owner, VariableConstants::CODE_IsSpecialIntroOrAttacking, false);
    }
}

AssetRef<AnimString> FighterStateAttackStartup::GetAnimStateName(
    const Frame& f, const FighterStateContext& context) const {
    return IsChargeUpAction(context) ? AnimConstants::charge_up_startup
                                     : FighterStateAbilityBase::GetAnimStateName(f, context);
}

void FighterStateAttackStartup::OnPostEnter(Frame& f, FighterStateContext& context) const {
    FightingUtils::SetFighterAttackPhase(f, context.Owner, context.Context.Attack(),
                                         AttackPhase::Startup, true);
}

bool FighterStateAttackStartup::OnUpdateTransitions(Frame& f, FighterStateContext& context) const {
    // The same context goes on to the idle state, which needs its StartFrame to measure the
    // charge.
    if (!ShouldExit(f, context)) return true;
    FightingUtils::SwitchState(f, context.Owner, FightingEntityState::AttackIdle, context);
    return false;
}

AssetRef<AnimString> FighterStateAttackIdle::GetAnimStateName(
    const Frame& f, const FighterStateContext& context) const {
    return IsChargeUpAction(context) ? AnimConstants::charge_up_idle
                                     : FighterStateAbilityBase::GetAnimStateName(f, context);
}

void FighterStateAttackIdle::OnPostEnter(Frame& f, FighterStateContext& context) const {
    FightingUtils::SetFighterAttackPhase(f, context.Owner, context.Context.Attack(),
                                         AttackPhase::Startup, false);
}

bool FighterStateAttackIdle::OnUpdateTransitions(Frame& f, FighterStateContext& context) const {
    // Seconds since the attack's start frame, not since this state began, so time spent in startup
    // counts too. At frame 190 with a start at 100 and 60 updates a second, it is 1.5.
    const FP held = FP(f.Number() - context.Context.Attack().StartFrame) / f.UpdateRate();
    const FP longest =
        Variables(f).GetFloat(f, context.Owner, VariableConstants::charge_up_max_time);
    // With a maximum of 2 seconds, the fighter holds at 1.5 and attacks once 2 is reached. A
    // maximum of zero or less releases the attack at the first check.
    if (longest > 0 && held < longest) return true;
    FightingUtils::SwitchState(f, context.Owner, FightingEntityState::Attack, context);
    return false;
}

void FighterStateUltimate::OnEnter(Frame& f, FighterStateContext& context) const {
    WorldStateMachine::SwitchState(f, WorldStateType::UltimateCinematic,
                                   WorldStateCinematicContextComponent{.Driver = context.Owner});
    // Holds the opposing team still during the cinematic; OnExit lifts this again.
    TeamUtils::ApplyFreeze(
        f, TeamUtils::GetEnemyTeam(f, FightingUtils::GetTeamEntity(f, context.Owner)));
    f.Get<FighterComponent>(context.Owner).CurrentAttackIndex = 2;
}

bool FighterStateUltimate::OnUpdate(Frame& f, FighterStateContext& context) const {
    // The world state acts as the timer: the fighter waits until something else ends the
    // cinematic.
    if (WorldStateMachine::GetWorldState(f) == WorldStateType::UltimateCinematic) return true;
    FightingUtils::SwitchState(f, context.Owner, FightingEntityState::UltimateRelease, context);
    return false;
}

void FighterStateUltimate::OnExit(Frame& f, FighterStateContext& context) const {
    const EntityRef enemy = FightingUtils::GetEnemyTeamMainFighter(f, context.Owner);
    if (!f.Exists(enemy)) return;
    const auto& transform = f.Get<Transform3D>(enemy);
    // Puts the fighter one unit in front of the enemy: an enemy at X 3 that faces positive X gives
    // 4, and one that faces the other way gives 2. A forward X of exactly 0 counts as negative.
    const FP side = transform.Forward().X > 0 ? 1 : -1;
    FightingUtils::TeleportToPosition(f, context.Owner, {transform.Position.X + side, 0, 0});
    // The team is found through the enemy fighter and is the one that OnEnter froze.
    TeamUtils::ResetFreeze(f, FightingUtils::GetTeamEntity(f, enemy));
}

bool FighterStateUltimateRelease::OnUpdate(Frame& f, FighterStateContext& context) const {
    // The checks run from left to right, so the base update is reached only with a
    // FighterComponent present and the normal attack window closed. Otherwise the result is false
    // without it.
    return f.Has<FighterComponent>(context.Owner) &&
           FightingUtils::IsNormalAttackWindowClosed(f, context.Owner) &&
           FighterStateAbilityBase::OnUpdate(f, context);
}

void FighterStateThrowFail::OnPostEnter(Frame& f, FighterStateContext& context) const {
    // Removing the effects, rather than overwriting the variable, lets each one take back its own
    // share in OnRemove.
    Effects(f).RemoveEffectsByVariable(f, context.Owner, VariableConstants::hit_stun);
}

}  // namespace simulation
