#pragma once

#include "simulation/core/System.h"

namespace simulation {

/// Counts the time that the fight lasts, and what fighters spend it on.
class TimeStatsTrackerSystem : public System {
public:
    void Update(Frame& f) override;
};

}  // namespace simulation
