#pragma once

#include "simulation/model/Records.h"

/// Components of the world entity and the match.
namespace simulation {

/// Singleton that refers to the world entity.
struct WorldComponent {
    EntityRef Entity;  // the world entity
    FIELDS(WorldComponent, Entity)
};

/// The context of a world state that has no data of its own.
struct WorldStateContextComponent {
    FIELDS(WorldStateContextComponent)
};

struct WorldStateWaitForPlayersContextComponent {
    FP Time;  // the time waited, in seconds
    FIELDS(WorldStateWaitForPlayersContextComponent, Time)
};

struct WorldStateCountdownContextComponent {
    FP Time;
    QBoolean SkipCountdown;
    QBoolean TriggeredTagOut;
    FIELDS(WorldStateCountdownContextComponent, Time, SkipCountdown, TriggeredTagOut)
};

struct WorldStateCinematicContextComponent {
    EntityRef Driver;  // the fighter whose ultimate is playing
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

/// Singleton with the current level of the arena.
struct MapComponent {
    int32_t CurrentLevelIndex{};
    FIELDS(MapComponent, CurrentLevelIndex)
};

}  // namespace simulation
