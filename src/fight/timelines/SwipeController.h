#pragma once

#include "engine/core/Node.h"

namespace fight {

/// The trail of a blow, which is as large as who strikes it.
class SwipeController final : public engine::Component {
public:
    /// What grows. By itself it finds the node "ANIM_PIVOT/AUTO_SCALE_PIVOT" or "PARENT".
    engine::Ref<engine::Node> AutoScalePivot;
    OBJECT_FIELDS(SwipeController, Component, AutoScalePivot)

    void ApplyAutoScale(float scale);
};

}  // namespace fight
