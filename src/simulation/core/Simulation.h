#pragma once

#include <memory>

#include "simulation/core/Frame.h"

namespace simulation {

/// One running simulation, without players at a distance: it starts a frame and carries it from
/// tick to tick. Which ticks, on which frames and with which input is the session's business.
class Simulation {
public:
    Simulation(const GameRules& rules, AssetDatabase& assets,
               std::shared_ptr<const RuntimeConfigBase> config, int updateRate);

    FrameContext& Context() { return _context; }

    /// Fills a new frame: seed, map and tick length, the game's own start, then the systems'.
    void Start(Frame& f);
    /// An error of a system leaves by this call; the frame is then worthless.
    void Tick(Frame& f, const TickInput& input, bool isVerified);
    /// After a frame took over the state of an earlier tick.
    void RolledBack(Frame& f);

private:
    FrameContext _context;
};

}  // namespace simulation
