#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/Cancellation.h"
#include "base/Task.h"
#include "screens/fightsetup/PostMatchScreen.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/ButtonData.h"

/// Controls the running game as a player would, so that a scenario can play it unattended: waits
/// for screens, and presses their buttons.
///
/// Tasks that wait end when their token is cancelled, or fail with a `TimeoutError` that describes
/// what was on screen instead. Main thread.
namespace devtools::ScenarioOps {

// The ids of screens and overlays.
inline constexpr const char *HomeScreenId = "HomeMenuScreen",
                            *MissionSelectScreenId = "MissionSelectScreen",
                            *MissionMapScreenId = "MissionGridScreen",
                            *TeamSelectScreenId = "TeamSelectFromRosterScreen",
                            *PostMatchScreenId = "PostMatchScreen",
                            *SideDrawerMissionSelectId = "SideDrawerMissionSelect",
                            *SideDrawerMissionNodeId = "GridMapSideDrawerOverlay",
                            *FighterSelectFromTeamScreenId = "FighterSelectFromTeamScreen";

/// Whether to log each step.
inline bool Verbose = true;
/// Time limit of a single step, in real time. Fights can run faster than real time, but loading
/// can't.
inline base::Ticks StepLimit = std::chrono::minutes(2);
/// Seconds of game time between two attempts to kill the player's fighter.
inline constexpr float KillResendInterval = 1.5f;

/// What the game shows after a mission was selected.
enum class MissionFlowProgress { DrawerOpened, TeamSelect, MissionMap, Gameplay };
ENUM_NAMES(MissionFlowProgress, DrawerOpened, TeamSelect, MissionMap, Gameplay)

void Log(const std::string& message);

// Waiting.

/// Waits until `predicate` returns true. `lastSeen` describes the current state for the error
/// message, and may be empty.
base::Task<> WaitFor(std::string description, std::function<bool()> predicate,
                     std::function<std::string()> lastSeen, base::CancellationToken token);
/// Screens in transition don't count as active.
base::Task<> WaitForActiveScreen(std::string screenId, base::CancellationToken token = {});
base::Task<> WaitForAnyActiveScreen(std::vector<std::string> screenIds,
                                    base::CancellationToken token = {});
/// Also true for overlays, and for screens in transition.
base::Task<> WaitForShowing(std::string screenId, base::CancellationToken token = {});
base::Task<> WaitForHidden(std::string screenId, base::CancellationToken token = {});
base::Task<> WaitForGameplayState(base::CancellationToken token = {});
base::Task<> WaitForNotInGameplay(base::CancellationToken token = {});
/// Waits until everything on screen has finished loading.
base::Task<> ScreenSettle(base::CancellationToken token = {});
/// Waits until the fighters can move.
base::Task<> WaitForWorldStateFight(base::CancellationToken token = {});
base::Task<MissionFlowProgress> WaitForMissionFlowProgress(base::CancellationToken token = {});

// State queries.

/// True during a fight, and while one is being entered.
bool IsInGameplay();
bool IsOnAnyMissionSelectScreen();
/// The mission of the map on screen; empty if there is none.
std::string GetActiveMissionId();

// Input. Each function waits until the element can be pressed.

/// Presses the `StandardButton` with this name, or the one inside the element with this name.
base::Task<> ClickActionButton(std::string templateName, base::CancellationToken token = {});
base::Task<> ClickActionButtonByLabel(std::string labelText, base::CancellationToken token = {});
base::Task<> ClickActionButtonByStyle(ui::StandardButtonStyle style,
                                      base::CancellationToken token = {});
/// Selects the mission with this title, or the first available one if the title is empty.
base::Task<> ClickMissionListItem(std::string title, base::CancellationToken token = {});
/// Presses the first fight on the map that the player can reach.
base::Task<> SelectFirstAvailableFightNode(base::CancellationToken token = {});
/// Adds the first available hero to the team, unless the team already has a member.
base::Task<> SelectFirstAvailableTeamFighter(base::CancellationToken token = {});

// Navigation.

/// Opens the book that contains the mission.
void GoToMissionSelectViaLink(const std::string& missionId);
void GoToMission(const std::string& missionId);
/// Completes when the map is closed and another mission can begin.
base::Task<> AbandonMission(std::string missionId, base::CancellationToken token = {});
/// Acts like the device's back button.
void GoBack();
template <class TScreen>
void ShowScreen(const ui::ScreenDataPtr& data) {
    ui::ScreenManager::Instance()->ShowScreen<TScreen>(data);
}
void ShowPostMatchOverlay(bool win);
/// Kills the player's active fighter, even if nobody is playing the fight. Has no effect in a fight
/// against another player.
void KillMainFighter();
/// Loses the fight: kills the player's active fighter, and then the one that replaces it.
base::Task<> LoseFight(base::CancellationToken token = {});
base::Task<> AutoResolveEncounter(std::string missionId, std::string nodeId, bool win,
                                  base::CancellationToken token = {});
/// Returns home from anywhere: ends fights, closes their results, and abandons missions.
base::Task<> EnsureAtHome(base::CancellationToken token = {});

}  // namespace devtools::ScenarioOps
