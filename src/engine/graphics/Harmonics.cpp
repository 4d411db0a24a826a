/*
 * Sums light from many sources into nine RGB coefficients and evaluates them for a surface normal.
 * The adding methods only accumulate into the same array, so sources can come in any order.
 * Evaluate goes through Packed and thus computes the same terms from the same layout that shaders
 * get.
 */
#include "engine/graphics/Harmonics.h"

namespace engine {
namespace {

constexpr float& At(Vector3& v, int channel) {
    return channel == 0 ? v.x : channel == 1 ? v.y : v.z;
}
constexpr float At(const Vector3& v, int channel) {
    return channel == 0 ? v.x : channel == 1 ? v.y : v.z;
}

}  // namespace

void Harmonics::AddAmbient(Color light) { Coefficients[0] += Vector3{light.r, light.g, light.b}; }

// The coefficients are scaled so that shaders can evaluate `Packed` with plain products of the
// normal's components, and so that a surface that faces the light gets its full strength.
void Harmonics::AddDirectional(Vector3 d, Color light) {
    // The direction must have length 1. For d = (0, 1, 0) and the same normal, the terms are
    // 1.3125 (1 + 0.3125), 2 and 0.9375, which sum to 4.25; the factor 4 / 17 below brings that to
    // 1.
    const float shares[] = {1,
                            2 * d.y,
                            2 * d.z,
                            2 * d.x,
                            3.75f * d.x * d.y,
                            3.75f * d.y * d.z,
                            0.3125f * (3 * d.z * d.z - 1),
                            3.75f * d.x * d.z,
                            0.9375f * (d.x * d.x - d.y * d.y)};
    const Vector3 color{light.r, light.g, light.b};
    for (size_t i = 0; i < 9; ++i) Coefficients[i] += color * (shares[i] * 4 / 17);
}

void Harmonics::Add(const Harmonics& other, float weight) {
    for (size_t i = 0; i < 9; ++i) Coefficients[i] += other.Coefficients[i] * weight;
}

std::array<Vector4, 7> Harmonics::Packed() const {
    const auto& c = Coefficients;
    std::array<Vector4, 7> packed;
    for (int i = 0; i < 3; ++i) {
        const auto part = [&](size_t k) { return At(c[k], i); };
        // Coefficient 6 belongs to 3z² - 1, so its -1 joins the constant term here and its 3
        // scales the z² term below.
        packed[static_cast<size_t>(i)] = {part(3), part(1), part(2), part(0) - part(6)};
        packed[static_cast<size_t>(i) + 3] = {part(4), part(5), 3 * part(6), part(7)};
    }
    packed[6] = {c[8].x, c[8].y, c[8].z, 1};
    return packed;
}

Color Harmonics::Evaluate(Vector3 n) const {
    const auto packed = Packed();
    Vector3 sum;
    for (int i = 0; i < 3; ++i) {
        const Vector4 a = packed[static_cast<size_t>(i)], b = packed[static_cast<size_t>(i) + 3];
        At(sum, i) =
            a.x * n.x + a.y * n.y + a.z * n.z + a.w + b.x * n.x * n.y + b.y * n.y * n.z +
            b.z * n.z * n.z + b.w * n.z * n.x +
            At(Vector3{packed[6].x, packed[6].y, packed[6].z}, i) * (n.x * n.x - n.y * n.y);
    }
    // The truncated series dips below zero, to about -0.04 for a single light of strength 1 around
    // 122 degrees away from it, so negative sums are cut off.
    return {std::max(sum.x, 0.f), std::max(sum.y, 0.f), std::max(sum.z, 0.f), 1};
}

}  // namespace engine
