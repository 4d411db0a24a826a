#pragma once

#include "simulation/core/System.h"

namespace simulation {

/// Ends the fight when its time is up. Only the fight itself counts.
class MatchTimerSystem : public System {
public:
    void Update(Frame& f) override;
    static bool ShouldRunMatchTimer(const Frame& f);
    /// The match's time in seconds.
    static FP GetMatchTime(const Frame& f);
};

/// Notes which players have loaded.
class PlayerReadySystem : public System {
public:
    void Update(Frame& f) override;
};

/// Who leaves before the round is decided has lost.
class PlayerDisconnectedSystem : public System, public IOnPlayerDisconnected {
public:
    void OnPlayerDisconnected(Frame& f, PlayerRef player) override;
    static void ForfeitPlayer(Frame& f, PlayerRef player);
    static void ForfeitTo(Frame& f, EntityRef winningTeam);
};

}  // namespace simulation
