/*
 * Defines plain data components without logic: the state of the computer opponent, running streak
 * and combo counts, and the collected statistics. Attacks in progress are kept in one singleton,
 * while the totals are kept per entity.
 */
#pragma once

#include "simulation/model/Records.h"

/// Components of the computer opponent and of statistics.
namespace simulation {

struct AIComponent {
    FP Difficulty;
    // The braces set the enums to their zero value, which they would not get by default.
    AIState State{};
    AIAction CurrentAction{};
    FP ActionTimer;
    QBoolean FinishedCombo;
    QListPtr<EntityRef> ActiveScripts;
    FIELDS(AIComponent, Difficulty, State, CurrentAction, ActionTimer, FinishedCombo, ActiveScripts)
};

struct AIScriptsComponent {
    // These are the script assets, whereas `AIComponent::ActiveScripts` holds entities.
    QListPtr<AssetRef<TrovGraph>> Scripts;
    FIELDS(AIScriptsComponent, Scripts)
};

struct BlockStreakComponent {
    int32_t Streak{};
    FIELDS(BlockStreakComponent, Streak)
};

struct HitStreakComponent {
    int32_t Streak{};
    FIELDS(HitStreakComponent, Streak)
};

struct ComboCounterComponent {
    int32_t Counter{};
    FIELDS(ComboCounterComponent, Counter)
};

// Light and medium attacks are counted, but a tag-in and a heavy attack are only flags, so a
// second one leaves no trace.
struct ComboProgressionTrackerComponent {
    int32_t Progression{};
    int32_t LightAttacks{};
    int32_t MediumAttacks{};
    QBoolean DidTagIn;
    QBoolean DidHeavy;
    FIELDS(ComboProgressionTrackerComponent, Progression, LightAttacks, MediumAttacks, DidTagIn,
           DidHeavy)
};

struct StatTrackingComponent {
    TrackedStats Stats;
    FIELDS(StatTrackingComponent, Stats)
};

/// Singleton with the attacks whose results are being collected. All zero in a new frame.
struct StatTrackingManager {
    FP CleanOldMovesTimer;
    // Keyed by number, not by fighter, so one fighter can have several attacks in progress. Each
    // entry names its fighter.
    QDictionaryPtr<uint32_t, InProgressMoveStats> StatsByInstanceId;
    static constexpr bool kAllocates = true;
    FIELDS(StatTrackingManager, CleanOldMovesTimer, StatsByInstanceId)
};

struct TelemetryComponent {
    QDictionaryPtr<AssetRef<TelemetryStatDef>, FP> Stats;
    static constexpr bool kAllocates = true;
    FIELDS(TelemetryComponent, Stats)
};

/// A readable name of the entity for developer tools.
struct DebugNameComponent {
    QString64 Name;
    AssetRef<EntityPrototype> Prototype;
    FIELDS(DebugNameComponent, Name, Prototype)
};

}  // namespace simulation
