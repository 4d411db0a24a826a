/*
 * Finds the environment values that apply at the moment, from the lists of enabled components. For
 * settings the last component wins outright, while effects and color gradings are blended. Without
 * components, defaults are returned.
 */
#include "render/pipeline/MxEnvironmentSettings.h"

#include "engine/math/Math.h"

namespace render {

const MxEnvironmentSettings::Properties MxEnvironmentSettings::Properties::Default;

// The plane's normal has the length 1 / heightFalloff, and the distance grows downwards. Without
// tilt and with a falloff of 2, the normal is (0, -0.5, 0): the fog is 0 at the anchor and reaches
// 1 two meters below it.
Vector4 MxPostFxFog::HeightPlane() const {
    // Practically constant fog: at z = 0 the distance is 100, far above the limit of 1.
    if (heightFalloff <= 0.1f) return {0, 0, 1, 100};
    const Vector3 way{heightTiltX, heightTiltX * heightTiltX + heightTiltZ * heightTiltZ - 1,
                      heightTiltZ};
    const float length = way.Length();
    const Vector3 p = length > 1e-5f ? way * (1 / (length * heightFalloff)) : Vector3{};
    return {p.x, p.y, p.z, -Dot(p, heightAnchor)};
}

const MxEnvironmentSettings::Properties& MxEnvironmentSettings::GetActive() {
    const auto& active = ActiveComponents();
    return active.empty() ? Properties::Default : active.back()->properties;
}

const MxStylizedShadingConfig& MxEnvironmentSettings::GetStylizedShading() {
    static const MxStylizedShadingConfig usual;
    const auto* const asset = GetActive().stylizedShading.Get();
    return asset ? asset->config : usual;
}

MxEnvironmentEffect::Properties MxEnvironmentEffect::Properties::Lerp(const Properties& a,
                                                                      const Properties& b,
                                                                      float t) {
    t = engine::Clamp01(t);
    return {engine::Lerp(a.weight, b.weight, t), engine::Lerp(a.nearExposure, b.nearExposure, t),
            engine::Lerp(a.farExposure, b.farExposure, t), a.nearFar + (b.nearFar - a.nearFar) * t};
}

MxEnvironmentEffect::Properties MxEnvironmentEffect::GetBlendedActive() {
    const auto& active = ActiveComponents();
    if (active.empty()) return {};
    Properties blended = active.back()->properties;
    float weight = blended.weight;
    // Goes from the newest effect to older ones, which get only the weight that is left. With 0.6
    // over 0.5, the share is 0.4 * 0.5 = 0.2, the sum 0.8, and the older effect counts 0.2 / 0.8 =
    // 25%.
    for (auto next = active.rbegin() + 1; next != active.rend() && weight < 0.99f; ++next) {
        const Properties& other = (*next)->properties;
        if (other.weight <= 0.01f) continue;
        const float share = (1 - weight) * other.weight;
        weight += share;
        blended = Properties::Lerp(blended, other, share / weight);
    }
    // Replaces the interpolated weight with the accumulated one.
    blended.weight = weight;
    return blended;
}

const ColorGrading& MxEnvPostProcessComponent::BlendSceneColorGrading(
    const PostProcessProfile* scene) {
    static const ColorGrading usual;
    static ColorGrading blended;
    blended = usual;  // assigned, so that its vectors reuse their memory
    if (scene) blended.Blend(scene->settings.colorGrading, 1);
    // Components follow the scene's profile in list order, so each is blended into the result of
    // those before it.
    for (const auto* component : ActiveComponents()) {
        if (!component->Profile) continue;
        blended.Blend(component->Profile->settings.colorGrading, component->BlendWeight);
    }
    return blended;
}

}  // namespace render
