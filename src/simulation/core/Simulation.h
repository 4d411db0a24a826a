#pragma once

#include <memory>

#include "simulation/core/Frame.h"

namespace simulation {

/// A running simulation. It initializes a frame and advances it tick by tick. The session decides
/// which ticks to run, on which frames and with which input, and it communicates with other
/// players.
class Simulation {
public:
    Simulation(const GameRules& rules, AssetDatabase& assets,
               std::shared_ptr<const RuntimeConfigBase> config, int updateRate);

    FrameContext& Context() { return _context; }

    /// Initializes a new frame: sets the seed, map and tick length, and then calls the game's
    /// `InitUser` and the `OnInit` of all systems.
    void Start(Frame& f);
    /// Advances the frame by one tick. Exceptions of a system are passed on to the caller, and the
    /// frame can't be used afterward.
    void Tick(Frame& f, const TickInput& input, bool isVerified);
    /// Must be called after a frame has been reset to the state of an earlier tick.
    void RolledBack(Frame& f);

private:
    FrameContext _context;
};

}  // namespace simulation
