#pragma once

#include <memory>

#include "base/Factory.h"

namespace game {

class GameState;

/// Returns the factory for all game states.
const base::Factory<std::unique_ptr<GameState> (*)()>& GameStateFactory();

}  // namespace game
