#pragma once

/// States by their names, for those whom the states stand on.
namespace game::StateNames {

inline constexpr const char *Home = "GameStateHome", *Gameplay = "GameStateGameplay";

}  // namespace game::StateNames
