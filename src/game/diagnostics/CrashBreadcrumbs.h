#pragma once

#include <string>
#include <utility>
#include <vector>

/// Logs events of the game's flow, which show what led to a crash.
namespace game::CrashBreadcrumbs {

/// Maximum length of a value in UTF-16 code units.
inline constexpr size_t MaxValueLength = 100;

inline constexpr const char *GameStateTransition = "game_state_transition",
                            *GameStateEntered = "game_state_entered",
                            *GameStateEnterFailed = "game_state_enter_failed",
                            *GameStateRolledBack = "game_state_rolled_back",
                            *FightLoading = "fight_loading", *FightStarted = "fight_started",
                            *FightOver = "fight_over", *FightExited = "fight_exited",
                            *PvpJoinedRoom = "pvp_joined_room", *PvpLeftRoom = "pvp_left_room",
                            *PvpPlayerEntered = "pvp_player_entered",
                            *PvpPlayerLeft = "pvp_player_left",
                            *PvpDisconnected = "pvp_disconnected",
                            *OverlayClosed = "overlay_closed";

void LogEvent(const std::string& name,
              const std::vector<std::pair<std::string, std::string>>& parameters = {});

/// Logs each screen and overlay that is shown. Starts as soon as there is a screen manager.
void TrackScreens();

/// Shortens a UTF-8 text to `MaxValueLength` without splitting a character.
std::string Truncate(const std::string& value);

}  // namespace game::CrashBreadcrumbs
