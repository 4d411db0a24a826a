/*
 * Builds the system lists of a simulation, one for fights and one for the front end. Both
 * functions pass a list of types to Make, which creates one object per type and returns them in
 * the order written. Updates and signals follow that order, so moving a line changes which results
 * of other systems a system sees within a tick. TrovRules::CreateSystems picks the list from the
 * simulation config.
 */
#include "simulation/tables/SystemSetup.h"

#include "simulation/core/FrameworkSystems.h"
#include "simulation/fight/combat/ActionSystems.h"
#include "simulation/fight/combat/Health.h"
#include "simulation/fight/combat/HitResolution.h"
#include "simulation/fight/combat/InputSystems.h"
#include "simulation/fight/combat/IntentSystem.h"
#include "simulation/fight/combat/Reactions.h"
#include "simulation/fight/combat/Throws.h"
#include "simulation/fight/effects/AbilitySystem.h"
#include "simulation/fight/effects/CombatMods.h"
#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/effects/StatusEffectListenerSystem.h"
#include "simulation/fight/fighters/FighterStateMachine.h"
#include "simulation/fight/fighters/FighterSystem.h"
#include "simulation/fight/fighters/FreezeSystem.h"
#include "simulation/fight/fighters/MatchSystems.h"
#include "simulation/fight/fighters/PlayerSpawnSystem.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/fight/messages/GameMessagerListenerSystem.h"
#include "simulation/fight/movement/AnimSystem.h"
#include "simulation/fight/movement/CollisionSystem.h"
#include "simulation/fight/movement/MapService.h"
#include "simulation/fight/movement/MovementSystems.h"
#include "simulation/fight/movement/Projectiles.h"
#include "simulation/fight/opponent/AISystem.h"
#include "simulation/fight/statistics/ActionStatsSystems.h"
#include "simulation/fight/statistics/CombatLog.h"
#include "simulation/fight/statistics/HitTrackingSystem.h"
#include "simulation/fight/statistics/StatTracking.h"
#include "simulation/fight/statistics/StreakSystems.h"
#include "simulation/fightnodes/HitNodes.h"
#include "simulation/model/SpawnFlagCleanupSystem.h"
#include "simulation/scripts/commands/CommonCommandSystem.h"
#include "simulation/scripts/frontend/TutorialService.h"
#include "simulation/scripts/runtime/LifetimeSystems.h"
#include "simulation/scripts/runtime/ScriptSystems.h"
#include "simulation/scripts/runtime/TagOutListenerSystem.h"
#include "simulation/scripts/runtime/TimelineSystem.h"
#include "simulation/tables/DynamicAssetInitSystem.h"
#include "simulation/variables/VariableSystems.h"

