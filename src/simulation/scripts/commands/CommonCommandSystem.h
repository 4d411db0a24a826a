#pragma once

#include "simulation/core/System.h"

namespace simulation {

/// Carries out the commands that need no system of their own, including those inside a compound
/// command.
///
/// These commands can change any entity and start any script, and a player's client may send
/// whatever it likes. Therefore they are ignored in a fight between players.
class CommonCommandSystem : public System {
public:
    void Update(Frame& f) override;
};

}  // namespace simulation
