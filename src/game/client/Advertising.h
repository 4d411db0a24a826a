#pragma once

#include <string>

namespace base {
class DisposableCollection;
}
namespace platform {
class Root;
}

/// Passes purchases, tutorial progress and the player's consent on to `engine::Marketing`.
namespace game::Advertising {

/// Connects a new platform client. Also adds the device's advertising ids to its config.
void Init(platform::Root& root, base::DisposableCollection& subs);

void OnLoggedIn(const std::string& playerId);
void SetAge(int age);

}  // namespace game::Advertising
