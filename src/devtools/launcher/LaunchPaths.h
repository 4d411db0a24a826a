#pragma once

#include <functional>

#include "base/Task.h"
#include "devtools/launcher/LauncherPicks.h"

/// The ways that lead from the launcher into the game. Each task ends once the game has arrived. If
/// that fails, the developer has read why and can go on in the launcher, and the task is cancelled.
/// Without a server or a namespace that is at once. Main thread.
namespace devtools::LaunchPaths {

/// Logs in, as another account where the picks differ from those of the last login, and stays in
/// the launcher.
base::Task<> Login(LauncherPicks picks);

/// Logs in and begins with what `picks` gives then, once the arenas are known.
base::Task<> QuickPlay(std::function<LauncherPicks()> picks);

/// The way of a player: language, login, downloads, tutorials, home.
base::Task<> Launch(LauncherPicks picks);

/// Where the developer is logged in: home, a fight or its replay. A fight leads back here.
base::Task<> Play(LauncherPicks picks);

}  // namespace devtools::LaunchPaths
