/*
 * Animates arena scenery once per frame from the world's clock. Drift, pulse scale and scrolling
 * position are computed from a transform stored in OnCreate, so errors can't build up in them. The
 * spins instead multiply a small turn onto the current rotation in each frame, and the scroller
 * accumulates its distance in Offset.
 */
#include "fight/arenas/SceneBehaviours.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Node.h"
#include "engine/core/World.h"

namespace fight {

using engine::PerlinNoise, engine::Quaternion, engine::Time, engine::Vector3;

void RandomDrift::OnCreate() {
    _position = SceneNode().LocalPosition();
    _rotation = SceneNode().LocalRotation();
    // Separate seeds keep the axes from moving in step.
    for (float& seed : _seeds) seed = engine::Random::Range(0.f, 1000.f);
}

void RandomDrift::Update() {
    const auto drift = [&](size_t first, float speed, Vector3 amplitude) {
        const auto noise = [&](size_t axis) {
            // Stretches noise from 0..1 to -1..1, so that 0.75 becomes 0.5 and moves y by 0.06 at
            // the default amplitude.
            return 2 * PerlinNoise(_seeds[first + axis], Time().time * speed) - 1;
        };
        return Vector3{amplitude.x * noise(0), amplitude.y * noise(1), amplitude.z * noise(2)};
    };
    const Vector3 turn = drift(3, RotationSpeed, RotationAmplitude);
    SceneNode().SetLocalPosition(_position + drift(0, PositionSpeed, PositionAmplitude));
    SceneNode().SetLocalRotation(_rotation * Quaternion::Euler(turn));
}

void PulseAndRotate::OnCreate() { _scale = SceneNode().LocalScale(); }

void PulseAndRotate::Update() {
    // Maps the sine to 0..1; a sine of 0 gives 0.5, which is a factor of 1 between the default
    // scales.
    const float pulse = (std::sin(Time().time * PulseSpeed) + 1) / 2;
    SceneNode().SetLocalScale(_scale * engine::Lerp(MinScale, MaxScale, pulse));
    SceneNode().SetLocalRotation(
        SceneNode().LocalRotation() *
        Quaternion::AngleAxis(RotationSpeed * Time().delta, RotationAxis.Normalized()));
}

void SeamlessScroller::OnCreate() { _position = SceneNode().LocalPosition(); }

void SeamlessScroller::Update() {
    if (TileLength <= 0) return;
    Offset += Speed * Time().delta;
    // Flooring also wraps negative offsets when Speed is negative: with a length of 20, -5 becomes
    // 15. The clamp catches rounding at either end.
    Offset = std::clamp(Offset - TileLength * std::floor(Offset / TileLength), 0.f, TileLength);
    SceneNode().SetLocalPosition(_position + LocalMoveDirection.Normalized() * Offset);
}

void SimpleRotate::Update() {
    if (SceneNode().Children().empty()) return;
    engine::Node& child = *SceneNode().Children().front();
    child.SetLocalRotation(child.LocalRotation() * Quaternion::Euler(RotationSpeed * Time().delta));
}

void Blink::Update() {
    const bool isOn = std::fmod(Time().time, On + Off) < On;
    SceneNode().SetLocalScale(isOn ? Vector3::One : Vector3{});
}

}  // namespace fight
