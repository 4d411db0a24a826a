#pragma once

#include <map>
#include <optional>

#include "engine/cameras/VirtualCamera.h"
#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "fight/camera/GameplayCameraModifiers.h"
#include "fight/effects/GameplayCameraShake.h"

namespace engine {
class CameraBrain;
class GroupFraming;
}  // namespace engine

namespace fight {

class VisualFighter;

enum class CameraType { MainCamera, SpecialCamera, KOCamera };
ENUM_NAMES(CameraType, MainCamera, SpecialCamera, KOCamera)

/// The camera rig of a fight, on the parent node of the rendering camera. The gameplay camera shows
/// the fight. The other two take over while they are active: the special camera frames a fighter
/// who starts a special, the KO camera frames both fighters during a knockout.
class CameraController final : public engine::SceneBehaviourWithSubscriptions {
public:
    engine::Ref<engine::VirtualCamera> GameplayCamera, SpecialCamera, KOCamera;
    OBJECT_FIELDS(CameraController, Component, GameplayCamera, SpecialCamera, KOCamera)

    /// Returns null if there is no rig.
    static CameraController* Instance();

    GameplayCameraShakes Shakes;
    GameplayCameraModifiers Modifiers;

    /// Makes the gameplay camera jump to the fighters' current positions instead of following
    /// smoothly.
    void ForceCameraUpdate();

    /// Returns the component that controls the rendering camera.
    engine::CameraBrain* Brain() const;
    engine::VirtualCamera* GetCamera(CameraType type) const;
    void ActivateSpecialCamera(const VisualFighter& attacker);
    void DeactivateSpecialCamera();
    /// The KO camera is also active during every knockout.
    void ActivateKOCamera();
    void DeactivateKOCamera() { _wantsKO = false; }
    /// Sets whether the special and KO cameras include a fighter. By default, the KO camera
    /// includes the fighters on the field.
    void EnableTarget(const VisualFighter& fighter, bool enabled);

    void OnCreate() override;
    void LateUpdate() override;

private:
    void Show(const VisualFighter& fighter, engine::GroupFraming& framing) const;
    void FrameKnockOut();

    /// Fighters that timelines have included (true) or excluded (false), by instance ID.
    std::map<int, bool> _targets;
    bool _wantsKO = false;
    int _cuts = 0;  // value of `VisualWorld::Cuts` that was handled last
};

/// Overrides the clip planes of the camera on the same node, whatever else sets them. A plane
/// without a value isn't changed.
class CameraLensOverride final : public engine::Component {
public:
    std::optional<float> nearClipPlane, farClipPlane;
    OBJECT_FIELDS(CameraLensOverride, Component, nearClipPlane, farClipPlane)

    void LateUpdate() override;
};

/// Applies the fight's camera shakes to a virtual camera.
class GameplayCameraShakeExtension final : public engine::CameraExtension {
public:
    OBJECT_FIELDS(GameplayCameraShakeExtension, CameraExtension)

    void PostPipelineStage(const engine::VirtualCamera& camera, engine::CameraStage stage,
                           engine::CameraState& state, float delta) override;
};

}  // namespace fight
