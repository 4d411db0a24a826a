/*
 * Registers services by name, and starts and stops them in the order of registration. The list
 * shares ownership, while the map holds plain pointers for lookup.
 */
#include "engine/core/GameServices.h"

#include "base/Exception.h"

namespace engine {
namespace {

IGameServiceProvider* provider = nullptr;

}  // namespace

void GameServices::Add(std::string name, std::shared_ptr<IGameService> service) {
    const auto [place, added] = _servicesByTypeName.emplace(std::move(name), service.get());
    // Thrown before the list is touched, so the earlier service stays registered as it was.
    if (!added) throw base::ArgumentError("There is already a service named " + place->first);
    _services.push_back(std::move(service));
}

IGameService& GameServices::GetService(std::string_view name) const {
    const auto found = _servicesByTypeName.find(name);
    if (found == _servicesByTypeName.end()) {
        throw base::ArgumentError("There is no service " + std::string(name));
    }
    return *found->second;
}

const game::GameConfig& GameServices::GetConfig() const {
    if (!_config) throw base::InvalidOperationError("The services aren't initialized");
    return *_config;
}

void GameServices::Initialize(std::shared_ptr<const game::GameConfig> config) {
    _config = std::move(config);
    // Services can already read the configuration and look each other up here, but those
    // registered later aren't initialized yet.
    for (const auto& service : _services) service->Initialize(*this);
}

void GameServices::Shutdown() {
    for (const auto& service : _services) service->Shutdown();
    // Cleared only after the loop, so services can still find each other while they shut down.
    _servicesByTypeName.clear();
    _services.clear();
}

namespace ServiceLocator {

void Initialize(IGameServiceProvider* services) { provider = services; }
IGameServiceProvider* Provider() { return provider; }

}  // namespace ServiceLocator
}  // namespace engine
