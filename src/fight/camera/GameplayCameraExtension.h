#pragma once

#include <optional>

#include "engine/cameras/VirtualCamera.h"
#include "fight/camera/GameplayCameraModifiers.h"
#include "fight/camera/GameplayCameraPushIn.h"
#include "fight/camera/GameplayCameraTargetGroup.h"

namespace fight {

/// Places the camera that shows the fight: in front of both fighters, as near as it sees them
/// whole, within the arena's walls. It follows softly; what timelines ask for comes at once.
class GameplayCameraExtension final : public engine::CameraExtension {
public:
    engine::Ref<GameplayCameraSettings> Settings;
    OBJECT_FIELDS(GameplayCameraExtension, CameraExtension, Settings)

    /// What one looks at, and from where.
    struct DesiredCameraState {
        engine::Vector3 Position, TargetPosition;
        engine::Quaternion Rotation;
    };
    struct Scene {
        engine::Bounds Fighters;
        const GameplayCameraTarget *Left = nullptr, *Right = nullptr;
        float FieldOfView = 38, Aspect = 16 / 9.f;
        std::optional<engine::Vector2> Walls;  ///< the ends of the arena, left and right

        /// From which both fighters fit into the picture.
        float DistanceToFit(engine::Vector3 padding) const;
    };
    static DesiredCameraState ComputeDesiredCamera(
        const Scene& scene, const GameplayCameraFollowBehaviorSettings& settings,
        const CameraModifierValues& modifiers);

    void PostPipelineStage(const engine::VirtualCamera& camera, engine::CameraStage stage,
                           engine::CameraState& state, float delta) override;
    void OnCreate() override;

    // How a combo brings it nearer, and how soon it follows. For developers.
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
    DesiredCameraState _base;  // without modifiers
    bool _sawFighters = false;
    engine::Vector3 _velocity;
};

}  // namespace fight
