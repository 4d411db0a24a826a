#pragma once

#include <memory>

namespace game {
struct GameConfig;
}

/// The developers' tools. They exist only if the program was started with the developer option.
namespace devtools {

/// Returns the configuration to start the game with: the first enabled override, or the debug
/// configuration if there is none. Throws if this build has no debug configuration, or if the file
/// is damaged.
std::shared_ptr<game::GameConfig> LoadDeveloperConfig();

/// Creates the debug menu and the layers over the game, and binds the keys that show them. The game
/// must have been started.
void OpenTools();

}  // namespace devtools
