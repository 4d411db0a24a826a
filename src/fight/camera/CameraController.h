#pragma once

#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "fight/camera/GameplayCameraModifiers.h"
#include "fight/camera/GameplayCameraShake.h"

namespace fight {

/// The rig of a fight's cameras, on the node above the one that draws. Ask
/// `GameBehaviour::GetCameraController` for it.
class CameraController final : public engine::SceneBehaviourWithSubscriptions {
public:
    OBJECT_FIELDS(CameraController, Component)

    GameplayCameraShakes Shakes;
    GameplayCameraModifiers Modifiers;
};

}  // namespace fight
