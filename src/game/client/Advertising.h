#pragma once

#include <string>

namespace base {
class DisposableCollection;
}
namespace platform {
class Root;
}

/// Tells advertisers what the player allows them to know.
namespace game::Advertising {

/// With a new client of the platform, which also learns the device's ids.
void Init(platform::Root& root, base::DisposableCollection& subs);

void OnLoggedIn(const std::string& playerId);
void SetAge(int age);

}  // namespace game::Advertising
