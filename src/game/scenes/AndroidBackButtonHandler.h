#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/input/InputActions.h"

namespace game {

/// Leads the device's back button, or the escape key, to the screens.
class AndroidBackButtonHandler : public engine::Component {
public:
    OBJECT_FIELDS(AndroidBackButtonHandler, Component)

    void OnEnable() override;
    void OnDisable() override;

private:
    std::unique_ptr<engine::InputActionAsset> _actions;
    base::Subscription _backSub;
};

}  // namespace game
