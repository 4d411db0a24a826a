#include "game/states/GameStateFactory.h"

#include "game/states/GameState.h"

namespace game {

const base::Factory<std::unique_ptr<GameState> (*)()>& GameStateFactory() {
    static const base::Factory<std::unique_ptr<GameState> (*)()> factory({});
    return factory;
}

}  // namespace game
