#pragma once

#include <string>

namespace game::SetupConfig {

/// The state to which fights lead back, and a login after the server's logout; empty for home. Home
/// empties it.
inline std::string BackToUIState;

/// The snapshot of the screens to which the player comes back after a fight; empty for the home
/// menu. Whoever starts a fight sets it, and whoever shows the screens of home takes it. Main
/// thread.
inline std::string BackToUIScreenStack;

/// The book of missions to which a link led last.
inline std::string LastBook;

/// The next player comes from nowhere.
inline void Clear() {
    BackToUIScreenStack.clear();
    LastBook.clear();
}

/// The setting that names the mission which the player left last, and the home panel that leads
/// back into it.
inline constexpr const char* ContinueMission = "missions_continue_mission";

}  // namespace game::SetupConfig
