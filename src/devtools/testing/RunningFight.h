#pragma once

#include <memory>

#include "simulation/session/Session.h"
#include "simulation/testing/TestSimulation.h"

namespace devtools {

/// For tests: a local fight between AI fighters, without any visuals. It ends when this object is
/// destroyed.
class RunningFight {
public:
    /// `relay` isn't used by the fight. It only provides the connection that panels report on.
    explicit RunningFight(bool isTraining = true,
                          std::shared_ptr<simulation::RelayClient> relay = nullptr);
    ~RunningFight();

    /// Simulates this many ticks.
    void Step(int ticks = 1);

    std::shared_ptr<simulation::Session> Game;

private:
    const std::shared_ptr<simulation::TestContent> _content =
        std::make_shared<simulation::TestContent>();
};

}  // namespace devtools
