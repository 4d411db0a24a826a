#pragma once

#include <memory>

#include "base/Factory.h"

namespace game {

class GameState;

/// The states that the game has.
const base::Factory<std::unique_ptr<GameState> (*)()>& GameStateFactory();

}  // namespace game
