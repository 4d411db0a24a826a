#pragma once

#include "simulation/model/Records.h"

/// Components of the world entity and the match.
namespace simulation {

/// Singleton.
struct WorldComponent {
    EntityRef Entity;  // the world entity
    FIELDS(WorldComponent, Entity)
};

/// Base marker of a world-state context.
struct WorldStateContextComponent {
    FIELDS(WorldStateContextComponent)
};

struct WorldStateWaitForPlayersContextComponent {
    FP Time;  // seconds waited
    FIELDS(WorldStateWaitForPlayersContextComponent, Time)
};

struct WorldStateCountdownContextComponent {
    FP Time;
    QBoolean SkipCountdown;
    QBoolean TriggeredTagOut;
    FIELDS(WorldStateCountdownContextComponent, Time, SkipCountdown, TriggeredTagOut)
};

struct WorldStateCinematicContextComponent {
    EntityRef Driver;  // fighter whose ultimate plays
    uint32_t AbilityInstanceID{};
    QBoolean Skipped;
    QBoolean ResumeAmbientVFX;
    FIELDS(WorldStateCinematicContextComponent, Driver, AbilityInstanceID, Skipped,
           ResumeAmbientVFX)
};

struct WorldStateWallBreakContextComponent {
    EntityRef Attacker;
    EntityRef Defender;
    FIELDS(WorldStateWallBreakContextComponent, Attacker, Defender)
};

struct WorldStateKOContextComponent {
    FP Time;
    FP TimeInDeadIdle;
    FP WaitTimeInDeadIdle;
    EntityRef Victim;
    EntityRef VictimTeam;
    QBoolean GameOver;
    QBoolean DoubleKO;
    FIELDS(WorldStateKOContextComponent, Time, TimeInDeadIdle, WaitTimeInDeadIdle, Victim,
           VictimTeam, GameOver, DoubleKO)
};

struct WorldStateTimeOverContextComponent {
    FP Time;
    FIELDS(WorldStateTimeOverContextComponent, Time)
};

/// Singleton; the current level of the arena map.
struct MapComponent {
    int32_t CurrentLevelIndex{};
    FIELDS(MapComponent, CurrentLevelIndex)
};

}  // namespace simulation
