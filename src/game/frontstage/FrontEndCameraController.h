#pragma once

#include <string>
#include <vector>

#include "engine/cameras/VirtualCamera.h"
#include "engine/core/DataAsset.h"
#include "engine/graphics/Camera.h"

namespace game {

enum class PositionModes { NONE, ORIGIN_XYZ, ORIGIN_XZ_PLUS_AVG_TARGET_Y, FRAME_TARGET_XYZ };
ENUM_NAMES(PositionModes, NONE, ORIGIN_XYZ, ORIGIN_XZ_PLUS_AVG_TARGET_Y, FRAME_TARGET_XYZ)
enum class LookModes {
    NONE,
    AIM_XYZ,
    AIM_XZ_FRAME_TARGET_Y,
    AIM_XYZ_PLUS_FRAME_TARGET_Y,
    AIM_XYZ_PLUS_FRAME_TARGET_XYZ
};
ENUM_NAMES(LookModes, NONE, AIM_XYZ, AIM_XZ_FRAME_TARGET_Y, AIM_XYZ_PLUS_FRAME_TARGET_Y,
           AIM_XYZ_PLUS_FRAME_TARGET_XYZ)

/// Settings of a camera shot in the menus. The camera uses fixed points, or frames a box around the
/// heads and hips of the heroes on the stage. The asset's name is the shot's id.
class FrontEndCameraShotPreset final : public engine::DataAsset {
public:
    PositionModes PositionMode = PositionModes::FRAME_TARGET_XYZ;
    bool BlendCameraPosition = false;  ///< slow down near the end of the movement
    /// The camera's position, or the point from which it frames the box.
    engine::Vector3 CameraOrigin;
    float MoveSpeedDamping = 0.1f;  ///< smoothing time in seconds
    float FramePadding = 1;         ///< margin around the box, as a fraction of its height
    LookModes LookMode = LookModes::AIM_XYZ_PLUS_FRAME_TARGET_XYZ;
    bool BlendCameraLook = false;
    engine::Vector3 CameraAim;  ///< the point to look at, or an offset from the center of the box
    float LookSpeedDamping = 0.1f;
    engine::Vector3 TargetBoundsModifier = engine::Vector3::One;  ///< scales the box
    OBJECT_FIELDS(FrontEndCameraShotPreset, DataAsset, PositionMode, BlendCameraPosition,
                  CameraOrigin, MoveSpeedDamping, FramePadding, LookMode, BlendCameraLook,
                  CameraAim, LookSpeedDamping, TargetBoundsModifier)
};

/// The camera of the menus' stages. It moves from shot to shot and follows the heroes.
class FrontEndCameraController final : public engine::Component {
public:
    engine::Ref<engine::Camera> Camera;
    engine::Ref<engine::VirtualCamera> VirtualCamera;
    /// Points that are farther in front of or behind the aim than this aren't framed.
    float TargetInclusionDistance = 2;
    /// Distances from the target at which movements with `BlendCameraPosition` or `BlendCameraLook`
    /// begin to slow down.
    float MoveDistanceThreshold = 0.25f, LookDistanceThreshold = 0.25f;
    OBJECT_FIELDS(FrontEndCameraController, Component, Camera, VirtualCamera,
                  TargetInclusionDistance, MoveDistanceThreshold, LookDistanceThreshold)

    /// Returns null before the first shot.
    const FrontEndCameraShotPreset* Shot() const { return _shot.Get(); }
    /// Jumps to the first shot, and moves smoothly to later ones.
    void ChangeShot(FrontEndCameraShotPreset& shot);
    /// Jumps to the current target of the shot.
    void SnapToTarget();
    /// Updates the box to be framed. Call it once a frame. Without points, the box stays as it is.
    void UpdateTargetBounds(const std::vector<engine::Vector3>& points);

    void OnCreate() override;
    void LateUpdate() override;

private:
    engine::Vector3 MoveTarget() const;
    engine::Vector3 LookTarget() const;
    void Place();

    engine::Ref<FrontEndCameraShotPreset> _shot;
    engine::Bounds _targetBounds;
    engine::Vector3 _lookTarget, _moveTarget;
    engine::Vector3 _lookVelocity, _moveVelocity;
};

}  // namespace game
