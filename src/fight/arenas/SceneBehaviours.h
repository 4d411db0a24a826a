#pragma once

#include <array>

#include "engine/core/Component.h"
#include "engine/math/Math.h"

/// Components that animate an arena's scenery. Positions, rotations and scales are relative to
/// those that the node has when the component is created.
namespace fight {

/// Lets its node sway gently, like a lantern in the wind or a boat.
class RandomDrift final : public engine::Component {
public:
    engine::Vector3 PositionAmplitude{0.08f, 0.12f, 0.05f};
    float PositionSpeed = 0.4f;
    engine::Vector3 RotationAmplitude{2.5f, 3.5f, 1.5f};  ///< degrees
    float RotationSpeed = 0.25f;
    OBJECT_FIELDS(RandomDrift, Component, PositionAmplitude, PositionSpeed, RotationAmplitude,
                  RotationSpeed)

    void OnCreate() override;
    void Update() override;

private:
    engine::Vector3 _position;
    engine::Quaternion _rotation;
    // Noise seeds of the axes, three for the position and three for the rotation.
    std::array<float, 6> _seeds{};
};

/// Makes its node pulse and rotate.
class PulseAndRotate final : public engine::Component {
public:
    float MinScale = 0.8f, MaxScale = 1.2f;
    float PulseSpeed = 2;
    engine::Vector3 RotationAxis = engine::Vector3::Up;
    float RotationSpeed = 45;  ///< degrees per second
    OBJECT_FIELDS(PulseAndRotate, Component, MinScale, MaxScale, PulseSpeed, RotationAxis,
                  RotationSpeed)

    void OnCreate() override;
    void Update() override;

private:
    engine::Vector3 _scale;
};

/// Moves its node along a straight line and back to the start after `TileLength`, like a passing
/// cloud.
class SeamlessScroller final : public engine::Component {
public:
    float Speed = 1;
    float TileLength = 20;
    engine::Vector3 LocalMoveDirection = engine::Vector3::Forward;
    float Offset = 0;  ///< current distance from the start
    OBJECT_FIELDS(SeamlessScroller, Component, Speed, TileLength, LocalMoveDirection, Offset)

    void OnCreate() override;
    void Update() override;

private:
    engine::Vector3 _position;
};

/// Rotates the first child of its node, like a wheel on an axle.
class SimpleRotate final : public engine::Component {
public:
    engine::Vector3 RotationSpeed;  ///< degrees per second
    OBJECT_FIELDS(SimpleRotate, Component, RotationSpeed)

    void Update() override;
};

/// Switches its node on and off, like the light of a broken sign.
class Blink final : public engine::Component {
public:
    float On = 1, Off = 1;  ///< seconds
    OBJECT_FIELDS(Blink, Component, On, Off)

    void Update() override;
};

}  // namespace fight
