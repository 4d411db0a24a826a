/*
 * Feeds the pick assets into `_picks`, from `Init` until `Shut` ends the subscription.
 */
#include "economy/drops/WeightedPickManager.h"

namespace economy {

void WeightedPickManager::Init() {
    _pickAssets.emplace(*this);
    _subscription = _pickAssets->AllById().ForwardTo(_picks);
}

base::Task<> WeightedPickManager::Shut() {
    _subscription.End();
    co_return;
}

}  // namespace economy
