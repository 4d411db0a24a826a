#pragma once

#include <optional>

#include "engine/cameras/VirtualCamera.h"
#include "fight/camera/GameplayCameraModifiers.h"
#include "fight/camera/GameplayCameraPushIn.h"
#include "fight/camera/GameplayCameraTargetGroup.h"

namespace fight {

/// Positions the gameplay camera in front of both fighters, as close as possible while both are
/// fully visible, and within the arena's walls. The camera follows the fighters smoothly, but
/// modifiers from timelines take effect immediately.
class GameplayCameraExtension final : public engine::CameraExtension {
public:
    engine::Ref<GameplayCameraSettings> Settings;
    OBJECT_FIELDS(GameplayCameraExtension, CameraExtension, Settings)

    /// A camera position and rotation, with the point that the camera looks at.
    struct DesiredCameraState {
        engine::Vector3 Position, TargetPosition;
        engine::Quaternion Rotation;
    };
    struct Scene {
        engine::Bounds Fighters;
        const GameplayCameraTarget *Left = nullptr, *Right = nullptr;
        float FieldOfView = 38, Aspect = 16 / 9.f;
        std::optional<engine::Vector2> Walls;  ///< x coordinates of the arena's left and right ends

        /// Returns the smallest distance from which both fighters are fully visible.
        float DistanceToFit(engine::Vector3 padding) const;
    };
    static DesiredCameraState ComputeDesiredCamera(
        const Scene& scene, const GameplayCameraFollowBehaviorSettings& settings,
        const CameraModifierValues& modifiers);

    void PostPipelineStage(const engine::VirtualCamera& camera, engine::CameraStage stage,
                           engine::CameraState& state, float delta) override;
    void OnCreate() override;

    // Describe the combo push-in and the follow speed, for developers.
    std::string GetPushInDebugString() const { return _pushIn ? _pushIn->GetDebugString() : ""; }
    std::string GetDampingDebugString() const;

private:
    struct Damping {
        float Modifier = 0;
        float Distance = 0, MinDistance = 0, MaxDistance = 0;  // between the fighters
    };
    void Follow(const DesiredCameraState& wanted, float delta);
    Damping GetDamping() const;

    std::optional<GameplayCameraTargetGroup> _targetGroup;
    std::optional<GameplayCameraPushIn> _pushIn;
    DesiredCameraState _base;  // smoothed state, without modifiers
    bool _sawFighters = false;
    engine::Vector3 _velocity;
};

}  // namespace fight
