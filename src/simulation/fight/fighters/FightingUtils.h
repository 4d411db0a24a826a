#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/FighterStateContext.h"

namespace simulation {

/// Why an action isn't allowed; `None` if it is.
enum class ActionFailedReason : int32_t {
    None,
    IsDead,
    OpponentTeamDead,
    IsFrozen,
    IsDashing,
    IsNormalAttackWindowClosed,
    IsStunned,
    IsInputDisabled,
    IsHitStunned,
    IsKnockedDown,
    IsAirborneNotFloating,
    AttacksDisabled,
    TagInsDisabled,
    TagInsCoolingDown,
    NoMainFighter,
    NoBenchFighter,
    BenchFighterDead,
    IsAirborne,
    InCombinationBasics,
    IsTaggingIn,
    InSpecialIntro,
    IsSpecialAttacking,
    NoOpponentTeam,
    OpponentTaggingIn,
    OpponentIsSpecialAttacking,
    OpponentInCombinationBasics,
    NotEnoughEnergy,
    SpecialNotEquipped,
    SpecialsDisabled,
    OpponentSpecialsLocked
};
ENUM_NAMES(ActionFailedReason, None, IsDead, OpponentTeamDead, IsFrozen, IsDashing,
           IsNormalAttackWindowClosed, IsStunned, IsInputDisabled, IsHitStunned, IsKnockedDown,
           IsAirborneNotFloating, AttacksDisabled, TagInsDisabled, TagInsCoolingDown, NoMainFighter,
           NoBenchFighter, BenchFighterDead, IsAirborne, InCombinationBasics, IsTaggingIn,
           InSpecialIntro, IsSpecialAttacking, NoOpponentTeam, OpponentTaggingIn,
           OpponentIsSpecialAttacking, OpponentInCombinationBasics, NotEnoughEnergy,
           SpecialNotEquipped, SpecialsDisabled, OpponentSpecialsLocked)

/// Whatever the fight's code wants to know of a fighter, and whatever it has a fighter do. Other
/// code neither reads states nor switches them by itself.
namespace FightingUtils {

// Questions. The answer is no for an entity that lacks what is asked about.

/// One whose death is still held back isn't dead.
bool IsDead(Frame& f, EntityRef fighter);
bool IsHealthDepleted(Frame& f, EntityRef fighter);
bool IsStunned(Frame& f, EntityRef fighter);
bool IsHitStunned(Frame& f, EntityRef fighter);
bool IsInputDisabled(Frame& f, EntityRef fighter);
bool IsNormalAttackWindowClosed(Frame& f, EntityRef fighter);
bool IsStaggered(Frame& f, EntityRef fighter);
bool IsDoingStaggerAttack(Frame& f, EntityRef fighter);
bool IsAssisting(Frame& f, EntityRef fighter);
bool IsUnblockableStatusActive(Frame& f, EntityRef fighter);
bool IsUnstoppable(Frame& f, EntityRef fighter);
bool IsIndestructible(Frame& f, EntityRef fighter);

/// `None` without a state machine.
FightingEntityState GetState(const Frame& f, EntityRef fighter);
bool IsAttacking(const Frame& f, EntityRef fighter);
bool IsBlocking(const Frame& f, EntityRef fighter);
bool IsDodging(const Frame& f, EntityRef fighter);
bool IsDashing(const Frame& f, EntityRef fighter);
bool IsInSpecialIntro(const Frame& f, EntityRef fighter);
bool IsChargingAttack(const Frame& f, EntityRef fighter);
bool IsTaggingIn(const Frame& f, EntityRef fighter);
bool IsTaggingOut(const Frame& f, EntityRef fighter);
bool IsKnockedDown(const Frame& f, EntityRef fighter);
bool IsHitReacting(const Frame& f, EntityRef fighter);
bool IsSpecialAttacking(const Frame& f, EntityRef fighter);
bool IsThrowing(const Frame& f, EntityRef fighter);
bool IsAirborne(const Frame& f, EntityRef fighter);
bool IsFalling(const Frame& f, EntityRef fighter);
bool IsAirborneNotFloating(const Frame& f, EntityRef fighter);
bool IsSwitched(const Frame& f, EntityRef fighter);
/// None unless it is attacking.
std::optional<AttackPhase> TryGetAttackPhase(const Frame& f, EntityRef fighter);

/// The fighter has an ability or a clip for the animation.
bool IsValidAction(const Frame& f, EntityRef fighter, AssetRef<AnimString> anim);

/// None without a team.
EntityRef GetTeamEntity(const Frame& f, EntityRef fighter);
/// -1 without a team.
int32_t GetTeamId(const Frame& f, EntityRef fighter);
EntityRef GetEnemyTeamMainFighter(const Frame& f, EntityRef fighter);

AssetRef<SpecialAttack> GetSpecialAttack(const Frame& f, EntityRef fighter, int32_t index);
bool HasSpecial(const Frame& f, EntityRef fighter, int32_t index);
FP GetEnergyRequiredForSpecial(Frame& f, EntityRef fighter, int32_t index);
void SpendEnergy(Frame& f, EntityRef fighter, int32_t specialIndex);

// Whether an action is allowed: the first reason against it.

ActionFailedReason CanAttack(Frame& f, EntityRef fighter);
ActionFailedReason CanSpecial(Frame& f, EntityRef fighter, int32_t specialIndex);
ActionFailedReason CanTagOut(Frame& f, EntityRef fighter, bool isEnhanced);
bool CanLaunch(Frame& f, EntityRef fighter);
bool CanThrowEscape(Frame& f, EntityRef fighter);
bool CanUseChargeAction(Frame& f, EntityRef fighter);
/// There is nothing to hold: the charge is released at once.
bool IsChargeActionAutoRelease(const Frame& f, EntityRef fighter);
bool CanRun(Frame& f, EntityRef fighter);
bool IsParryWindowOpen(Frame& f, EntityRef fighter);
/// Remembers when the block button went down, unless the fighter is blocking.
void TryStampBlockPress(Frame& f, EntityRef fighter);

// Distances, from body to body.

FP GetDistanceToOpponent(Frame& f, EntityRef fighter);
bool InRange(Frame& f, EntityRef fighter, FP distance);
FP GetDistanceToBackWall(Frame& f, EntityRef fighter);
FP GetDistanceToFrontWall(Frame& f, EntityRef fighter);

// The places in the strings of basic attacks.

void ResetComboSequence(Frame& f, EntityRef fighter);
void ResetAirComboSequence(Frame& f, EntityRef fighter);
bool IsPerformingCombo(const Frame& f, EntityRef fighter);
int32_t GetNextLightIndex(const Frame& f, EntityRef fighter);
int32_t GetNextMediumIndex(const Frame& f, EntityRef fighter);
int32_t GetNextAirLightIndex(const Frame& f, EntityRef fighter);
int32_t GetNextAirMediumIndex(const Frame& f, EntityRef fighter);

// Actions. They don't ask whether they are allowed.

void Attack(Frame& f, EntityRef fighter, AttackType type, int32_t index);
void Attack(Frame& f, EntityRef fighter, int32_t startFrame, AttackType type, int32_t index);
/// False if it is charging already or has nothing to charge.
bool ChargeAttack(Frame& f, EntityRef fighter, AttackType type, int32_t index);
/// False unless it was charging.
bool ReleaseAttack(Frame& f, EntityRef fighter, AttackType type, int32_t index);
void Block(Frame& f, EntityRef fighter);
/// False unless it was blocking.
bool Unblock(Frame& f, EntityRef fighter);
void Dash(Frame& f, EntityRef fighter);
void Dodge(Frame& f, EntityRef fighter);
void Run(Frame& f, EntityRef fighter);
void Stun(Frame& f, EntityRef fighter);
void HitReact(Frame& f, EntityRef fighter, const HitResult& result);
void TechThrow(Frame& f, EntityRef fighter, EntityRef attacker);
void ThrowMiss(Frame& f, EntityRef fighter, const HitResult& result);
void OffensiveTagIn_Looping(Frame& f, EntityRef fighter, const FPVector3& position);
void DefensiveTagIn(Frame& f, EntityRef fighter, const FPVector3& position);
void TagOut(Frame& f, EntityRef fighter, bool skipIntro, bool skipTagOutSequence);
void TagOutDeathOutro(Frame& f, EntityRef fighter);

/// Raises the signal that every change of state goes through. The state starts with `context`.
void SwitchState(Frame& f, EntityRef fighter, FightingEntityState state,
                 const FighterStateContext& context = {});

/// Shows or hides it.
void SetEnabled(Frame& f, EntityRef fighter, bool enabled);
/// Turns it as if it belonged to the other side, or back. False if it has no side.
bool SwitchSides(Frame& f, EntityRef fighter, bool switchSides);
/// A fighter stays within reach of its opponent, and on its side.
void TeleportToPosition(Frame& f, EntityRef entity, FPVector3 position);

/// Tells the systems of a change, or whenever `alwaysSendSignal` says so.
void SetFighterAttackPhase(Frame& f, EntityRef fighter, FighterStateAttackContext& attack,
                           AttackPhase phase, bool alwaysSendSignal);

struct AttackAbility {
    uint32_t InstanceID = 0;
    AttackType Type{};
    int32_t Index = 0;
    int32_t StartFrame = 0;
};
/// What a fighter attacks with, or what a projectile was made by.
std::optional<AttackAbility> TryGetCurrentAttackAbility(const Frame& f, EntityRef entity);
/// True once for each attack.
bool GetAndUpdateIsFirstHit(Frame& f, EntityRef fighter);

/// The variable's value, while it has one, takes the place of the animation.
void SetupAnimationOverrideVariable(Frame& f, EntityRef fighter, AssetRef<AnimString> anim,
                                    AssetRef<VariableDef> variable);
std::optional<AssetRef<AnimString>> TryGetAnimationOverride(Frame& f, EntityRef fighter,
                                                            AssetRef<AnimString> anim);
/// What the fighter plays for `anim`: a replacement that it has, or `anim` itself.
AssetRef<AnimString> OverrideAnimation(Frame& f, EntityRef fighter, AssetRef<AnimString> anim);

/// For developers: where the fighter is and what it does.
std::string GetDebugString(const Frame& f, EntityRef fighter);

}  // namespace FightingUtils

}  // namespace simulation
