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

/// Where the menus' camera stands and looks: at fixed points, or as the heroes' heads and hips need
/// it, around which a box is kept. Its name is the shot's id.
class FrontEndCameraShotPreset final : public engine::DataAsset {
public:
    PositionModes PositionMode = PositionModes::FRAME_TARGET_XYZ;
    bool BlendCameraPosition = false;  ///< goes slower the last bit of its way
    engine::Vector3 CameraOrigin;      ///< where it stands, or from where it frames the box
    float MoveSpeedDamping = 0.1f;     ///< seconds
    float FramePadding = 1;            ///< room around the box, as a share of its height
    LookModes LookMode = LookModes::AIM_XYZ_PLUS_FRAME_TARGET_XYZ;
    bool BlendCameraLook = false;
    engine::Vector3 CameraAim;  ///< what it looks at, or how far from the box's middle
    float LookSpeedDamping = 0.1f;
    engine::Vector3 TargetBoundsModifier = engine::Vector3::One;  ///< scales the box
    OBJECT_FIELDS(FrontEndCameraShotPreset, DataAsset, PositionMode, BlendCameraPosition,
                  CameraOrigin, MoveSpeedDamping, FramePadding, LookMode, BlendCameraLook,
                  CameraAim, LookSpeedDamping, TargetBoundsModifier)
};

/// Films the stages of the menus: moves its virtual camera from shot to shot and after the heroes.
class FrontEndCameraController final : public engine::Component {
public:
    engine::Ref<engine::Camera> Camera;
    engine::Ref<engine::VirtualCamera> VirtualCamera;
    /// How far ahead of or behind what it aims at a point may lie to be framed.
    float TargetInclusionDistance = 2;
    /// Within these the ways that shall end slowly do so.
    float MoveDistanceThreshold = 0.25f, LookDistanceThreshold = 0.25f;
    OBJECT_FIELDS(FrontEndCameraController, Component, Camera, VirtualCamera,
                  TargetInclusionDistance, MoveDistanceThreshold, LookDistanceThreshold)

    /// Null before the first one.
    const FrontEndCameraShotPreset* Shot() const { return _shot.Get(); }
    /// Jumps to the first one, and moves to the others.
    void ChangeShot(FrontEndCameraShotPreset& shot);
    /// Jumps to what the present shot wants to see by now.
    void SnapToTarget();
    /// The box around these points, once a frame. None leaves it as it is.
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
