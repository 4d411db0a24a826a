/*
 * Centers the camera between the two main fighters and moves it back and up as they separate or
 * jump. It waits until both exist, jumps to the first position and glides from then on.
 */
#include "fight/camera/StageCamera.h"

#include "engine/core/World.h"
#include "fight/camera/CameraController.h"
#include "fight/session/GameBehaviour.h"
#include "fight/visuals/VisualFighter.h"

namespace fight {

void StageCamera::LateUpdate() {
    const VisualFighter* const left = GameBehaviour::GetLeftTeamMainFighter();
    const VisualFighter* const right = GameBehaviour::GetRightTeamMainFighter();
    if (!left || !right) return;
    const engine::Vector3 a = left->GetPositionForCamera(), b = right->GetPositionForCamera();
    // The larger excess counts. On the ground, 4.8 apart gives 2, so the height is 1.49 and z is
    // -6.4.
    const float apart = std::max(std::abs(a.x - b.x) - 2.8f, std::max(a.y, b.y) - 0.3f);
    const engine::Vector3 wanted{(a.x + b.x) / 2, Height + std::max(apart, 0.f) * 0.22f,
                                 -Distance - std::max(apart, 0.f) * 0.9f};
    _position = _isPlaced ? engine::SmoothDamp(_position, wanted, _velocity, 0.18f, 100,
                                               engine::Time().delta)
                          : wanted;
    _isPlaced = true;
    engine::Vector3 shake;
    if (CameraController* const rig = GameBehaviour::GetCameraController()) {
        shake = SceneNode().Rotation() * rig->Shakes.Evaluate(engine::Time().realtime);
    }
    // The shake stays out of `_position`, or the smoothing would chase it.
    SceneNode().SetPosition(_position + shake);
}

}  // namespace fight
