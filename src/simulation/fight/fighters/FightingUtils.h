#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/FighterStateContext.h"

namespace simulation {

/// The reason why an action isn't allowed, or `None` if it is.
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

/// Queries and actions of fighters. All other code of the fight reads and switches the states of
/// fighters through these functions.
namespace FightingUtils {

// Queries. They return false if the entity lacks the data in question.

/// Returns false while the fighter's death is delayed.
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

/// Returns `None` if the entity has no state machine.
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
/// Returns nothing unless the fighter is attacking.
std::optional<AttackPhase> TryGetAttackPhase(const Frame& f, EntityRef fighter);

/// Returns whether the fighter has an ability or a clip for the animation.
bool IsValidAction(const Frame& f, EntityRef fighter, AssetRef<AnimString> anim);

/// Returns null if the fighter has no team.
EntityRef GetTeamEntity(const Frame& f, EntityRef fighter);
/// Returns -1 if the fighter has no team.
int32_t GetTeamId(const Frame& f, EntityRef fighter);
EntityRef GetEnemyTeamMainFighter(const Frame& f, EntityRef fighter);

AssetRef<SpecialAttack> GetSpecialAttack(const Frame& f, EntityRef fighter, int32_t index);
bool HasSpecial(const Frame& f, EntityRef fighter, int32_t index);
FP GetEnergyRequiredForSpecial(Frame& f, EntityRef fighter, int32_t index);
void SpendEnergy(Frame& f, EntityRef fighter, int32_t specialIndex);

// These check whether an action is allowed, and return the first reason against it.

ActionFailedReason CanAttack(Frame& f, EntityRef fighter);
/// Returns None during a hit freeze, too, so that buttons don't flicker. `IntentSystem` starts the
/// special afterward.
ActionFailedReason CanSpecial(Frame& f, EntityRef fighter, int32_t specialIndex);
ActionFailedReason CanTagOut(Frame& f, EntityRef fighter, bool isEnhanced);
bool CanLaunch(Frame& f, EntityRef fighter);
bool CanThrowEscape(Frame& f, EntityRef fighter);
bool CanUseChargeAction(Frame& f, EntityRef fighter);
/// Returns true if there is no charge animation to hold, so that the charge is released at once.
bool IsChargeActionAutoRelease(const Frame& f, EntityRef fighter);
bool CanRun(Frame& f, EntityRef fighter);
bool IsParryWindowOpen(Frame& f, EntityRef fighter);
/// Records when the block button was pressed, unless the fighter is already blocking.
void TryStampBlockPress(Frame& f, EntityRef fighter);

// Distances, measured between the edges of the bodies.

FP GetDistanceToOpponent(Frame& f, EntityRef fighter);
bool InRange(Frame& f, EntityRef fighter, FP distance);
FP GetDistanceToBackWall(Frame& f, EntityRef fighter);
FP GetDistanceToFrontWall(Frame& f, EntityRef fighter);

// Progress in the combo sequences of basic attacks.

void ResetComboSequence(Frame& f, EntityRef fighter);
void ResetAirComboSequence(Frame& f, EntityRef fighter);
bool IsPerformingCombo(const Frame& f, EntityRef fighter);
int32_t GetNextLightIndex(const Frame& f, EntityRef fighter);
int32_t GetNextMediumIndex(const Frame& f, EntityRef fighter);
int32_t GetNextAirLightIndex(const Frame& f, EntityRef fighter);
int32_t GetNextAirMediumIndex(const Frame& f, EntityRef fighter);

// Actions. They don't check whether they are allowed.

void Attack(Frame& f, EntityRef fighter, AttackType type, int32_t index);
void Attack(Frame& f, EntityRef fighter, int32_t startFrame, AttackType type, int32_t index);
/// Returns false if the fighter is already charging or has no charge animation.
bool ChargeAttack(Frame& f, EntityRef fighter, AttackType type, int32_t index);
/// Returns false if the fighter wasn't charging.
bool ReleaseAttack(Frame& f, EntityRef fighter, AttackType type, int32_t index);
void Block(Frame& f, EntityRef fighter);
/// Returns false if the fighter wasn't blocking.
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

/// Raises the signal through which all state changes are made. `context` is the new state's initial
/// context.
void SwitchState(Frame& f, EntityRef fighter, FightingEntityState state,
                 const FighterStateContext& context = {});

/// Shows or hides the fighter.
void SetEnabled(Frame& f, EntityRef fighter, bool enabled);
/// Makes the fighter face as if it belonged to the other side, or turns it back. Returns false if
/// the entity has no team.
bool SwitchSides(Frame& f, EntityRef fighter, bool switchSides);
/// Moves the entity at once. A fighter is kept within the maximum distance of its opponent and on
/// its own side.
void TeleportToPosition(Frame& f, EntityRef entity, FPVector3 position);

/// Sets the attack phase. Signals the change to the systems, or always if `alwaysSendSignal` is
/// true.
void SetFighterAttackPhase(Frame& f, EntityRef fighter, FighterStateAttackContext& attack,
                           AttackPhase phase, bool alwaysSendSignal);

struct AttackAbility {
    uint32_t InstanceID = 0;
    AttackType Type{};
    int32_t Index = 0;
    int32_t StartFrame = 0;
};
/// Returns the ability that a fighter is attacking with, or the one that created a projectile.
std::optional<AttackAbility> TryGetCurrentAttackAbility(const Frame& f, EntityRef entity);
/// Returns true once per attack.
bool GetAndUpdateIsFirstHit(Frame& f, EntityRef fighter);

/// Lets a variable replace the animation. As long as the variable has a value, that animation is
/// used instead.
void SetupAnimationOverrideVariable(Frame& f, EntityRef fighter, AssetRef<AnimString> anim,
                                    AssetRef<VariableDef> variable);
std::optional<AssetRef<AnimString>> TryGetAnimationOverride(Frame& f, EntityRef fighter,
                                                            AssetRef<AnimString> anim);
/// Returns the animation that the fighter plays for `anim`: a valid replacement, or `anim` itself.
AssetRef<AnimString> OverrideAnimation(Frame& f, EntityRef fighter, AssetRef<AnimString> anim);

/// Describes the fighter's position, movement and state, for debugging.
std::string GetDebugString(const Frame& f, EntityRef fighter);

}  // namespace FightingUtils

}  // namespace simulation
