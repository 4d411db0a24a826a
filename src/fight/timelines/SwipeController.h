#pragma once

#include "engine/core/Node.h"

namespace fight {

/// The trail of an attack, which is scaled to the size of the attacker.
class SwipeController final : public engine::Component {
public:
    /// The node to scale. By default, this is the child "ANIM_PIVOT/AUTO_SCALE_PIVOT" or "PARENT".
    engine::Ref<engine::Node> AutoScalePivot;
    OBJECT_FIELDS(SwipeController, Component, AutoScalePivot)

    void ApplyAutoScale(float scale);
};

}  // namespace fight
