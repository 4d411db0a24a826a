#pragma once

#include <memory>

#include "platform/core/Config.h"

namespace game {

struct GameStateContext;

/// Completes the config with the game's managers and its ways to log in, makes the platform's
/// client and connects the game to it. Once for each `ZEK`, which is of no use any more after an
/// error: destroy it. `context` tells how long the boot took; it may be null.
std::shared_ptr<platform::Root> ConnectZEK(platform::Config config,
                                           const GameStateContext* context = nullptr);

}  // namespace game
