#pragma once

#include <random>
#include <span>

#include "simulation/core/Input.h"

namespace simulation {
class Session;
}

namespace fight {

/// Plays a player of an online fight where there is none, for tests: attacks in short combos,
/// defends and idles by turns, with the same buttons and commands as a person.
class BotInputDriver {
public:
    explicit BotInputDriver(std::uint32_t seed) : _rng(seed) { EnterIdle(); }

    /// The player's buttons of a new tick. Commands are sent at once.
    simulation::InputButtons Tick(simulation::Session& game, simulation::PlayerRef player);

private:
    enum class Beat { L, M, Throw, Special, TagIn, EnhancedTagIn };
    enum class BotState { Idle, Attack, Defense };
    static std::span<const Beat> Combo(int index);

    /// `max` is included.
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
