#pragma once

#include "engine/math/Math.h"

namespace engine {

/// These convert colors between their appearance on a screen (sRGB) and linear amounts of light.
/// Alpha stays the same.
inline float ToLinear(float look) {
    return look <= 0.04045f ? look / 12.92f : std::pow((look + 0.055f) / 1.055f, 2.4f);
}
inline float FromLinear(float light) {
    return light <= 0.0031308f ? light * 12.92f : 1.055f * std::pow(light, 1 / 2.4f) - 0.055f;
}
inline Color ToLinear(Color c) { return {ToLinear(c.r), ToLinear(c.g), ToLinear(c.b), c.a}; }
inline Color FromLinear(Color c) {
    return {FromLinear(c.r), FromLinear(c.g), FromLinear(c.b), c.a};
}

}  // namespace engine
