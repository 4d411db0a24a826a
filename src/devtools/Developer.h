#pragma once

#include <memory>

namespace game {
struct GameConfig;
}

/// What only developers have. The program's option for them is the one way in.
namespace devtools {

/// What the game is started with: the first override that is enabled, or else the debug config.
/// Throws where this build has none, and for one that is damaged.
std::shared_ptr<game::GameConfig> LoadDeveloperConfig();

/// Makes the menu and the layers over the game, and lets keys show them. The game must have been
/// started.
void OpenTools();

}  // namespace devtools
