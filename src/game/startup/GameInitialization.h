#pragma once

#include <memory>

#include "engine/core/GameServices.h"

namespace game {

struct DebugConfig;
struct GameConfig;

/// The program's start: makes the services and enters the boot. Main thread.
namespace GameInitialization {

enum class States { UnInitialized, Initializing, Initialized };

/// Once, in a world without scenes. None stands for the config of releases; where there isn't one,
/// either, nothing happens. An error is logged and leaves the game where it was.
void OnBeforeSceneLoad(std::shared_ptr<GameConfig> config = nullptr);

States State();
bool IsGameInitializedOrInitializing();
engine::GameServices& Services();

void ApplyDebugConfig(const DebugConfig& config);
/// Ends all services; the game can be started anew.
void Shutdown();

}  // namespace GameInitialization
}  // namespace game
