#pragma once

#include <string>

namespace game::SetupConfig {

/// The state to return to after a fight or after a logout; empty for home. Cleared when home is
/// entered.
inline std::string BackToUIState;

/// Snapshot of the screen stack to restore after a fight; empty for the home menu. Set by the code
/// that starts a fight, and consumed when the home screens are shown. Main thread only.
inline std::string BackToUIScreenStack;

/// Id of the mission book that a link opened last.
inline std::string LastBook;

/// Forgets the previous player's navigation.
inline void Clear() {
    BackToUIScreenStack.clear();
    LastBook.clear();
}

/// Key of the preference with the mission that the player left last, and of the panel on the home
/// screen that resumes it.
inline constexpr const char* ContinueMission = "missions_continue_mission";

}  // namespace game::SetupConfig
