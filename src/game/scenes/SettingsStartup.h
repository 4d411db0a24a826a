#pragma once

#include "engine/core/Component.h"

namespace game {

/// Lets the stored volumes hold from the program's start on.
class SettingsStartup final : public engine::Component {
public:
    OBJECT_FIELDS(SettingsStartup, Component)

    void OnStart() override;
};

}  // namespace game
