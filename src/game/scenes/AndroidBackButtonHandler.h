#pragma once

#include "base/Observable.h"
#include "engine/core/Component.h"

namespace game {

/// Leads the device's back button, or the escape key, to the screens.
class AndroidBackButtonHandler : public engine::Component {
public:
    OBJECT_FIELDS(AndroidBackButtonHandler, Component)

    void OnEnable() override;
    void OnDisable() override;

private:
    base::Subscription _backSub;
};

}  // namespace game
