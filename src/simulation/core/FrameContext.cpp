/*
 * Sets up and tears down what a simulation keeps outside its frames, and fills the tables of
 * services and signal handlers. Both are indexed by numbers from one shared counter, so they can
 * have gaps that stay null. Handler lists are built on first request and then kept, so they must
 * not be requested before the constructor has filled the system list.
 */
#include "simulation/core/FrameContext.h"

#include <atomic>

#include "base/Exception.h"
#include "simulation/core/Events.h"
#include "simulation/core/Rules.h"
#include "simulation/core/System.h"

namespace simulation {

int TypeSlot::Next() {
    static std::atomic<int> next = 0;
    return next++;
}

// `PlayerCount` is read before `runtimeConfig` is moved from, because members are initialized in
// the order of their declaration.
FrameContext::FrameContext(const GameRules& rules, AssetDatabase& assets,
                           std::shared_ptr<const RuntimeConfigBase> runtimeConfig, int updateRate)
    : Rules(rules),
      Components(rules.Components()),
      Assets(assets),
      UpdateRate(updateRate),
      PlayerCount(runtimeConfig->PlayerCount),
      _runtimeConfig(std::move(runtimeConfig)) {
    _simulationConfig = Assets.Find(_runtimeConfig->SimulationConfig);
    if (!_simulationConfig) {
        throw base::ArgumentError("There is no simulation configuration " +
                                  _runtimeConfig->SimulationConfig.ToString());
    }
    if (PlayerCount < 0 || PlayerCount > PLAYER_COUNT) {
        throw base::ArgumentError("A simulation can't have " + std::to_string(PlayerCount) +
                                  " players");
    }
    // Services come first so that systems can look them up while they are being created.
    rules.CreateServices(*this);
    _systems = rules.CreateSystems(*this);
}

FrameContext::~FrameContext() {
    // Systems may use services, and later services may use earlier ones, so destruction reverses
    // the order of creation.
    _systems.clear();
    while (!_ownedServices.empty()) _ownedServices.pop_back();
}

void FrameContext::SetRuntimePlayer(int player, std::shared_ptr<const RuntimePlayerBase> data) {
    _players.at(player) = std::move(data);
}

void FrameContext::Keep(int slot, std::shared_ptr<void> service) {
    if (slot >= static_cast<int>(_services.size())) _services.resize(slot + 1);
    _services[slot] = service.get();
    _ownedServices.push_back(std::move(service));
}

const std::vector<FrameContext::SignalHandler>& FrameContext::FindHandlers(int slot,
                                                                           void* (*cast)(System&)) {
    auto handlers = std::make_unique<std::vector<SignalHandler>>();
    for (size_t i = 0; i < _systems.size(); ++i) {
        if (void* handler = cast(*_systems[i])) handlers->push_back({static_cast<int>(i), handler});
    }
    if (slot >= static_cast<int>(_handlers.size())) _handlers.resize(slot + 1);
    // The list has its own allocation, so references returned earlier stay valid when `_handlers`
    // grows.
    _handlers[slot] = std::move(handlers);
    return *_handlers[slot];
}

}  // namespace simulation
