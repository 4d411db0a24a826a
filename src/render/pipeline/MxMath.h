#pragma once

#include <utility>

#include "engine/graphics/Camera.h"

namespace render {

using engine::Color, engine::Matrix4x4, engine::Vector2, engine::Vector3, engine::Vector4;

namespace MxMath {

/// Assigns a value if it differs, and returns whether it did. Lets callers write engine settings
/// only when they have changed.
template <class T, class U>
bool Change(T& current, U&& next) {
    if (current == next) return false;
    current = std::forward<U>(next);
    return true;
}
template <class T>
bool ChangeMax(T& current, const T& next) {
    if (!(current < next)) return false;
    current = next;
    return true;
}
template <class T>
bool ChangeMin(T& current, const T& next) {
    if (!(next < current)) return false;
    current = next;
    return true;
}

float GetLuminance(Color color, bool isLinear);
/// Estimates the point at which a fight's camera looks. It is on the camera's forward axis.
Vector3 EstimateLookAt(const engine::Camera& camera);

/// Clamps to the range of half-precision floats. NaN becomes 0.
float ClampToHalf(float x);
Color ClampToHalf(Color color);
Vector4 ClampToHalf(Vector4 v);
/// Clamps colors to a smaller range, since shaders square them.
Color ClampToHalfLinear(Color color);

}  // namespace MxMath
}  // namespace render