namespace simulation::SystemSetup {

namespace {

// Each type must be default-constructible and derive from System, with its full definition
// included above. The fold over the comma operator runs strictly from left to right, which ties
// the vector order to the order of the template arguments. Nothing checks for repeats: a type
// named twice gives two separate objects.
template <class... Systems>
std::vector<std::unique_ptr<System>> Make() {
    // Filled by push_back because an initializer list would have to copy its elements, and a
    // unique_ptr can only be moved.
    std::vector<std::unique_ptr<System>> systems;
    (systems.push_back(std::make_unique<Systems>()), ...);
    // Returning the local by name moves or elides it, so the caller becomes the owner of the
    // systems.
    return systems;
}

}  // namespace

// Each number is the position in the complete list of systems. Unused positions are left out.
// clang-format off

std::vector<std::unique_ptr<System>> CreateGameplaySystems() {
    // The numbers 69 and 72 are not in use, so a number does not always give the index in the
    // returned vector. Up to DamageTrackingSystem the index is the number minus 1, but MapSystem,
    // number 70, has index 68, and PlayerDisconnectedSystem, number 82, has index 79. Order
    // matters between neighbours: MovementSystem runs before CollisionSystem and HitBoxSystem
    // before HitResolverSystem, so the second of each pair works on what the first left in the
    // same tick.
    return Make<
        DebugCommandSystem,  // 1
        EntityPrototypeSystem,  // 2
        PlayerConnectedSystem,  // 3
        TimeSystem,  // 4
        VariablesSystem,  // 5
        EffectsListenerSystem,  // 6
        StatusEffectListenerSystem,  // 7
        TagOutListenerSystem,  // 8
        BlockStreakSystem,  // 9
        HitStreakSystem,  // 10
        ComboCounterSystem,  // 11
        ComboProgressionTrackerSystem,  // 12
        GameMessagerListenerSystem,  // 13
        TutorialListenerSystem,  // 14
        CommonCommandSystem,  // 15
        PlayerReadySystem,  // 16
        FreezeSystem,  // 17
        EffectsSystem,  // 18
        AbilitySystem,  // 19
        WorldStateMachineSystem,  // 20
        TrovScriptSystem,  // 21
        FighterStateMachineSystem,  // 22
        QueuedTagInSpecialSystem,  // 23
        InputSystem,  // 24
        InputBufferSystem,  // 25
        ReactionsSystem,  // 26
        AISystem,  // 27
        AIThreatSystem,  // 28
        IntentSystem,  // 29
        ActionsOverrideSystem,  // 30
        ActionsClashResolutionSystem,  // 31
        ActionsProcessorSystem,  // 32
        ProjectileLifetimeSystem,  // 33
        AnimSystem,  // 34
        SyncedMovementSystem,  // 35
        RootMotionMovementSystem,  // 36
        SlideMovementSystem,  // 37
        KinematicMovementSystem,  // 38
        KnockbackMovementSystem,  // 39
        GravityMovementSystem,  // 40
        MovementSystem,  // 41
        CollisionSystem,  // 42
        MovementVariablesSystem,  // 43
        HitBoxSystem,  // 44
        HitResolverSystem,  // 45
        ThrowEscapeSystem,  // 46
        ProjectileWallCollisionCleanupSystem,  // 47
        TimeStatsTrackerSystem,  // 48
        WhiteHealthSystem,  // 49
        TrovScriptLateUpdateSystem,  // 50
        ModifyHealthSyncedTimerSystem,  // 51
        BufferedDeathSystem,  // 52
        BufferedFighterStateMachineTransitionSystem,  // 53
        TimelineSystem,  // 54
        UnspawnSystem,  // 55
        MatchTimerSystem,  // 56
        CooldownSystem,  // 57
        OrphanedChildCleanupSystem,  // 58
        VariableCleanupSystem,  // 59
        SpawnFlagCleanupSystem,  // 60
        DynamicAssetInitSystem,  // 61
        WallCollisionSystem,  // 62
        StatTrackingSetupSystem,  // 63
        EnergySystem,  // 64
        PlayerSpawnSystem,  // 65
        FighterSystem,  // 66
        HitTrackingSystem,  // 67
        DamageTrackingSystem,  // 68
        MapSystem,  // 70
        ProjectileSystem,  // 71
        TagInStatsTrackingSystem,  // 73
        ThrowEscapeStatsTrackingSystem,  // 74
        MovementStatsTrackingSystem,  // 75
        AirAttackSelfKnockupSystem,  // 76
        CombatModSystem,  // 77
        VariableModifierHitsRemainingSystem,  // 78
        WaitForXHitResultsSystem,  // 79
        CombatLogSystem,  // 80
        EntityLifecycleVariableSystem,  // 81
        PlayerDisconnectedSystem>  // 82
        ();
}

// FESystem occurs only in this list. The other 15 types are in the gameplay list too, in the same
// relative order but at other positions: TrovScriptSystem is 10 here and 21 there. A change to one
// of these shared systems therefore reaches both fights and the front end.
std::vector<std::unique_ptr<System>> CreateFESystems() {
    // The numbers have no gaps here, so the index is the number minus 1. The last entry carries
    // the closing bracket of the template arguments, so a system appended after FESystem has to
    // take it over.
    return Make<
        DebugCommandSystem,  // 1
        EntityPrototypeSystem,  // 2
        PlayerConnectedSystem,  // 3
        TimeSystem,  // 4
        VariablesSystem,  // 5
        GameMessagerListenerSystem,  // 6
        TutorialListenerSystem,  // 7
        CommonCommandSystem,  // 8
        FreezeSystem,  // 9
        TrovScriptSystem,  // 10
        TrovScriptLateUpdateSystem,  // 11
        TimelineSystem,  // 12
        OrphanedChildCleanupSystem,  // 13
        VariableCleanupSystem,  // 14
        SpawnFlagCleanupSystem,  // 15
        FESystem>  // 16
        ();
}

// clang-format on

}  // namespace simulation::SystemSetup
