#pragma once

#include "engine/cameras/VirtualCamera.h"
#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "fight/camera/GameplayCameraModifiers.h"
#include "fight/camera/GameplayCameraShake.h"

namespace fight {

/// The rig of a fight's cameras, on the node above the one that draws. Ask
/// `GameBehaviour::GetCameraController` for it. The gameplay camera shows the fight; the others
/// take its place while they are active: one looks at a fighter whose special begins, one at both
/// while somebody is knocked out.
class CameraController final : public engine::SceneBehaviourWithSubscriptions {
public:
    engine::Ref<engine::VirtualCamera> GameplayCamera, KOCamera;
    OBJECT_FIELDS(CameraController, Component, GameplayCamera, KOCamera)

    GameplayCameraShakes Shakes;
    GameplayCameraModifiers Modifiers;

    /// Shows the fighters at once where they are now, instead of following them there.
    void ForceCameraUpdate();

    void LateUpdate() override;

private:
    void ActivateKOCamera();
};

/// Lets its camera shake with the fight's.
class GameplayCameraShakeExtension final : public engine::CameraExtension {
public:
    OBJECT_FIELDS(GameplayCameraShakeExtension, CameraExtension)

    void PostPipelineStage(const engine::VirtualCamera& camera, engine::CameraStage stage,
                           engine::CameraState& state, float delta) override;
};

}  // namespace fight
