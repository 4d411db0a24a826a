#pragma once

#include "base/Observable.h"
#include "engine/core/Component.h"

namespace game {

/// Passes the device's back button and the escape key on to the screens.
class AndroidBackButtonHandler : public engine::Component {
public:
    OBJECT_FIELDS(AndroidBackButtonHandler, Component)

    void OnEnable() override;
    void OnDisable() override;

private:
    base::Subscription _backSub;
};

}  // namespace game
