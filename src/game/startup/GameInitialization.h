#pragma once

#include <memory>

#include "engine/core/GameServices.h"

namespace game {

struct DebugConfig;
struct GameConfig;

/// Starts the game: creates the services and enters the boot state. Main thread only.
namespace GameInitialization {

enum class States { UnInitialized, Initializing, Initialized };

/// Starts the game. Call it once, before any scene is loaded. Without `config`, the release config
/// is used; if that doesn't exist either, nothing happens. Errors are logged, and the game stays as
/// far as it got.
void OnBeforeSceneLoad(std::shared_ptr<GameConfig> config = nullptr);

States State();
bool IsGameInitializedOrInitializing();
engine::GameServices& Services();

void ApplyDebugConfig(const DebugConfig& config);
/// Shuts down all services. The game can be started again afterwards.
void Shutdown();

}  // namespace GameInitialization
}  // namespace game
