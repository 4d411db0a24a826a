#pragma once

#include "engine/core/FieldTypes.h"
#include "engine/graphics/ScenePass.h"
#include "render/pipeline/MxBits.h"

namespace render {

using engine::Vector2, engine::Vector3;

enum class MxLightPropertyMask : std::int32_t { None = 0, Angles = 1, Color = 2, Intensity = 4 };
constexpr bool IsFlags(MxLightPropertyMask) { return true; }

/// Intensity, color and direction of a main light, such as the sun.
struct MxMainLight {
    float intensity = 0;
    engine::Color color{0, 0, 0, 0};
    Vector2 eulerAngles;  ///< degrees: pitch, yaw
    FIELDS(MxMainLight, intensity, color, eulerAngles)
    bool operator==(const MxMainLight&) const = default;

    /// Returns the properties of a light in the scene.
    static MxMainLight Of(const engine::VisibleLight& light);
    /// The direction in which the light shines.
    Vector3 Direction() const {
        return engine::Quaternion::Euler(eulerAngles.x, eulerAngles.y, 0) * Vector3::Forward;
    }
    /// Properties outside the mask stay as they are in `from`.
    static MxMainLight Lerp(const MxMainLight& from, const MxMainLight& to, float t,
                            MxLightPropertyMask mask);
};

}  // namespace render
