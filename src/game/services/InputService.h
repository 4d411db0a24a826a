#pragma once

#include <memory>
#include <string_view>

#include "engine/core/GameServices.h"
#include "engine/input/InputActions.h"

namespace game {

/// What keys and mouse buttons do, by maps of named actions. A map works only while somebody has
/// enabled it.
class InputService : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "InputService";

    void Initialize(engine::IGameServiceProvider& services) override;
    void Shutdown() override { _actions = nullptr; }

    /// Null, and an error in the log, where there is none of that name.
    engine::InputActionMap* EnableInputActionMap(std::string_view id);
    void DisableInputActionMap(std::string_view id);

private:
    std::unique_ptr<engine::InputActionAsset> _actions;
};

}  // namespace game
