#pragma once

#include "engine/assets/ReadAsset.h"
#include "engine/core/Component.h"

namespace fight {

/// Puts below its node what all arenas share.
class Stage final : public engine::Component {
public:
    engine::Ref<engine::NodeAsset> Template;
    OBJECT_FIELDS(Stage, Component, Template)

    void OnCreate() override;
};

}  // namespace fight
