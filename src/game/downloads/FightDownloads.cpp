#include "game/downloads/FightDownloads.h"

#include <set>

#include "engine/core/GameServices.h"
#include "game/downloads/DownloadGameService.h"

namespace game::FightDownloads {
namespace {

using downloads::DownloadPriority;

std::set<std::string> pendingHomeKeys;

downloads::DownloadManager::Handle Download(DownloadPriority priority) {
    std::vector<std::string> keys = {"DownloadHome"};
    keys.insert(keys.end(), pendingHomeKeys.begin(), pendingHomeKeys.end());
    auto& service = *engine::ServiceLocator::Resolve<DownloadGameService>();
    return service.Manager().Download("Home", priority, keys);
}

}  // namespace

void QueueHomeKeys(const std::vector<std::string>& keys) {
    const size_t before = pendingHomeKeys.size();
    pendingHomeKeys.insert(keys.begin(), keys.end());
    pendingHomeKeys.erase("");
    if (pendingHomeKeys.size() > before) Download(DownloadPriority::Background);
}

downloads::DownloadManager::Handle DownloadFight() {
    auto& service = *engine::ServiceLocator::Resolve<DownloadGameService>();
    return service.Manager().Download("Fight", DownloadPriority::Foreground, {"DownloadFight"});
}

downloads::DownloadManager::Handle DownloadHome() {
    const auto job = Download(DownloadPriority::Foreground);
    pendingHomeKeys.clear();
    return job;
}

}  // namespace game::FightDownloads
