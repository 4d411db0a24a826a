#pragma once

#include "simulation/core/System.h"

namespace simulation {

/// Carries out the commands that need no system of their own, also those inside a compound command.
///
/// They reach any entity and start any script, and a player's client may send whatever it likes. So
/// in a fight between players they are ignored.
class CommonCommandSystem : public System {
public:
    void Update(Frame& f) override;
};

}  // namespace simulation
