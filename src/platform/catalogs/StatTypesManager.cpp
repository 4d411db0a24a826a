/*
 * Forwards the loaded stat types, keyed by id, to a subject until Shut.
 */
#include "platform/catalogs/StatTypesManager.h"

namespace platform {

void StatTypesManager::Init() {
    _statTypeAssets.emplace(*this);
    _subscription = _statTypeAssets->AllById().ForwardTo(_statTypes);
}

base::Task<> StatTypesManager::Shut() {
    _subscription.End();
    co_return;
}

}  // namespace platform
