#pragma once

#include <memory>

#include "simulation/session/Session.h"
#include "simulation/testing/TestSimulation.h"

namespace devtools {

/// For tests: a fight between computers that goes on in this program, without anything that shows
/// it. It ends with the object.
class RunningFight {
public:
    /// The connection is only there to be looked at.
    explicit RunningFight(bool isTraining = true,
                          std::shared_ptr<simulation::RelayClient> relay = nullptr);
    ~RunningFight();

    /// Passes so many ticks.
    void Step(int ticks = 1);

    std::shared_ptr<simulation::Session> Game;

private:
    const std::shared_ptr<simulation::TestContent> _content =
        std::make_shared<simulation::TestContent>();
};

}  // namespace devtools
