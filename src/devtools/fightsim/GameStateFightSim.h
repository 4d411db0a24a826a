#pragma once

#include <memory>

#include "devtools/fightsim/FightSim.h"
#include "game/flow/GameState.h"

namespace devtools {

/// The first game state of a program that was started to play a batch of fights instead of the
/// game.
class GameStateFightSim : public game::GameState {
public:
    static constexpr const char* StateName = "GameStateFightSim";

    explicit GameStateFightSim(std::shared_ptr<FightSim> batch)
        : GameState(StateName), _batch(std::move(batch)) {}

    void OnStateEntered() override;

private:
    const std::shared_ptr<FightSim> _batch;
};

/// Registers the state, so that the game can start with it. Creates a sample configuration file if
/// there is none yet.
std::shared_ptr<const FightSim> AddFightSim();

}  // namespace devtools
