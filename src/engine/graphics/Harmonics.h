#pragma once

#include <array>

#include "engine/math/Math.h"

namespace engine {

/// Light that comes from everywhere, more from some sides than from others: second-order spherical
/// harmonics for each colour. Colours are amounts of light.
struct Harmonics {
    std::array<Vector3, 9> Coefficients;

    void AddAmbient(Color light);
    void AddDirectional(Vector3 towards, Color light);
    void Add(const Harmonics& other, float weight = 1);
    /// What a surface with that normal gets.
    Color Evaluate(Vector3 normal) const;
    /// As shaders take it, in the order SHAr, SHAg, SHAb, SHBr, SHBg, SHBb, SHC.
    std::array<Vector4, 7> Packed() const;
};

}  // namespace engine
