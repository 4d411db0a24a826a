#pragma once

#include <array>

#include "engine/math/Math.h"

namespace engine {

/// Ambient light that depends on the direction, as second-order spherical harmonics for each color
/// channel. Colors are linear.
struct Harmonics {
    std::array<Vector3, 9> Coefficients;

    void AddAmbient(Color light);
    void AddDirectional(Vector3 towards, Color light);
    void Add(const Harmonics& other, float weight = 1);
    /// Returns the light that a surface with this normal receives.
    Color Evaluate(Vector3 normal) const;
    /// Returns the coefficients as shaders expect them, in the order SHAr, SHAg, SHAb, SHBr, SHBg,
    /// SHBb, SHC.
    std::array<Vector4, 7> Packed() const;
};

}  // namespace engine
