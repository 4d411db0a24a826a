/*
 * Collects presentations from the config data into a map by GUID and publishes a new map with each
 * change.
 */
#include "simulation/schemas/LattixManager.h"

#include "lattix/assets/lattix/client/lattixpresentation.pb.h"

namespace simulation {

void LattixManager::Init() {
    _assets.emplace(*this);
    _subscriptions.Add(_assets->AllValues().Subscribe([this](const auto& presentations) {
        // Readers may still hold the current map, so the change is made to a copy. Entries with a
        // known GUID are replaced.
        const auto all = std::make_shared<Presentations>(*_presentations.Value());
        for (const auto& presentation : presentations) (*all)[presentation->guid()] = presentation;
        _presentations.OnNext(all);
    }));
}

base::Task<> LattixManager::Shut() {
    _subscriptions.Clear();
    co_return;
}

std::shared_ptr<const LattixManager::LattixPresentation>
LattixManager::TryGetLattixPresentationForGuid(const std::string& guid) const {
    // Holding the pointer keeps this map alive during the search, even if a newer one is published
    // meanwhile.
    const PresentationsPtr all = LattixPresentationMap();
    const auto found = all->find(guid);
    return found == all->end() ? nullptr : found->second;
}

}  // namespace simulation
