#pragma once

#include "engine/assets/ReadAsset.h"
#include "engine/core/Component.h"

namespace fight {

/// Instantiates the scenery that all arenas share, as a child of its node.
class Stage final : public engine::Component {
public:
    engine::Ref<engine::NodeAsset> Template;
    OBJECT_FIELDS(Stage, Component, Template)

    void OnCreate() override;
};

}  // namespace fight
