/*
 * Keeps the current relay config up to date from the config assets and fetches relay tokens from
 * the server.
 */
#include "modes/relay/FerroxManager.h"

#include "multiplayer/assets/ferrox/common/config.pb.h"
#include "multiplayer/services/ferrox/game/v1/services.pb.h"
#include "platform/core/Root.h"

namespace modes {

FerroxManager::FerroxManager(platform::Root& root)
    : Manager(root, "ferrox"), _client{root.CallInvoker()} {}

void FerroxManager::Init() {
    _configAssets.emplace(*this);
    _subs.Add(_configAssets->AllValues().Subscribe([this](const std::vector<ConfigPtr>& configs) {
        // Only the first config counts. If the list becomes empty, the value returns to null and
        // AppId() to an empty string.
        _config.SetValue(configs.empty() ? nullptr : configs.front());
    }));
}

base::Task<> FerroxManager::Shut() {
    // The subscription's callback uses this manager, so it ends here.
    _subs.Clear();
    co_return;
}

std::string FerroxManager::AppId() const {
    const ConfigPtr config = Config();
    return config ? config->app_id() : "";
}

base::Task<std::string> FerroxManager::GetMultiplayerToken() {
    const auto reply = co_await _client.GetMultiplayerToken({});
    co_return reply.token();
}

}  // namespace modes
