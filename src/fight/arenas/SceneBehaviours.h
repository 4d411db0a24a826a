#pragma once

#include <array>

#include "engine/core/Component.h"
#include "engine/math/Math.h"

/// What moves by itself in an arena. Each of these starts from the place at which its node is made.
namespace fight {

/// Sways in the wind: a lantern, a boat.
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
    std::array<float, 6> _seeds{};  // of the axes, first those of the position
};

/// Grows and shrinks, and turns.
class PulseAndRotate final : public engine::Component {
public:
    float MinScale = 0.8f, MaxScale = 1.2f;
    float PulseSpeed = 2;
    engine::Vector3 RotationAxis = engine::Vector3::Up;
    float RotationSpeed = 45;  ///< degrees a second
    OBJECT_FIELDS(PulseAndRotate, Component, MinScale, MaxScale, PulseSpeed, RotationAxis,
                  RotationSpeed)

    void OnCreate() override;
    void Update() override;

private:
    engine::Vector3 _scale;
};

/// Moves along a way and begins it anew at its end: a cloud.
class SeamlessScroller final : public engine::Component {
public:
    float Speed = 1;
    float TileLength = 20;
    engine::Vector3 LocalMoveDirection = engine::Vector3::Forward;
    float Offset = 0;  ///< how far on its way it is at first
    OBJECT_FIELDS(SeamlessScroller, Component, Speed, TileLength, LocalMoveDirection, Offset)

    void OnCreate() override;
    void Update() override;

private:
    engine::Vector3 _position;
};

/// Turns its node's first child: a wheel on its axle.
class SimpleRotate final : public engine::Component {
public:
    engine::Vector3 RotationSpeed;  ///< degrees a second
    OBJECT_FIELDS(SimpleRotate, Component, RotationSpeed)

    void Update() override;
};

/// A sign whose light is broken.
class Blink final : public engine::Component {
public:
    float On = 1, Off = 1;  ///< seconds
    OBJECT_FIELDS(Blink, Component, On, Off)

    void Update() override;
};

}  // namespace fight
