#pragma once

#include <string>
#include <utility>
#include <vector>

/// The trail that leads to a crash: events of the game's flow.
namespace game::CrashBreadcrumbs {

/// The longest value, in UTF-16 units.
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

/// Leaves a trail of the screens that are shown, from the first one on.
void TrackScreens();

/// The value's beginning, as long as it may be, never cut inside a character.
std::string Truncate(const std::string& value);

}  // namespace game::CrashBreadcrumbs
