/*
 * Starts all loads at once, then instantiates the results one by one in the order of the list. A
 * failed load is logged and skipped, so it can't block the boot.
 */
#include "game/services/BootDependencies.h"

#include "engine/assets/AddressableManager.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"

namespace game {

void BootDependencies::OnCreate() {
    engine::World::Current().KeepAcrossLoads(SceneNode());
    StartRoutine(Load());
}

engine::Routine BootDependencies::Load() {
    for (const std::string& key : Dependencies) {
        _handles.push_back(
            engine::AddressableManager::Instance().LoadAssetAsync<engine::NodeAsset>(key));
    }
    // Handles and `Dependencies` share their indices, so the list must not change while this runs.
    for (size_t i = 0; i < _handles.size(); ++i) {
        const auto handle = _handles[i];
        co_yield engine::Until{[handle] { return handle.Done(); }};
        if (const auto* loaded = handle.Result()) {
            engine::Instantiate(loaded->Tree(), &SceneNode());
        } else {
            engine::Log::Error("Failed to load boot dependency: " + Dependencies[i]);
        }
    }
    _dependenciesLoaded = true;
}

// The handles are kept until here because the instantiated nodes stay as long as this component's
// node.
void BootDependencies::OnDestroy() {
    for (const auto& handle : _handles) handle.Release();
    _handles.clear();
}

}  // namespace game
