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

/// The rig of a fight's cameras, on the node above the one that draws. The gameplay
/// camera shows the fight; the others take its place while they are active: one looks at a fighter
/// whose special begins, one at both while somebody is knocked out.
class CameraController final : public engine::SceneBehaviourWithSubscriptions {
public:
    engine::Ref<engine::VirtualCamera> GameplayCamera, SpecialCamera, KOCamera;
    OBJECT_FIELDS(CameraController, Component, GameplayCamera, SpecialCamera, KOCamera)

    /// Null where there is none.
    static CameraController* Instance();

    GameplayCameraShakes Shakes;
    GameplayCameraModifiers Modifiers;

    /// Shows the fighters at once where they are now, instead of following them there.
    void ForceCameraUpdate();

    /// What draws the fight.
    engine::CameraBrain* Brain() const;
    engine::VirtualCamera* GetCamera(CameraType type) const;
    void ActivateSpecialCamera(const VisualFighter& attacker);
    void DeactivateSpecialCamera();
    /// It also shows while somebody is knocked out.
    void ActivateKOCamera();
    void DeactivateKOCamera() { _wantsKO = false; }
    /// Whether special and knock-out camera see a fighter; at first those on the field.
    void EnableTarget(const VisualFighter& fighter, bool enabled);

    void OnCreate() override;
    void LateUpdate() override;

private:
    void Show(const VisualFighter& fighter, engine::GroupFraming& framing) const;
    void FrameKnockOut();

    /// What timelines have said of fighters, by their ids.
    std::map<int, bool> _targets;
    bool _wantsKO = false;
    int _cuts = 0;  // of the match, as far as it has followed them
};

/// Keeps the planes at which the camera beside it cuts, whatever else changes them. Those without a
/// value stay free.
class CameraLensOverride final : public engine::Component {
public:
    std::optional<float> nearClipPlane, farClipPlane;
    OBJECT_FIELDS(CameraLensOverride, Component, nearClipPlane, farClipPlane)

    void LateUpdate() override;
};

/// Lets its camera shake with the fight's.
class GameplayCameraShakeExtension final : public engine::CameraExtension {
public:
    OBJECT_FIELDS(GameplayCameraShakeExtension, CameraExtension)

    void PostPipelineStage(const engine::VirtualCamera& camera, engine::CameraStage stage,
                           engine::CameraState& state, float delta) override;
};

}  // namespace fight
