#pragma once

#include <random>
#include <span>

#include "simulation/core/Input.h"

namespace simulation {
class Session;
}

namespace fight {

/// Controls a player of an online fight in tests. It alternates between short combos, defense and
/// idling, and uses the same buttons and commands as a human player.
class BotInputDriver {
public:
    explicit BotInputDriver(std::uint32_t seed) : _rng(seed) { EnterIdle(); }

    /// Returns the player's buttons for a new tick. Commands are sent immediately.
    simulation::InputButtons Tick(simulation::Session& game, simulation::PlayerRef player);

private:
    enum class Beat { L, M, Throw, Special, TagIn, EnhancedTagIn };
    enum class BotState { Idle, Attack, Defense };
    static std::span<const Beat> Combo(int index);

    /// Returns a random number from `min` to `max`, both included.
    int Random(int min, int max) { return std::uniform_int_distribution(min, max)(_rng); }
    void EnterIdle();
    void PickNextState();
    simulation::InputButtons Apply(Beat beat, simulation::Session& game,
                                   simulation::PlayerRef player);

    std::mt19937 _rng;
    BotState _state = BotState::Idle;
    int _stateFramesRemaining = 0;
    int _frameInState = 0;
    std::span<const Beat> _currentCombo;
    simulation::InputButtons _defenseAction = simulation::InputButtons::Block;
};

}  // namespace fight
