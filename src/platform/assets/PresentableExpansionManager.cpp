/*
 * Keeps a list of provider callbacks and collects the objects they find for a presentable.
 * Registering returns a subscription whose end removes the callback again. The list is guarded by
 * a lock that isn't held while callbacks run.
 */
#include "platform/assets/PresentableExpansionManager.h"

#include "zek/assets/providers/common/data.pb.h"

namespace platform {

base::Subscription PresentableExpansionManager::RegisterPresentableExpansionProvider(
    Provider provider) {
    // Held by pointer because `std::function` objects can't be compared. The address identifies
    // the entry to erase, even if equal callbacks are registered twice.
    const auto registered = std::make_shared<const Provider>(std::move(provider));
    const std::scoped_lock lock(_providersLock);
    _providers.push_back(registered);
    // The weak pointer lets a subscription outlive the manager. Ending it then does nothing.
    return base::Subscription([weak = weak_from_this(), registered] {
        if (const auto manager = weak.lock()) {
            const std::scoped_lock lock(manager->_providersLock);
            std::erase(manager->_providers, registered);
        }
    });
}

std::vector<PresentableExpansionManager::Container>
PresentableExpansionManager::GetExpandedContainers(const ProviderTypeData& presentable) const {
    std::vector<Container> containers;
    if (!presentable.has_data()) return containers;
    std::unique_lock lock(_providersLock);
    // Providers run on this copy without the lock, so they may call the manager themselves without
    // a deadlock. A provider that is removed meanwhile stays alive and may still be called once.
    const auto providers = _providers;
    lock.unlock();
    for (const auto& provider : providers) {
        if (auto container = (*provider)(presentable)) containers.push_back(std::move(container));
    }
    return containers;
}

}  // namespace platform
