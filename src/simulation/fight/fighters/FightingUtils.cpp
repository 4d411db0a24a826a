/*
 * Answers questions about a fighter from three sources: its variables, the state and context of
 * its state machine, and components such as MovementComponent. Most functions only read, while a
 * few spend energy, mark a first hit or register animation overrides. Many queries treat an absent
 * component as a plain "no", so they also work for entities that are not fighters. Attack queries
 * go through FindAttack, which requires the Attack state as well as an attack context.
 */
#include "simulation/fight/fighters/FightingUtils.h"

#include "base/CompositeFormat.h"
#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/combat/Health.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/movement/Anim.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/variables/VariablesService.h"

namespace simulation::FightingUtils {

namespace {

// Compares the state with each one listed. An entity without a state machine counts as None, so it
// is in none of the groups used below.
template <class... States>
bool IsIn(const Frame& f, EntityRef fighter, States... states) {
    const FightingEntityState state = GetState(f, fighter);
    return ((state == states) || ...);
}

/// Returns null unless the fighter is attacking.
const FighterStateAttackContext* FindAttack(const Frame& f, EntityRef fighter) {
    // The state is checked before the context, so attack data held in another state, such as
    // AttackIntro, is not reported.
    if (!IsAttacking(f, fighter)) return nullptr;
    return f.Get<FighterStateMachineComponent>(fighter)
        .Context.Context.TryAs<FighterStateAttackContext>();
}

// Takes the flag as a pointer to a member, so one function serves several component types. A
// missing component reads as false.
template <class T>
bool IsSet(const Frame& f, EntityRef entity, QBoolean T::*flag) {
    const T* component = f.TryGet<T>(entity);
    return component && component->*flag;
}

}  // namespace

// Health may be depleted while the death is still buffered. Such a fighter is not dead yet, and
// CanAttack and CanTagOut are expected to let it act.
bool IsDead(Frame& f, EntityRef fighter) {
    return !f.Has<BufferedDeathComponent>(fighter) && IsHealthDepleted(f, fighter);
}

bool IsHealthDepleted(Frame& f, EntityRef fighter) {
    const auto hp = Variables(f).TryGetVariable(f, fighter, VariableConstants::hp);
    // An entity without a health variable does not count as depleted, so IsDead is false for it
    // too.
    return hp && hp->GetFP() <= 0;
}

bool IsStunned(Frame& f, EntityRef fighter) {
    return Variables(f).GetBool(f, fighter, VariableConstants::gp_status_stun);
}

bool IsHitStunned(Frame& f, EntityRef fighter) {
    return Variables(f).GetBool(f, fighter, VariableConstants::hit_stun);
}

bool IsInputDisabled(Frame& f, EntityRef fighter) {
    return Variables(f).GetBool(f, fighter, VariableConstants::status_disable_input);
}

bool IsNormalAttackWindowClosed(Frame& f, EntityRef fighter) {
    // The variable has the opposite sense of its name: the window is closed while it is true.
    return Variables(f).GetBool(f, fighter, VariableConstants::attack_window);
}

bool IsStaggered(Frame& f, EntityRef fighter) {
    return Variables(f).GetBool(f, fighter, VariableConstants::stagger);
}

bool IsDoingStaggerAttack(Frame& f, EntityRef fighter) {
    return Variables(f).GetBool(f, fighter, VariableConstants::prowess);
}

bool IsAssisting(Frame& f, EntityRef fighter) {
    return Variables(f).GetBool(f, fighter, VariableConstants::Striker_Active);
}

bool IsUnblockableStatusActive(Frame& f, EntityRef fighter) {
    return Variables(f).GetBool(f, fighter, VariableConstants::unblockable_status);
}

bool IsUnstoppable(Frame& f, EntityRef fighter) {
    // Read as a number, so any positive value counts, not just 1.
    return Variables(f).GetFloat(f, fighter, VariableConstants::unstoppable) > 0;
}

bool IsIndestructible(Frame& f, EntityRef fighter) {
    return Variables(f).GetFloat(f, fighter, VariableConstants::indestructible) > 0;
}

// Returns None for entities without a state machine, which lets the state queries below accept any
// entity.
FightingEntityState GetState(const Frame& f, EntityRef fighter) {
    const auto* machine = f.TryGet<FighterStateMachineComponent>(fighter);
    return machine ? machine->State : FightingEntityState::None;
}

bool IsAttacking(const Frame& f, EntityRef fighter) {
    return IsIn(f, fighter, FightingEntityState::Attack);
}

bool IsBlocking(const Frame& f, EntityRef fighter) {
    return IsIn(f, fighter, FightingEntityState::Block);
}

bool IsDodging(const Frame& f, EntityRef fighter) {
    return IsIn(f, fighter, FightingEntityState::Dodge);
}

// Covers both the start of a dash and its loop.
bool IsDashing(const Frame& f, EntityRef fighter) {
    return IsIn(f, fighter, FightingEntityState::Dash, FightingEntityState::DashLoop);
}

bool IsInSpecialIntro(const Frame& f, EntityRef fighter) {
    return IsIn(f, fighter, FightingEntityState::AttackIntro);
}

bool IsChargingAttack(const Frame& f, EntityRef fighter) {
    return IsIn(f, fighter, FightingEntityState::AttackStartup, FightingEntityState::AttackIdle);
}

bool IsTaggingIn(const Frame& f, EntityRef fighter) {
    using enum FightingEntityState;
    return IsIn(f, fighter, TagInRelease, TagInIntroLoop, TagIn, TagInDefensive);
}

bool IsTaggingOut(const Frame& f, EntityRef fighter) {
    return IsIn(f, fighter, FightingEntityState::PreTagOut, FightingEntityState::TagOut);
}

bool IsKnockedDown(const Frame& f, EntityRef fighter) {
    using enum FightingEntityState;
    return IsIn(f, fighter, HitReactFallLoop, HitReactFallLand, GetUp);
}

// Includes a blocked hit and a stagger as well as the knockdown states, so a true result does not
// mean that the hit got through.
bool IsHitReacting(const Frame& f, EntityRef fighter) {
    using enum FightingEntityState;
    return IsKnockedDown(f, fighter) ||
           IsIn(f, fighter, BlockReact, HitReact, HitReactWall, HitReactKnockdownIdle, Stagger);
}

// Counts ground and air specials, but only in the Attack state. The intro before it is covered by
// IsInSpecialIntro instead.
bool IsSpecialAttacking(const Frame& f, EntityRef fighter) {
    const FighterStateAttackContext* attack = FindAttack(f, fighter);
    return attack && (attack->AttackType == AttackType::Special ||
                      attack->AttackType == AttackType::AirSpecial);
}

bool IsThrowing(const Frame& f, EntityRef fighter) {
    const FighterStateAttackContext* attack = FindAttack(f, fighter);
    return attack && attack->AttackType == AttackType::Throw;
}

bool IsAirborne(const Frame& f, EntityRef fighter) {
    return IsSet(f, fighter, &MovementComponent::IsAirborne);
}

bool IsFalling(const Frame& f, EntityRef fighter) {
    return IsSet(f, fighter, &MovementComponent::IsFalling);
}

// An airborne entity without a gravity component counts as not floating.
bool IsAirborneNotFloating(const Frame& f, EntityRef fighter) {
    return IsAirborne(f, fighter) && !IsSet(f, fighter, &GravityMovementComponent::IsFloating);
}

bool IsSwitched(const Frame& f, EntityRef fighter) {
    return f.Has<SwitchSidesFlagComponent>(fighter);
}

// An empty result means that the fighter is not attacking. QueuedTagInSpecialSystem relies on this
// to tell a finished attack from one that has not recovered yet.
std::optional<AttackPhase> TryGetAttackPhase(const Frame& f, EntityRef fighter) {
    const FighterStateAttackContext* attack = FindAttack(f, fighter);
    return attack ? std::optional(attack->Phase) : std::nullopt;
}

// An animation is valid if the fighter has an ability for it or animation data for it. The ability
// is looked up only for entities with a CombatComponent, and either source is enough.
bool IsValidAction(const Frame& f, EntityRef fighter, AssetRef<AnimString> anim) {
    if (f.Has<CombatComponent>(fighter) && CombatUtils::HasAbilityForAnimState(f, fighter, anim)) {
        return true;
    }
    const auto* component = f.TryGet<AnimComponent>(fighter);
    return component && Anim::GetAnimDataAssetRef(f, *component, anim);
}

EntityRef GetTeamEntity(const Frame& f, EntityRef fighter) {
    const auto* member = f.TryGet<TeamMember>(fighter);
    return member ? member->TeamEntity : EntityRef();
}

// Returns -1 for entities outside a team. Real team ids start at 1, as TeamIDToStartingInfoIndex
// subtracts 1 to get an array index.
int32_t GetTeamId(const Frame& f, EntityRef fighter) {
    const auto* member = f.TryGet<TeamMember>(fighter);
    return member ? member->TeamID : -1;
}

EntityRef GetEnemyTeamMainFighter(const Frame& f, EntityRef fighter) {
    return TeamUtils::GetEnemyTeamMainFighter(f, GetTeamEntity(f, fighter));
}

AssetRef<SpecialAttack> GetSpecialAttack(const Frame& f, EntityRef fighter, int32_t index) {
    const auto* specials = f.TryGet<SpecialsComponent>(fighter);
    // Only two slots hold an attack, so an index outside 0 to 1 gives an empty reference, and
    // HasSpecial is then false.
    if (!specials || index < 0 || index > 1) return {};
    return index == 0 ? specials->Special1 : specials->Special2;
}

bool HasSpecial(const Frame& f, EntityRef fighter, int32_t index) {
    return static_cast<bool>(GetSpecialAttack(f, fighter, index));
}

FP GetEnergyRequiredForSpecial(Frame& f, EntityRef fighter, int32_t index) {
    using namespace VariableConstants;
    constexpr VariableConstants::Ref energies[] = {special1_energy, special2_energy,
                                                   special3_energy};
    // Energy costs exist for the indices 0 to 2, one more than GetSpecialAttack knows. Any other
    // index costs nothing.
    if (index < 0 || index >= std::ssize(energies)) return 0;
    return Variables(f).GetFloat(f, fighter, energies[index]);
}

// The cost is read from the fighter's variables, but the energy is taken from the team, which both
// fighters share.
void SpendEnergy(Frame& f, EntityRef fighter, int32_t specialIndex) {
    FighterVariableUtils::ConsumeEnergy(f, GetTeamEntity(f, fighter),
                                        GetEnergyRequiredForSpecial(f, fighter, specialIndex));
}

// Looks first for a state machine, then for data that an entity made by an ability carries with
// it. The attack is read from the context whatever the state is, unlike in FindAttack. Without an
// attack context, the result holds the instance id and otherwise default values.
std::optional<AttackAbility> TryGetCurrentAttackAbility(const Frame& f, EntityRef entity) {
    if (const auto* machine = f.TryGet<FighterStateMachineComponent>(entity)) {
        AttackAbility ability{.InstanceID = machine->Context.AbilityInstanceID};
        if (const auto* attack = machine->Context.Context.TryAs<FighterStateAttackContext>()) {
            ability.Type = attack->AttackType;
            ability.Index = attack->AttackIndex;
            ability.StartFrame = attack->StartFrame;
        }
        return ability;
    }
    if (const auto* made = f.TryGet<AbilityEntityComponent>(entity)) {
        return AttackAbility{made->AbilityInstanceID, made->AttackType, made->AttackIndex,
                             made->AttackStartFrame};
    }
    return std::nullopt;
}

// Gives true once for each attack context and marks it as used, so three hits of one attack return
// true, false, false. Calling it just to look would use up the first hit.
bool GetAndUpdateIsFirstHit(Frame& f, EntityRef fighter) {
    auto* machine = f.TryGet<FighterStateMachineComponent>(fighter);
    // The type must be checked before Attack() is used below, because the context may belong to
    // another kind of state.
    if (!machine || !machine->Context.Context.TryAs<FighterStateAttackContext>()) return false;
    QBoolean& finished = machine->Context.Context.Attack().FirstHitFinished;
    if (finished) return false;
    finished = true;
    return true;
}

void SetupAnimationOverrideVariable(Frame& f, EntityRef fighter, AssetRef<AnimString> anim,
                                    AssetRef<VariableDef> variable) {
    const auto overrides = f.Resolve(f.Add<FighterAnimOverrideComponent>(fighter).AnimOverrides);
    // The first variable registered for an animation stays, so registering it again changes
    // nothing.
    if (!overrides.Contains(anim)) overrides.Add(anim, variable);
}

// Gives no value if the animation has no registered variable or the fighter has no such variable.
// The asset found is not checked here.
std::optional<AssetRef<AnimString>> TryGetAnimationOverride(Frame& f, EntityRef fighter,
                                                            AssetRef<AnimString> anim) {
    const auto* component = f.TryGet<FighterAnimOverrideComponent>(fighter);
    const auto* variable = component ? f.Resolve(component->AnimOverrides).TryGet(anim) : nullptr;
    if (!variable) return std::nullopt;
    const auto value = Variables(f).TryGetVariable(f, fighter, *variable);
    return value ? std::optional(AssetRef<AnimString>(value->GetAsset())) : std::nullopt;
}

AssetRef<AnimString> OverrideAnimation(Frame& f, EntityRef fighter, AssetRef<AnimString> anim) {
    const auto replacement = TryGetAnimationOverride(f, fighter, anim);
    // Falls back to the original animation if the replacement could not be played, so content that
    // names an unsuitable one does not leave the fighter without an animation.
    return replacement && IsValidAction(f, fighter, *replacement) ? *replacement : anim;
}

// Needs an entity with a transform and a movement component, as both are read without a check. The
// line with the attack phase appears only during an attack.
std::string GetDebugString(const Frame& f, EntityRef fighter) {
    const auto flag = [](bool value) { return value ? "True" : "False"; };
    const FPVector3& position = f.Get<Transform3D>(fighter).Position;
    const auto& movement = f.Get<MovementComponent>(fighter);
    std::string text = base::CompositeFormat(
        "POSITION ({0}, {1}, {2})\nisFalling = {3} isAirborne = {4} TUL {5}\n",
        position.X.ToString(), position.Y.ToString(), position.Z.ToString(),
        flag(movement.IsFalling), flag(movement.IsAirborne), movement.TimeUntilLanding.ToString());
    if (const auto phase = TryGetAttackPhase(f, fighter)) {
        text += "AttackPhase " + base::TextOf(*phase) + "\n";
    }
    return text + "State: " + base::TextOf(GetState(f, fighter)) + "\n";
}

}  // namespace simulation::FightingUtils
