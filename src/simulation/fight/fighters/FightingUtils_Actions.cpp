/*
 * Carries out fighter actions by turning them into state switches. An action typically notes the
 * attack or combo progress on the `FighterComponent`, packs the details into a
 * `FighterStateContext` and hands both state and context to `SwitchState`, which raises the signal
 * that the state handlers answer. The combo indices hold the last attack of each kind, or -1 if
 * there was none, and the `GetNext...` functions derive the following attack from them. Anything a
 * handler should see, such as a new position, has to be written before the switch.
 */
#include "base/Exception.h"
#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/fight/movement/CollisionSystem.h"
#include "simulation/model/Events.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/model/Signals.h"
#include "simulation/variables/TagConstants.h"
#include "simulation/variables/Tags.h"

namespace simulation::FightingUtils {

namespace {

FighterStateContext AttackContext(AttackType type, int32_t index, int32_t startFrame) {
    FighterStateContext context;
    FighterStateAttackContext& attack = context.Context.Attack();
    attack.AttackType = type;
    attack.AttackIndex = index;
    attack.StartFrame = startFrame;
    return context;
}

FighterStateContext ReactionContext(const HitResult& result) {
    FighterStateContext context;
    context.Context.HitReact().HitResult = result;
    return context;
}

// Kept on the fighter rather than in the state context, so it outlives the attack state.
// `CanLaunch` reads the type from here.
void SetCurrentAttack(Frame& f, EntityRef fighter, AttackType type, int32_t index) {
    auto& component = f.Get<FighterComponent>(fighter);
    component.CurrentAttackType = type;
    component.CurrentAttackIndex = index;
}

// Decides whether `Attack` goes through `AttackIntro` first. Types other than `Special` are looked
// up in the air list.
bool HasSpecialIntro(Frame& f, EntityRef fighter, AttackType type, int32_t index) {
    using Intros = std::span<const AssetRef<AnimString>>;
    const Intros intros = type == AttackType::Special
                              ? Intros(AnimConstants::SpecialAttackIntros)
                              : Intros(AnimConstants::AirSpecialAttackIntros);
    // The cast turns a negative index into a huge one, so this single comparison rejects both ends
    // of the range.
    if (static_cast<size_t>(index) >= intros.size()) return false;
    const AssetRef<AnimString> intro = intros[index];
    // An override takes the place of the listed intro before the check. If the override isn't
    // valid for this fighter, the result is false, even if the listed intro would be.
    return IsValidAction(f, fighter, TryGetAnimationOverride(f, fighter, intro).value_or(intro));
}

}  // namespace

// With -1, the next light index is (-1 + 1) % max = 0, so the sequence starts over at its first
// attack.
void ResetComboSequence(Frame& f, EntityRef fighter) {
    auto& component = f.Get<FighterComponent>(fighter);
    component.LightAttackIndex = component.MediumAttackIndex = -1;
}

void ResetAirComboSequence(Frame& f, EntityRef fighter) {
    auto& component = f.Get<FighterComponent>(fighter);
    component.LightAirAttackIndex = component.MediumAirAttackIndex = -1;
}

// Looks at the ground sequences only. Index 0 already counts, as it means that the first attack
// has been made.
bool IsPerformingCombo(const Frame& f, EntityRef fighter) {
    const auto& component = f.Get<FighterComponent>(fighter);
    return component.LightAttackIndex >= 0 || component.MediumAttackIndex >= 0;
}

// Wraps around: after the last index, `kMaxLightAttacks` - 1, the sequence continues with 0.
int32_t GetNextLightIndex(const Frame& f, EntityRef fighter) {
    return (f.Get<FighterComponent>(fighter).LightAttackIndex + 1) %
           FightingConstants::kMaxLightAttacks;
}

// A medium attack that opens a combo has index 0, and one that follows any light or medium attack
// has index 1. `IsCancellable` treats the two differently.
int32_t GetNextMediumIndex(const Frame& f, EntityRef fighter) {
    return IsPerformingCombo(f, fighter) ? 1 : 0;
}

int32_t GetNextAirLightIndex(const Frame& f, EntityRef fighter) {
    return (f.Get<FighterComponent>(fighter).LightAirAttackIndex + 1) %
           FightingConstants::kMaxLightAirAttacks;
}

int32_t GetNextAirMediumIndex(const Frame&, EntityRef) { return 0; }

void SwitchState(Frame& f, EntityRef fighter, FightingEntityState state,
                 const FighterStateContext& context) {
    auto* machine = f.TryGet<FighterStateMachineComponent>(fighter);
    if (!machine) return;
    // `context` may belong to the current state, which the switch replaces before all handlers have
    // been called.
    const FighterStateContext copy = context;
    f.Signal(&IOnSwitchState::SwitchState, fighter, *machine, state, copy);
}

void Attack(Frame& f, EntityRef fighter, AttackType type, int32_t index) {
    Attack(f, fighter, f.Number(), type, index);
}

// Stores the index as the progress of the matching combo sequence, which is what the next
// `GetNext...` call builds on. Specials pay their energy here, before the switch, so the cost is
// due even if an intro plays first.
void Attack(Frame& f, EntityRef fighter, int32_t startFrame, AttackType type, int32_t index) {
    auto& component = f.Get<FighterComponent>(fighter);
    auto target = FightingEntityState::Attack;
    switch (type) {
        case AttackType::Light:
            component.LightAttackIndex = index;
            break;
        case AttackType::Medium:
            component.MediumAttackIndex = index;
            break;
        case AttackType::AirLight:
            component.LightAirAttackIndex = index;
            break;
        case AttackType::AirMedium:
            component.MediumAirAttackIndex = index;
            break;
        case AttackType::Special:
        case AttackType::AirSpecial:
            // The intro state receives the same attack context as the attack itself would, so
            // type, index and start frame are already known there.
            if (HasSpecialIntro(f, fighter, type, index)) target = FightingEntityState::AttackIntro;
            SpendEnergy(f, fighter, index);
            break;
        // Other types, such as `Launcher` or `TagIn`, leave the combo indices as they are.
        default:
            break;
    }
    SetCurrentAttack(f, fighter, type, index);
    SwitchState(f, fighter, target, AttackContext(type, index, startFrame));
}

// Starts in `AttackStartup` if the fighter has that animation, or else directly in `AttackIdle`.
// The fallback is valid because `IsChargeActionAutoRelease` has ruled out that both animations are
// missing.
bool ChargeAttack(Frame& f, EntityRef fighter, AttackType type, int32_t index) {
    if (IsChargingAttack(f, fighter) || IsChargeActionAutoRelease(f, fighter)) return false;
    SetCurrentAttack(f, fighter, type, index);
    SwitchState(f, fighter,
                IsValidAction(f, fighter, AnimConstants::charge_up_startup)
                    ? FightingEntityState::AttackStartup
                    : FightingEntityState::AttackIdle,
                AttackContext(type, index, f.Number()));
    return true;
}

// Switches directly instead of calling `Attack`, so neither a combo index nor the current attack
// on the component is written here.
bool ReleaseAttack(Frame& f, EntityRef fighter, AttackType type, int32_t index) {
    if (!IsChargingAttack(f, fighter)) return false;
    SwitchState(f, fighter, FightingEntityState::Attack, AttackContext(type, index, 0));
    return true;
}

// Does nothing while the fighter is blocking, so repeated calls don't restart the state.
void Block(Frame& f, EntityRef fighter) {
    if (!IsBlocking(f, fighter)) SwitchState(f, fighter, FightingEntityState::Block);
}

// The check keeps a late release of the button from throwing a fighter out of some other state
// into `Idle`.
bool Unblock(Frame& f, EntityRef fighter) {
    if (!IsBlocking(f, fighter)) return false;
    SwitchState(f, fighter, FightingEntityState::Idle);
    return true;
}

void Dash(Frame& f, EntityRef fighter) { SwitchState(f, fighter, FightingEntityState::Dash); }

void Dodge(Frame& f, EntityRef fighter) { SwitchState(f, fighter, FightingEntityState::Dodge); }

void Run(Frame& f, EntityRef fighter) { SwitchState(f, fighter, FightingEntityState::Run); }

void Stun(Frame& f, EntityRef fighter) { SwitchState(f, fighter, FightingEntityState::Stun); }

// Picks the reaction by priority. A staggering hit leads to `Stagger` even if it was blocked. If
// it also carries the aerial launcher tag, the stagger is ignored: the fighter goes to
// `BlockReact` if the hit was blocked, and to `HitReact` otherwise.
void HitReact(Frame& f, EntityRef fighter, const HitResult& result) {
    auto& present = f.Get<FighterStateMachineComponent>(fighter).Context.Context;
    if (IsHitStunned(f, fighter) && present.TryAs<FighterStateHitReactContext>()) {
        // Marks the old context, not the new one, so it must happen before the switch replaces
        // that context. It tells handlers that one hit reaction follows another.
        present.HitReact().TransitioningToSelf = true;
    }
    auto target = FightingEntityState::HitReact;
    if (result.Has(HitResultFlags::Staggered) &&
        !TagUtils::Contains(result.DamageTags, TagConstants::Tag_Hit_IsAerialLauncher)) {
        target = FightingEntityState::Stagger;
    } else if (result.Has(HitResultFlags::Blocked)) {
        target = FightingEntityState::BlockReact;
    }
    SwitchState(f, fighter, target, ReactionContext(result));
}

// Only the attacker is filled in. The other fields of the hit result keep their defaults.
void TechThrow(Frame& f, EntityRef fighter, EntityRef attacker) {
    HitResult result;
    result.Attacker = attacker;
    SwitchState(f, fighter, FightingEntityState::ThrowFail, ReactionContext(result));
}

void ThrowMiss(Frame& f, EntityRef fighter, const HitResult& result) {
    SwitchState(f, fighter, FightingEntityState::ThrowMiss, ReactionContext(result));
}

void OffensiveTagIn_Looping(Frame& f, EntityRef fighter, const FPVector3& position) {
    SetCurrentAttack(f, fighter, AttackType::TagIn, 0);
    TeleportToPosition(f, fighter, position);
    SwitchState(f, fighter, FightingEntityState::TagInIntroLoop);
}

void DefensiveTagIn(Frame& f, EntityRef fighter, const FPVector3& position) {
    TeleportToPosition(f, fighter, position);
    SwitchState(f, fighter, FightingEntityState::TagInDefensive);
}

// `skipTagOutSequence` wins over `skipIntro`: if both are true, the fighter goes straight to
// `Bench`.
void TagOut(Frame& f, EntityRef fighter, bool skipIntro, bool skipTagOutSequence) {
    SwitchState(f, fighter,
                skipTagOutSequence ? FightingEntityState::Bench
                : skipIntro        ? FightingEntityState::TagOut
                                   : FightingEntityState::PreTagOut);
}

void TagOutDeathOutro(Frame& f, EntityRef fighter) {
    SwitchState(f, fighter, FightingEntityState::TagOutDeathOutro);
}

void SetEnabled(Frame& f, EntityRef fighter, bool enabled) {
    QBoolean& present = f.Get<FighterComponent>(fighter).Enabled;
    // Without a change, no event is sent to the view.
    if (present == enabled) return;
    present = enabled;
    if (auto* event = f.Event<EventEnableView>()) {
        event->Entity = fighter;
        event->Enabled = enabled;
    }
}

bool SwitchSides(Frame& f, EntityRef fighter, bool switchSides) {
    const auto* member = f.TryGet<TeamMember>(fighter);
    auto* transform = f.TryGet<Transform3D>(fighter);
    if (!member || !transform) return false;
    if (switchSides) {
        f.Add<SwitchSidesFlagComponent>(fighter);
    } else {
        f.Remove<SwitchSidesFlagComponent>(fighter);
    }
    // The comparison yields the array index. Team 1 uses rotation 0 normally and 1 when switched;
    // a fighter of another team uses 1 normally and 0 when switched.
    transform->Rotation = FightingEntityConfig::StartRotation[(member->TeamID == 1) == switchSides];
    return true;
}

// Throws if the entity has no transform. Entities that aren't fighters, and fighters without an
// opponent, are placed exactly at `position`. The limit depends on where the opponent stands now,
// so when both are moved, the order of the calls matters.
void TeleportToPosition(Frame& f, EntityRef entity, FPVector3 position) {
    auto* transform = f.TryGet<Transform3D>(entity);
    if (!transform) throw base::InvalidOperationError("transform != null");
    const EntityRef enemy = GetEnemyTeamMainFighter(f, entity);
    if (f.Has<FighterComponent>(entity) && f.Exists(enemy)) {
        position = CollisionSystem::ClampToPoint(
            position, f.Get<Transform3D>(enemy).Position,
            f.Get<ColliderComponent>(entity).Radius + f.Get<ColliderComponent>(enemy).Radius,
            GameplayTuning::Get(f).MaxDistanceBetweenPlayers, true);
    }
    transform->Position = position;
    // Uses the clamped position, so the component agrees with the transform.
    f.Set(entity, MoveToPositionTempComponent{position});
    if (auto* event = f.Event<EventOnEntityTeleported>()) event->Entity = entity;
}

void SetFighterAttackPhase(Frame& f, EntityRef fighter, FighterStateAttackContext& attack,
                           AttackPhase phase, bool alwaysSendSignal) {
    // Has to be computed before the phase is overwritten. The phase is then stored before the
    // signal, so handlers that read the context find the new value.
    const bool isSent = alwaysSendSignal || attack.Phase != phase;
    attack.Phase = phase;
    if (!isSent) return;
    f.Signal(&IOnAttackPhaseChanged::OnAttackPhaseChanged, fighter, attack.AttackType,
             attack.AttackIndex, phase);
}

}  // namespace simulation::FightingUtils
