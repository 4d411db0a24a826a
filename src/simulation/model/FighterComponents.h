#pragma once

#include "simulation/model/Records.h"

/// Components of teams, fighters and players.
namespace simulation {

/// A team and its fighters. On the team entity.
struct TeamComponent {
    int32_t TeamID{};      // 1 for the first player's team, 2 for the second
    EntityRef TeamEntity;  // this team's entity
    EntityRef EnemyTeam;
    EntityRef MainFighter;   // fighter on the field
    EntityRef BenchFighter;  // the partner who waits to be tagged in
    FIELDS(TeamComponent, TeamID, TeamEntity, EnemyTeam, MainFighter, BenchFighter)
};

/// The team that the entity belongs to. On each fighter and on the team entity itself.
struct TeamMember {
    int32_t TeamID{};
    EntityRef TeamEntity;
    FIELDS(TeamMember, TeamID, TeamEntity)
};

/// The result of the round. On the team entity, once the round is over.
struct TeamRoundResultsComponent {
    RoundResult Result{};
    FIELDS(TeamRoundResultsComponent, Result)
};

/// The player whose input controls the team. On the team entity.
struct PlayerLink {
    PlayerRef Player;
    FIELDS(PlayerLink, Player)
};

/// A player who has joined. Each one has an entity of its own until the teams are spawned.
struct PlayerSpawnerComponent {
    PlayerRef Player;
    FIELDS(PlayerSpawnerComponent, Player)
};

/// A player who is still loading. Replaces `PlayerSpawnerComponent` when the teams are spawned, and
/// is removed when the player is ready.
struct PlayerLoadingFlagComponent {
    PlayerRef Player;
    FIELDS(PlayerLoadingFlagComponent, Player)
};

/// The general state of a fighter. On every fighter.
struct FighterComponent {
    EntityRef Team;
    EntityRef Entity;               // the fighter itself
    AssetRef<EntityPrototype> EPA;  // the fighter's prototype
    FP Radius;                      // body radius
    QBoolean EnableCollider;
    int32_t LightAttackIndex{};
    int32_t MediumAttackIndex{};
    int32_t LightAirAttackIndex{};
    int32_t MediumAirAttackIndex{};  // the next attack in each of the four basic chains
    AttackType CurrentAttackType{};
    int32_t CurrentAttackIndex{};
    QBoolean Enabled;
    FIELDS(FighterComponent, Team, Entity, EPA, Radius, EnableCollider, LightAttackIndex,
           MediumAttackIndex, LightAirAttackIndex, MediumAirAttackIndex, CurrentAttackType,
           CurrentAttackIndex, Enabled)
};

/// The names by which the setup data identifies the fighter. On every fighter.
struct FighterIdentifierComponent {
    QStringUtf8_128 Identifier;  // the hero's identifier
    QStringUtf8_64 Template;     // the template's name
    FIELDS(FighterIdentifierComponent, Identifier, Template)
};

/// Presentation data of the fighter.
struct FighterPresentableComponent {
    AssetRef<FighterPresentable> Presentable;
    FIELDS(FighterPresentableComponent, Presentable)
};

/// The fighter that a listener entity follows.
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
    QListPtr<EntityRef> Special1Scripts;  // the script entities started for special 1
    FP Special1DamagePercent;
    AssetRef<SpecialAttack> Special2;
    QListPtr<EntityRef> Special2Scripts;
    FP Special2DamagePercent;
    FIELDS(SpecialsComponent, Special1, Special1Scripts, Special1DamagePercent, Special2,
           Special2Scripts, Special2DamagePercent)
};

/// A tag-in special that is waiting to start.
struct QueuedTagInSpecialComponent {
    int32_t SpecialIndex{};
    FIELDS(QueuedTagInSpecialComponent, SpecialIndex)
};

/// The owner of a pet. On the pet.
struct PetComponent {
    EntityRef Owner;
    FIELDS(PetComponent, Owner)
};

/// The pet of a fighter. On the fighter that owns it.
struct PetOwnerComponent {
    AssetRef<PetOwnerInfo> Info;
    FIELDS(PetOwnerComponent, Info)
};

/// Present while the entity takes part in the fight, such as a fighter on the field or a projectile
/// in flight.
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

/// Present during the tick in which the entity is spawned. Removed by `SpawnFlagCleanupSystem`.
struct SpawnedFlagComponent {
    FIELDS(SpawnedFlagComponent)
};

/// Present while the fighter has switched sides and faces the opposite direction.
struct SwitchSidesFlagComponent {
    FIELDS(SwitchSidesFlagComponent)
};

/// Present on the world entity once the fight has started.
struct FightStartedFlagComponent {
    FIELDS(FightStartedFlagComponent)
};

/// The kind of attack that killed the fighter.
struct KilledByAttackComponent {
    simulation::AttackType AttackType{};
    FIELDS(KilledByAttackComponent, AttackType)
};

/// A death that the buffered-death system will carry out.
struct BufferedDeathComponent {
    EntityRef Attacker;
    EntityRef Defender;
    FIELDS(BufferedDeathComponent, Attacker, Defender)
};

/// Pauses the decay of white health.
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

/// Maps the name of an animation to the variable that contains the name of its replacement.
struct FighterAnimOverrideComponent {
    QDictionaryPtr<AssetRef<AnimString>, AssetRef<VariableDef>> AnimOverrides;
    static constexpr bool kAllocates = true;
    FIELDS(FighterAnimOverrideComponent, AnimOverrides)
};

/// On a listener entity: the entity whose tag-out is awaited.
struct TagOutListenerComponent {
    EntityRef Entity;
    FIELDS(TagOutListenerComponent, Entity)
};

/// The current state of the fighter. On every fighter.
struct FighterStateMachineComponent {
    FightingEntityState PreviousState{};
    FightingEntityState State{};
    AssetRef<FighterStateMachine> StateMachine;
    FighterStateContext Context;  // the data of the current state
    FIELDS(FighterStateMachineComponent, PreviousState, State, StateMachine, Context)
};

/// A state transition made in the current tick.
struct FighterStateMachineTransitionTempComponent {
    FightingEntityState FromState{};
    FightingEntityState ToState{};
    FIELDS(FighterStateMachineTransitionTempComponent, FromState, ToState)
};

/// A state transition that the buffered-transition system will carry out.
struct FighterStateMachineBufferedTransitionTempComponent {
    FightingEntityState FromState{};
    FightingEntityState ToState{};
    FIELDS(FighterStateMachineBufferedTransitionTempComponent, FromState, ToState)
};

}  // namespace simulation
