#pragma once

#include <utility>

#include "engine/graphics/Camera.h"

namespace render {

using engine::Color, engine::Matrix4x4, engine::Vector2, engine::Vector3, engine::Vector4;

namespace MxMath {

/// Assigns and says whether that changed anything. Settings of the engine are only written then.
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
/// Where a camera of a fight probably looks: a point on its forward axis.
Vector3 EstimateLookAt(const engine::Camera& camera);

/// Within what half floats hold; what isn't a number is 0.
float ClampToHalf(float x);
Color ClampToHalf(Color color);
Vector4 ClampToHalf(Vector4 v);
/// The same for colours that shaders square on their way.
Color ClampToHalfLinear(Color color);

}  // namespace MxMath
}  // namespace render
