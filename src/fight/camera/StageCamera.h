#pragma once

#include "engine/core/Component.h"
#include "engine/core/Math.h"

namespace fight {

/// Keeps both fighters on the field in its camera's picture.
class StageCamera final : public engine::Component {
public:
    float Distance = 4.6f;  ///< from the fighters' plane, while they are close
    float Height = 1.05f;
    OBJECT_FIELDS(StageCamera, Component, Distance, Height)

    void LateUpdate() override;

private:
    engine::Vector3 _position, _velocity;
    bool _isPlaced = false;
};

}  // namespace fight
