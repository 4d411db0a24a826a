/*
 * Small calculations for colors and cameras: brightness, a guessed point of view and limits for
 * values stored as half floats.
 */
#include "render/pipeline/MxMath.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Node.h"

namespace render {

namespace {

// NaN needs its own case, because clamp would return it unchanged. Infinities become the limit.
float Within(float x, float limit) { return std::isnan(x) ? 0 : std::clamp(x, -limit, limit); }

}  // namespace

float MxMath::GetLuminance(Color c, bool isLinear) {
    return isLinear ? 0.2126f * c.r + 0.7152f * c.g + 0.0722f * c.b
                    : 0.299f * c.r + 0.587f * c.g + 0.114f * c.b;
}

Vector3 MxMath::EstimateLookAt(const engine::Camera& camera) {
    const Vector3 at = camera.SceneNode().Position(), forward = camera.SceneNode().Forward();
    // The distance is at least 1, and up to twice as long when looking sideways. From z = -5
    // straight along z it is sqrt(26), about 5.1, so the point lies just behind z = 0.
    return at + forward * ((2 - forward.z * forward.z) * std::sqrt(at.z * at.z + 1));
}

// 65504 is the largest finite half float.
float MxMath::ClampToHalf(float x) { return Within(x, 65504); }
Color MxMath::ClampToHalf(Color c) {
    return {ClampToHalf(c.r), ClampToHalf(c.g), ClampToHalf(c.b), ClampToHalf(c.a)};
}
Vector4 MxMath::ClampToHalf(Vector4 v) {
    return {ClampToHalf(v.x), ClampToHalf(v.y), ClampToHalf(v.z), ClampToHalf(v.w)};
}
Color MxMath::ClampToHalfLinear(Color c) {
    // Alpha keeps the wider limit.
    return {Within(c.r, 154), Within(c.g, 154), Within(c.b, 154), ClampToHalf(c.a)};
}

}  // namespace render
