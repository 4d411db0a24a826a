#pragma once

#include <memory>
#include <string>

#include "base/Task.h"
#include "platform/core/Keychain.h"

namespace game {

/// Opens the keychain with the player's secrets. Each `playerPrefix` has its own entries.
std::shared_ptr<platform::IKeychain> OpenKeychain(const std::string& playerPrefix = {});

/// Functions for developers, to be called before a login.
namespace PrefStoreReset {

/// Deletes the player's identity, so that the next login creates a new player.
base::Task<> ResetPlayer();
/// Also deletes all preferences.
base::Task<> ResetEverything();

}  // namespace PrefStoreReset
}  // namespace game
