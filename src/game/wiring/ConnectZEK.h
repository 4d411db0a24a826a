#pragma once

#include <memory>

#include "platform/core/Config.h"

namespace game {

struct GameStateContext;

/// Adds the game's managers and authenticators to the config, creates the platform's client and
/// connects the game to it. Can be called only once for each `ZEK`; after an error, the `ZEK` must
/// be destroyed. `context` provides the duration of the boot for telemetry and may be null.
std::shared_ptr<platform::Root> ConnectZEK(platform::Config config,
                                           const GameStateContext* context = nullptr);

}  // namespace game
