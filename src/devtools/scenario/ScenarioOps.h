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

/// Drives the running game as a player would, so that a scenario can play it unattended: waits for
/// what is on show and presses what is there.
///
/// What waits ends with its token, or with a `TimeoutError` that says what was seen instead. Main
/// thread.
namespace devtools::ScenarioOps {

// What screens and overlays are shown as.
inline constexpr const char *HomeScreenId = "HomeMenuScreen",
                            *MissionSelectScreenId = "MissionSelectScreen",
                            *MissionMapScreenId = "MissionGridScreen",
                            *TeamSelectScreenId = "TeamSelectFromRosterScreen",
                            *PostMatchScreenId = "PostMatchScreen",
                            *SideDrawerMissionSelectId = "SideDrawerMissionSelect",
                            *SideDrawerMissionNodeId = "GridMapSideDrawerOverlay",
                            *FighterSelectFromTeamScreenId = "FighterSelectFromTeamScreen";

/// Whether the log tells of each step.
inline bool Verbose = true;
/// How long the game may take for a step: its fights pass faster than time, its loading doesn't.
inline base::Ticks StepLimit = std::chrono::minutes(2);
/// Between two blows at the player's fighters, in the game's seconds.
inline constexpr float KillResendInterval = 1.5f;

/// Where the game has gone after a mission was picked.
enum class MissionFlowProgress { DrawerOpened, TeamSelect, MissionMap, Gameplay };
ENUM_NAMES(MissionFlowProgress, DrawerOpened, TeamSelect, MissionMap, Gameplay)

void Log(const std::string& message);

// Waiting.

/// `lastSeen` may be missing.
base::Task<> WaitFor(std::string description, std::function<bool()> predicate,
                     std::function<std::string()> lastSeen, base::CancellationToken token);
/// A screen that comes or goes isn't active.
base::Task<> WaitForActiveScreen(std::string screenId, base::CancellationToken token = {});
base::Task<> WaitForAnyActiveScreen(std::vector<std::string> screenIds,
                                    base::CancellationToken token = {});
/// Overlays and screens that come count too.
base::Task<> WaitForShowing(std::string screenId, base::CancellationToken token = {});
base::Task<> WaitForHidden(std::string screenId, base::CancellationToken token = {});
base::Task<> WaitForGameplayState(base::CancellationToken token = {});
base::Task<> WaitForNotInGameplay(base::CancellationToken token = {});
/// Until what is on show has all that it loads.
base::Task<> ScreenSettle(base::CancellationToken token = {});
/// Until the fighters may move.
base::Task<> WaitForWorldStateFight(base::CancellationToken token = {});
base::Task<MissionFlowProgress> WaitForMissionFlowProgress(base::CancellationToken token = {});

// What there is now.

/// In a fight, on the way into one too.
bool IsInGameplay();
bool IsOnAnyMissionSelectScreen();
/// That of the map on show; empty without one.
std::string GetActiveMissionId();

// Pressing. Each waits until what it names can be pressed.

/// A `StandardButton` of that name, or in the element of that name.
base::Task<> ClickActionButton(std::string templateName, base::CancellationToken token = {});
base::Task<> ClickActionButtonByLabel(std::string labelText, base::CancellationToken token = {});
base::Task<> ClickActionButtonByStyle(ui::StandardButtonStyle style,
                                      base::CancellationToken token = {});
/// The first mission that can be begun, if there is no title.
base::Task<> ClickMissionListItem(std::string title, base::CancellationToken token = {});
/// Presses the first fight on the map that the player can reach.
base::Task<> SelectFirstAvailableFightNode(base::CancellationToken token = {});
/// A team that is there already stays.
base::Task<> SelectFirstAvailableTeamFighter(base::CancellationToken token = {});

// Ways through the game.

/// To the book that has the mission.
void GoToMissionSelectViaLink(const std::string& missionId);
void GoToMission(const std::string& missionId);
/// Ends where missions are chosen, when another one can begin.
base::Task<> AbandonMission(std::string missionId, base::CancellationToken token = {});
/// As the device's own key does.
void GoBack();
template <class TScreen>
void ShowScreen(const ui::ScreenDataPtr& data) {
    ui::ScreenManager::Instance()->ShowScreen<TScreen>(data);
}
void ShowPostMatchOverlay(bool win);
/// Also ends a fight whose player has left the game to itself. Not in one against another player.
void KillMainFighter();
/// Loses the fight: whoever of the player's team comes in is struck down too.
base::Task<> LoseFight(base::CancellationToken token = {});
base::Task<> AutoResolveEncounter(std::string missionId, std::string nodeId, bool win,
                                  base::CancellationToken token = {});
/// From wherever the game is: out of fights, past their results, out of missions.
base::Task<> EnsureAtHome(base::CancellationToken token = {});

}  // namespace devtools::ScenarioOps
