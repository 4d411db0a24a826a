/*
 * Moves a virtual camera by smoothing two points, where it stands and where it looks, toward
 * targets worked out from the current shot and a box around given points. `UpdateTargetBounds`
 * refreshes the box, `LateUpdate` lets both points approach their targets, and `Place` turns them
 * into the node's position and rotation. `ChangeShot` has to come first, since without a shot the
 * box and the points are left alone.
 */
#include "game/frontstage/FrontEndCameraController.h"

#include <algorithm>
#include <limits>

#include "engine/core/World.h"

namespace game {

using engine::Bounds, engine::Vector3;

namespace {

// Boxes with a shorter diagonal count as empty, such as one around a single point.
constexpr float LeastBox = 0.01f;

Vector3 Approach(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime,
                 bool endsSlowly, float threshold) {
    // Within the threshold, the target is drawn closer, which weakens the pull: at a distance of
    // 0.1 and a threshold of 0.25, the fraction is 0.4 and the target lies just 0.04 ahead.
    if (endsSlowly) {
        target =
            current + (target - current) * engine::Clamp01((target - current).Length() / threshold);
    }
    return engine::SmoothDamp(current, target, velocity, smoothTime,
                              std::numeric_limits<float>::infinity(), engine::Time().delta);
}

}  // namespace

void FrontEndCameraController::OnCreate() {
    _moveTarget = {0, 0.75f, -2};
    _lookTarget = {0, 1, 0};
    Place();
}

void FrontEndCameraController::Place() {
    if (!VirtualCamera) return;
    engine::Node& node = VirtualCamera->SceneNode();
    // Shots are composed for 16:9. On a narrower screen, the camera stands farther away, so that
    // wide heroes don't reach the menus beside them.
    constexpr float composedFor = 16 / 9.f;
    // On a 4:3 screen this is 1.78 / 1.33 = 1.33, so a camera 3 units from its aim stands 4 units
    // away.
    const float farther = Camera ? std::max(1.f, composedFor / Camera->Aspect()) : 1;
    // The factor isn't written back to `_moveTarget`, or it would be applied again on the next
    // frame.
    node.SetPosition(_lookTarget + (_moveTarget - _lookTarget) * farther);
    // Points that nearly coincide give no direction, so the node then keeps its last rotation.
    if ((_lookTarget - _moveTarget).SqrLength() > 1e-6f) {
        node.SetRotation(engine::Quaternion::LookRotation(_lookTarget - _moveTarget));
    }
}

void FrontEndCameraController::ChangeShot(FrontEndCameraShotPreset& shot) {
    const bool isFirst = !_shot;
    _shot = shot;
    // Later shots just swap the preset; `LateUpdate` then glides there from the current points and
    // velocities.
    if (!isFirst) return;
    _moveVelocity = _lookVelocity = {};
    if (shot.PositionMode != PositionModes::NONE) _moveTarget = shot.CameraOrigin;
    if (shot.LookMode != LookModes::NONE) _lookTarget = shot.CameraAim;
    Place();
}

void FrontEndCameraController::SnapToTarget() {
    if (!_shot) return;
    _moveVelocity = _lookVelocity = {};
    if (_shot->PositionMode != PositionModes::NONE) _moveTarget = MoveTarget();
    if (_shot->LookMode != LookModes::NONE) _lookTarget = LookTarget();
    Place();
}

void FrontEndCameraController::UpdateTargetBounds(const std::vector<Vector3>& points) {
    if (points.empty() || !_shot || !VirtualCamera) return;
    const Vector3 aim = _shot->CameraAim;
    const float ahead = VirtualCamera->SceneNode().Forward().z;
    _targetBounds = {aim, {}};
    bool isFirst = true;
    for (const Vector3 point : points) {
        if (std::abs(ahead * (point.z - aim.z)) > TargetInclusionDistance) continue;
        // Starting at the first accepted point keeps the aim out of the box. If no point is
        // accepted, an empty box remains at the aim.
        if (isFirst) _targetBounds = {point, {}};
        isFirst = false;
        _targetBounds.Encapsulate({point, {}});
    }
    _targetBounds.center = Scale(_targetBounds.center, _shot->TargetBoundsModifier);
    _targetBounds.extents = Scale(_targetBounds.extents, _shot->TargetBoundsModifier);
}

Vector3 FrontEndCameraController::MoveTarget() const {
    const Vector3 origin = _shot->CameraOrigin;
    switch (_shot->PositionMode) {
        case PositionModes::ORIGIN_XZ_PLUS_AVG_TARGET_Y:
            return origin + Vector3{0, _targetBounds.center.y, 0};
        case PositionModes::FRAME_TARGET_XYZ: {
            if (_targetBounds.Size().Length() < LeastBox) return origin;
            const Vector3 least = _targetBounds.Min(), most = _targetBounds.Max();
            const Vector3 nearest{std::clamp(origin.x, least.x, most.x),
                                  std::clamp(origin.y, least.y, most.y),
                                  std::clamp(origin.z, least.z, most.z)};
            // For a box 1 unit high, a padding of 1 and a field of view of 60 degrees, `half` is 1
            // and the distance is 1 / tan(30°) = 1.73, measured from the point of the box nearest
            // to the origin.
            const float half = _targetBounds.Size().y * (1 + _shot->FramePadding) / 2;
            const float distance =
                half / std::tan(VirtualCamera->FieldOfView * engine::DegToRad / 2);
            return nearest + (origin - nearest).Normalized() * distance;
        }
        default:
            return origin;
    }
}

Vector3 FrontEndCameraController::LookTarget() const {
    const Vector3 aim = _shot->CameraAim, middle = _targetBounds.center;
    if (_targetBounds.Size().Length() < LeastBox) return aim;
    switch (_shot->LookMode) {
        case LookModes::AIM_XZ_FRAME_TARGET_Y:
            return {aim.x, middle.y, aim.z};
        case LookModes::AIM_XYZ_PLUS_FRAME_TARGET_Y:
            return aim + Vector3{0, middle.y, 0};
        case LookModes::AIM_XYZ_PLUS_FRAME_TARGET_XYZ:
            return aim + middle;
        default:
            return aim;
    }
}

void FrontEndCameraController::LateUpdate() {
    if (!_shot || !VirtualCamera) return;
    if (_shot->PositionMode != PositionModes::NONE) {
        _moveTarget = Approach(_moveTarget, MoveTarget(), _moveVelocity, _shot->MoveSpeedDamping,
                               _shot->BlendCameraPosition, MoveDistanceThreshold);
    }
    if (_shot->LookMode != LookModes::NONE) {
        _lookTarget = Approach(_lookTarget, LookTarget(), _lookVelocity, _shot->LookSpeedDamping,
                               _shot->BlendCameraLook, LookDistanceThreshold);
    }
    Place();
}

}  // namespace game
