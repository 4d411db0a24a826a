#pragma once

#include "engine/core/Component.h"

namespace game {

/// Applies the stored volumes when the program starts.
class SettingsStartup final : public engine::Component {
public:
    OBJECT_FIELDS(SettingsStartup, Component)

    void OnStart() override;
};

}  // namespace game
