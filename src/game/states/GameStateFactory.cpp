/*
 * Maps the name of each game state to a function that creates it, in one table that is built on
 * first use and shared by all callers.
 */
#include "game/states/GameStateFactory.h"

#include "game/states/GameStateBoot.h"
#include "game/states/GameStateDownloadAll.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateGameplayLogin.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateLaunch.h"
#include "game/states/GameStateSwitchAccount.h"

namespace game {
namespace {

using Factory = base::Factory<std::unique_ptr<GameState> (*)()>;

// The key is the state's own StateName, so a listed state needs that constant and a default
// constructor.
template <class T>
Factory::Entry Entry() {
    // Captures nothing, so it converts to the plain function pointer that the factory stores.
    return {T::StateName, [] { return std::unique_ptr<GameState>(new T()); }};
}

}  // namespace

const Factory& GameStateFactory() {
    static const Factory factory({
        Entry<GameStateBoot>(),
        Entry<GameStateDownloadAll>(),
        Entry<GameStateGameplay>(),
        Entry<GameStateGameplayLogin>(),
        Entry<GameStateHome>(),
        Entry<GameStateLaunch>(),
        Entry<GameStateSwitchAccount>(),
    });
    return factory;
}

}  // namespace game
