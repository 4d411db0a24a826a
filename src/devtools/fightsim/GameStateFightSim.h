#pragma once

#include <memory>

#include "devtools/fightsim/FightSim.h"
#include "game/flow/GameState.h"

namespace devtools {

/// The program has started, and plays a batch of fights instead of the game.
class GameStateFightSim : public game::GameState {
public:
    static constexpr const char* StateName = "GameStateFightSim";

    explicit GameStateFightSim(std::shared_ptr<FightSim> batch)
        : GameState(StateName), _batch(std::move(batch)) {}

    void OnStateEntered() override;

private:
    const std::shared_ptr<FightSim> _batch;
};

/// Lets the game, which starts with that as its first state, enter it. Whoever has no file yet that
/// says who fights whom gets a sample.
std::shared_ptr<const FightSim> AddFightSim();

}  // namespace devtools
