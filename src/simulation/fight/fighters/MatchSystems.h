#pragma once

#include "simulation/core/System.h"

namespace simulation {

/// Ends the fight when the time limit is reached. Intros and other cinematics don't count.
class MatchTimerSystem : public System {
public:
    void Update(Frame& f) override;
    static bool ShouldRunMatchTimer(const Frame& f);
    /// Returns the duration of the match so far, in seconds.
    static FP GetMatchTime(const Frame& f);
};

/// Records which players have finished loading.
class PlayerReadySystem : public System {
public:
    void Update(Frame& f) override;
};

/// Makes players who leave before the round is decided lose.
class PlayerDisconnectedSystem : public System, public IOnPlayerDisconnected {
public:
    void OnPlayerDisconnected(Frame& f, PlayerRef player) override;
    static void ForfeitPlayer(Frame& f, PlayerRef player);
    static void ForfeitTo(Frame& f, EntityRef winningTeam);
};

}  // namespace simulation
