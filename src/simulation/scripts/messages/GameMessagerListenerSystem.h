#pragma once

#include "simulation/core/System.h"
#include "simulation/scripts/messages/GameMessageService.h"

namespace simulation {

/// Finds who listens to game messages in this tick.
class GameMessagerListenerSystem : public System {
public:
    void Update(Frame& f) override { GameMessages(f).FindListeners(f); }
    void OnRollback(Frame& f) override { GameMessages(f).Reset(); }
};

}  // namespace simulation
