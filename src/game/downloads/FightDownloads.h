#pragma once

#include <string>
#include <vector>

#include "downloads/DownloadManager.h"

/// The sets of content that depend on what the player does. Main thread.
namespace game::FightDownloads {

/// The home screen will need these: they come in the background from now on.
void QueueHomeKeys(const std::vector<std::string>& keys);
/// What all fights need, in the foreground.
downloads::DownloadManager::Handle DownloadFight();
/// What the home screen needs, in the foreground.
downloads::DownloadManager::Handle DownloadHome();

}  // namespace game::FightDownloads
