/*
 * Reduces a group to one weighted sphere, follows it smoothly and backs the camera away until the
 * sphere fills the wanted share of the picture. This happens in the `Body` stage, so a `LookAt`
 * target can still replace the direction afterwards.
 */
#include "engine/cameras/GroupFraming.h"

namespace engine {

bool CameraTargetGroup::IsEmpty() const {
    return std::none_of(Members.begin(), Members.end(),
                        [](const Member& m) { return m.Target && m.Weight > 0; });
}

CameraTargetGroup::Ball CameraTargetGroup::Sphere() const {
    Ball ball;
    float weights = 0;
    for (const Member& member : Members) {
        if (!member.Target) continue;
        ball.Center += (member.Target->Position() + member.Offset) * member.Weight;
        weights += member.Weight;
    }
    if (weights <= 0) return {};
    ball.Center = ball.Center / weights;
    for (const Member& member : Members) {
        if (!member.Target || member.Weight <= 0) continue;
        const float away = Distance(member.Target->Position() + member.Offset, ball.Center);
        // Weights below 1 shrink a member's reach, so it can fade out of the picture gradually.
        // With radius 1 at x = 0 (weight 1) and x = 10 (weight 0.25), the center is 2 and the
        // radius max(3, 2.25) = 3.
        ball.Radius = std::max(ball.Radius, (away + member.Radius) * std::min(member.Weight, 1.f));
    }
    return ball;
}

void GroupFraming::PostPipelineStage(const VirtualCamera&, CameraStage stage, CameraState& state,
                                     float delta) {
    if (stage != CameraStage::Body || Group.IsEmpty()) return;
    const auto wanted = Group.Sphere();
    if (delta < 0) {
        _ball = wanted;
        _velocity = {};
    } else {
        constexpr float anySpeed = 1000;
        _ball = {
            SmoothDamp(_ball.Center, wanted.Center, _velocity.Center, Damping, anySpeed, delta),
            SmoothDamp(_ball.Radius, wanted.Radius, _velocity.Radius, Damping, anySpeed, delta)};
    }
    const Vector3 angles = IsMirrored ? Vector3{Angles.x, -Angles.y, -Angles.z} : Angles;
    // At this distance, half the picture's height is radius / `Fill`: radius 4, `Fill` 0.8 and 90
    // degrees give 5.
    const float distance = _ball.Radius / (Fill * std::tan(state.FieldOfView / 2 * DegToRad));
    state.RawOrientation = Quaternion::Euler(angles);
    state.RawPosition = _ball.Center - state.RawOrientation * Vector3::Forward * distance;
}

}  // namespace engine
