/*
 * Loads the action maps from a content file and switches them on and off by name. If the file
 * can't be read or parsed, the game goes on without actions: `_actions` stays null, and both
 * methods then behave as if the map didn't exist.
 */
#include "game/services/InputService.h"

#include "base/Files.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"

namespace game {

void InputService::Initialize(engine::IGameServiceProvider&) {
    const auto file = engine::Device::Current().ContentPath / "input/InputSystemActions.json";
    try {
        _actions = std::make_unique<engine::InputActionAsset>(base::ReadFile(file),
                                                              engine::World::Current().Input);
    } catch (const std::exception& error) {
        engine::Log::Error(std::string("Failed to load InputActionAsset: ") + error.what());
    }
}

engine::InputActionMap* InputService::EnableInputActionMap(std::string_view id) {
    engine::InputActionMap* const map = _actions ? _actions->FindMap(id) : nullptr;
    if (map) {
        map->SetEnabled(true);
    } else {
        engine::Log::Error("Could not find action map with ID " + std::string(id));
    }
    return map;
}

// Unlike enabling, disabling an unknown map does nothing and logs nothing, so callers needn't
// check whether it was ever enabled.
void InputService::DisableInputActionMap(std::string_view id) {
    if (auto* const map = _actions ? _actions->FindMap(id) : nullptr) map->SetEnabled(false);
}

}  // namespace game
