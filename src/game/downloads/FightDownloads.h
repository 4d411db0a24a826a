#pragma once

#include <string>
#include <vector>

#include "downloads/DownloadManager.h"
#include "economy/brokerage/ExchangeResult.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"

/// The sets of content that depend on what the player does. Main thread.
namespace game::FightDownloads {

using Handle = downloads::DownloadManager::Handle;

/// The home screen will need these: they come in the background from now on.
void QueueHomeKeys(const std::vector<std::string>& keys);
// In the foreground:
/// What all fights need.
Handle DownloadFight();
/// Downloads what fights need, with this fight's arena and heroes.
Handle DownloadFight(const trov::services::fighting::common::v1::FightSetup& setup);
/// What the home screen needs.
Handle DownloadHome();
/// The heroes who came out of a summon; null for none.
Handle DownloadSummonCharacters(const economy::ExchangeResultPtr& transaction);
/// All arenas and heroes. Null while there is no platform's client.
base::Task<Handle> DownloadAll();

}  // namespace game::FightDownloads
