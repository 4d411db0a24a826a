#pragma once

/// Names of game states, for code that can't include the headers of `game/states`.
namespace game::StateNames {

inline constexpr const char *Home = "GameStateHome", *Gameplay = "GameStateGameplay";

}  // namespace game::StateNames
