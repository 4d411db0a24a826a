/*
 * Converts a visible light to intensity, color and angles, and interpolates between two such
 * lights. The angles are the inverse of Direction(), which rebuilds the light's direction from
 * them.
 */
#include "render/pipeline/MxMainLight.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Node.h"

namespace render {

MxMainLight MxMainLight::Of(const engine::VisibleLight& light) {
    MxMainLight own;
    const engine::Color final = own.color = light.FinalColor;
    // The brightest channel becomes the intensity: (3, 1.5, 0.6) gives 3 and the color (1, 0.5,
    // 0.2). Black is left undivided, since its intensity is 0.
    own.intensity = std::max({final.r, final.g, final.b});
    if (const float i = own.intensity; i > 0) {
        own.color = {final.r / i, final.g / i, final.b / i, final.a / i};
    }
    const Vector3 way = light.Source->SceneNode().Forward();
    constexpr float Degrees = 180 / engine::Pi;
    // Rounding can push y slightly past 1, for which asin returns NaN. Straight down, y = -1, is a
    // pitch of 90 degrees.
    own.eulerAngles = {-std::asin(std::clamp(way.y, -1.f, 1.f)) * Degrees,
                       std::atan2(way.x, way.z) * Degrees};
    return own;
}

MxMainLight MxMainLight::Lerp(const MxMainLight& from, const MxMainLight& to, float t,
                              MxLightPropertyMask mask) {
    using enum MxLightPropertyMask;
    // Starting from a copy keeps properties outside the mask.
    MxMainLight light = from;
    if (MxBits::Any(mask, Angles))
        light.eulerAngles = engine::Lerp(from.eulerAngles, to.eulerAngles, t);
    if (MxBits::Any(mask, Intensity))
        light.intensity = engine::Lerp(from.intensity, to.intensity, t);
    if (MxBits::Any(mask, Color)) {
        const auto mix = [t](float a, float b) { return engine::Lerp(a, b, t); };
        light.color = {mix(from.color.r, to.color.r), mix(from.color.g, to.color.g),
                       mix(from.color.b, to.color.b), mix(from.color.a, to.color.a)};
    }
    return light;
}

}  // namespace render
