#pragma once

#include <string>
#include <vector>

#include "downloads/DownloadManager.h"
#include "economy/brokerage/ExchangeResult.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"

/// Downloads content that depends on the player's actions. Main thread only.
namespace game::FightDownloads {

using Handle = downloads::DownloadManager::Handle;

/// Adds content that the home screen will need and starts to download it in the background.
void QueueHomeKeys(const std::vector<std::string>& keys);
// The following downloads run in the foreground.
/// Downloads what all fights need.
Handle DownloadFight();
/// Downloads what all fights need, and the arena and the heroes of this fight.
Handle DownloadFight(const trov::services::fighting::common::v1::FightSetup& setup);
/// Downloads what the home screen needs, including the keys queued before.
Handle DownloadHome();
/// Downloads the heroes gained in a summon. Returns null if there are none.
Handle DownloadSummonCharacters(const economy::ExchangeResultPtr& transaction);
/// Downloads all arenas and heroes. Returns null if the platform isn't connected.
base::Task<Handle> DownloadAll();

}  // namespace game::FightDownloads
