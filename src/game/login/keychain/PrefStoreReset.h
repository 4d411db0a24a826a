#pragma once

#include <memory>
#include <string>

#include "base/Task.h"
#include "platform/core/Keychain.h"

namespace game {

/// Where the player's keys are kept, those of each `playerPrefix` apart from the others.
std::shared_ptr<platform::IKeychain> OpenKeychain(const std::string& playerPrefix = {});

/// For developers, before a login.
namespace PrefStoreReset {

/// Forgets who the player is; the next login begins with a new one.
base::Task<> ResetPlayer();
/// Also forgets all settings.
base::Task<> ResetEverything();

}  // namespace PrefStoreReset
}  // namespace game
