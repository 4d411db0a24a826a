#include "render/pipeline/MxMainLight.h"

namespace render {

MxMainLight MxMainLight::Lerp(const MxMainLight& from, const MxMainLight& to, float t,
                              MxLightPropertyMask mask) {
    using enum MxLightPropertyMask;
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
