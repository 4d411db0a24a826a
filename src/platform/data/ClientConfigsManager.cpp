/*
 * Turns the client config assets into a state keyed by id. Each new set of assets rebuilds the
 * whole state and publishes it through `_configs`, which serves both the current value and the
 * observable. The updates run from `Init` until `Shut` ends the subscription.
 */
#include "platform/data/ClientConfigsManager.h"

#include <algorithm>

namespace platform {

base::Observable<std::shared_ptr<const ClientConfig>> ClientConfig::Changed() const {
    // Requires that a shared pointer owns the object, as `make_shared` in `Init` ensures;
    // otherwise `shared_from_this` throws.
    return base::Constant(shared_from_this());
}

const ClientConfig::PresentablesContainer* ClientConfig::PresentablesContainerFrom() const {
    return _asset->has_presentables() ? &_asset->presentables() : nullptr;
}

void ClientConfigsManager::Init() {
    _clientConfigAssets.emplace(*this);
    _subscription = _clientConfigAssets->AllValues().Subscribe([this](const auto& assets) {
        std::vector<std::string> ids;
        std::vector<std::shared_ptr<const ClientConfig>> configs;
        for (const auto& asset : assets) {
            // The first asset with an id wins. Skipping before both pushes keeps the two lists
            // parallel.
            if (std::ranges::find(ids, asset->i_d()) != ids.end()) continue;
            ids.push_back(asset->i_d());
            configs.push_back(std::make_shared<const ClientConfig>(asset));
        }
        _configs.OnNext(Configs(std::move(ids), std::move(configs)));
    });
}

base::Task<> ClientConfigsManager::Shut() {
    _subscription.End();
    co_return;
}

base::Observable<std::vector<std::shared_ptr<const ClientConfig>>>
ClientConfigsManager::ClientConfigsAsObservable() const {
    return _configs.Select([](const Configs& configs) { return configs.Entities(); });
}

}  // namespace platform
