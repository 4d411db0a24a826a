#pragma once

#include <memory>
#include <string_view>

#include "engine/core/GameServices.h"
#include "engine/input/InputActions.h"

namespace game {

/// Provides the keyboard and mouse bindings as maps of named actions. A map has an effect only
/// while it is enabled.
class InputService : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "InputService";

    void Initialize(engine::IGameServiceProvider& services) override;
    void Shutdown() override { _actions = nullptr; }

    /// Logs an error and returns null if there is no map with this name.
    engine::InputActionMap* EnableInputActionMap(std::string_view id);
    void DisableInputActionMap(std::string_view id);

private:
    std::unique_ptr<engine::InputActionAsset> _actions;
};

}  // namespace game
