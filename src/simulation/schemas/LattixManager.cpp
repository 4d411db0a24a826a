#include "simulation/schemas/LattixManager.h"

#include "lattix/assets/lattix/client/lattixpresentation.pb.h"

namespace simulation {

void LattixManager::Init() {
    _assets.emplace(*this);
    _subscriptions.Add(_assets->AllValues().Subscribe([this](const auto& presentations) {
        for (const auto& presentation : presentations) {
            _presentations.Set(presentation->guid(), presentation);
        }
        _changed.OnNext({});
    }));
}

base::Task<> LattixManager::Shut() {
    _subscriptions.Clear();
    co_return;
}

std::shared_ptr<const LattixManager::LattixPresentation>
LattixManager::TryGetLattixPresentationForGuid(const std::string& guid) const {
    return _presentations.Find(guid).value_or(nullptr);
}

}  // namespace simulation
