#pragma once

#include <functional>

#include "base/Task.h"
#include "devtools/launcher/LauncherPicks.h"

/// The ways to start the game from the launcher. Each task completes when the game has entered its
/// new state. If that fails, the reason is shown, the game returns to the launcher, and the task is
/// cancelled. That happens at once if no server or namespace is selected. Main thread.
namespace devtools::LaunchPaths {

/// Logs in and stays in the launcher. If the picks differ from those of the last login, the account
/// can be another one.
base::Task<> Login(LauncherPicks picks);

/// Logs in and waits for the list of arenas. Then calls `picks` again and starts what it returns.
base::Task<> QuickPlay(std::function<LauncherPicks()> picks);

/// Starts the game as players do: language, login, downloads, tutorials, home.
base::Task<> Launch(LauncherPicks picks);

/// Enters the home screen, a fight or a replay. Requires a login. Fights return to the launcher.
base::Task<> Play(LauncherPicks picks);

}  // namespace devtools::LaunchPaths
