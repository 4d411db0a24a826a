#pragma once

#include "simulation/model/Records.h"

/// Components of teams, fighters and players.
namespace simulation {

/// What a team of fighters shares. On the team entity.
struct TeamComponent {
    int32_t TeamID{};      // 1 for the first player's team, 2 for the second
    EntityRef TeamEntity;  // this team's entity
    EntityRef EnemyTeam;
    EntityRef MainFighter;   // fighter on the field
    EntityRef BenchFighter;  // partner waiting to tag in
    FIELDS(TeamComponent, TeamID, TeamEntity, EnemyTeam, MainFighter, BenchFighter)
};

/// On each fighter and on the team entity: its team.
struct TeamMember {
    int32_t TeamID{};
    EntityRef TeamEntity;
    FIELDS(TeamMember, TeamID, TeamEntity)
};

/// On the team entity after the round.
struct TeamRoundResultsComponent {
    RoundResult Result{};
    FIELDS(TeamRoundResultsComponent, Result)
};

/// On the team entity: the player slot whose input drives it.
struct PlayerLink {
    PlayerRef Player;
    FIELDS(PlayerLink, Player)
};

/// On a bookkeeping entity per added player, until the teams are spawned.
struct PlayerSpawnerComponent {
    PlayerRef Player;
    FIELDS(PlayerSpawnerComponent, Player)
};

/// On the same bookkeeping entity after spawning, until the ready check removes it.
struct PlayerLoadingFlagComponent {
    PlayerRef Player;
    FIELDS(PlayerLoadingFlagComponent, Player)
};

/// On every fighter.
struct FighterComponent {
    EntityRef Team;
    EntityRef Entity;               // the fighter itself
    AssetRef<EntityPrototype> EPA;  // the fighter's prototype
    FP Radius;                      // body radius
    QBoolean EnableCollider;
    int32_t LightAttackIndex{};
    int32_t MediumAttackIndex{};
    int32_t LightAirAttackIndex{};
    int32_t MediumAirAttackIndex{};  // next index in each basic chain
    AttackType CurrentAttackType{};
    int32_t CurrentAttackIndex{};
    QBoolean Enabled;
    FIELDS(FighterComponent, Team, Entity, EPA, Radius, EnableCollider, LightAttackIndex,
           MediumAttackIndex, LightAirAttackIndex, MediumAirAttackIndex, CurrentAttackType,
           CurrentAttackIndex, Enabled)
};

/// On every fighter.
struct FighterIdentifierComponent {
    QStringUtf8_128 Identifier;  // the hero identifier of the setup
    QStringUtf8_64 Template;     // the template name of the setup
    FIELDS(FighterIdentifierComponent, Identifier, Template)
};

/// Presentation data of the fighter.
struct FighterPresentableComponent {
    AssetRef<FighterPresentable> Presentable;
    FIELDS(FighterPresentableComponent, Presentable)
};

/// On a listener entity that follows one fighter.
struct FighterListenerComponent {
    EntityRef FighterEntity;
    FIELDS(FighterListenerComponent, FighterEntity)
};

/// The fighter's base statistics asset.
struct BaseStatsComponent {
    AssetRef<CharacterStats> BaseStats;
    FIELDS(BaseStatsComponent, BaseStats)
};

struct SpecialsComponent {
    AssetRef<SpecialAttack> Special1;
    QListPtr<EntityRef> Special1Scripts;  // script entities started for special 1
    FP Special1DamagePercent;
    AssetRef<SpecialAttack> Special2;
    QListPtr<EntityRef> Special2Scripts;
    FP Special2DamagePercent;
    FIELDS(SpecialsComponent, Special1, Special1Scripts, Special1DamagePercent, Special2,
           Special2Scripts, Special2DamagePercent)
};

/// A tag-in special waiting to start.
struct QueuedTagInSpecialComponent {
    int32_t SpecialIndex{};
    FIELDS(QueuedTagInSpecialComponent, SpecialIndex)
};

/// On a pet: its owner.
struct PetComponent {
    EntityRef Owner;
    FIELDS(PetComponent, Owner)
};

/// On a fighter that owns a pet.
struct PetOwnerComponent {
    AssetRef<PetOwnerInfo> Info;
    FIELDS(PetOwnerComponent, Info)
};

/// The entity takes part in the fight (fighter on the field, live projectile).
struct IsActiveComponent {
    FIELDS(IsActiveComponent)
};

/// The fighter is alive.
struct IsAliveComponent {
    FIELDS(IsAliveComponent)
};

/// The fighter is dead.
struct IsDeadComponent {
    FIELDS(IsDeadComponent)
};

/// The fighter is on the bench.
struct IsBenchedComponent {
    FIELDS(IsBenchedComponent)
};

/// Added on spawn; removed by `SpawnFlagCleanupSystem`.
struct SpawnedFlagComponent {
    FIELDS(SpawnedFlagComponent)
};

/// The fighter's facing must be switched.
struct SwitchSidesFlagComponent {
    FIELDS(SwitchSidesFlagComponent)
};

/// The fight has started.
struct FightStartedFlagComponent {
    FIELDS(FightStartedFlagComponent)
};

/// The kind of attack that killed the fighter.
struct KilledByAttackComponent {
    simulation::AttackType AttackType{};
    FIELDS(KilledByAttackComponent, AttackType)
};

/// A death to be applied by the buffered-death system.
struct BufferedDeathComponent {
    EntityRef Attacker;
    EntityRef Defender;
    FIELDS(BufferedDeathComponent, Attacker, Defender)
};

/// White-health decay is paused.
struct WhiteHealthDecayPausedComponent {
    FP PauseRemaining;  // seconds
    FIELDS(WhiteHealthDecayPausedComponent, PauseRemaining)
};

/// The entity is frozen (hit stop).
struct FreezeComponent {
    FP FreezeDuration;
    FP FreezeTime;
    FIELDS(FreezeComponent, FreezeDuration, FreezeTime)
};

/// Per animation name, the variable that names its replacement.
struct FighterAnimOverrideComponent {
    QDictionaryPtr<AssetRef<AnimString>, AssetRef<VariableDef>> AnimOverrides;
    static constexpr bool kAllocates = true;
    FIELDS(FighterAnimOverrideComponent, AnimOverrides)
};

/// A listener for tag-outs of that entity.
struct TagOutListenerComponent {
    EntityRef Entity;
    FIELDS(TagOutListenerComponent, Entity)
};

/// On every fighter.
struct FighterStateMachineComponent {
    FightingEntityState PreviousState{};
    FightingEntityState State{};
    AssetRef<FighterStateMachine> StateMachine;
    FighterStateContext Context;  // the per-state data union
    FIELDS(FighterStateMachineComponent, PreviousState, State, StateMachine, Context)
};

/// A transition made this tick.
struct FighterStateMachineTransitionTempComponent {
    FightingEntityState FromState{};
    FightingEntityState ToState{};
    FIELDS(FighterStateMachineTransitionTempComponent, FromState, ToState)
};

/// A transition buffered for the buffered-transition system.
struct FighterStateMachineBufferedTransitionTempComponent {
    FightingEntityState FromState{};
    FightingEntityState ToState{};
    FIELDS(FighterStateMachineBufferedTransitionTempComponent, FromState, ToState)
};

}  // namespace simulation
