#pragma once

#include "engine/core/DataAsset.h"
#include "engine/core/FieldTypes.h"
#include "engine/core/MxGraphicsComponent.h"

namespace render {

using engine::Color, engine::Vector2, engine::Vector4;

/// A setting of an effect. It takes effect only if it is overridden. In content, settings that are
/// written are overridden.
template <class T>
struct PostFxParameter {
    T value{};
    bool overrideState = false;

    PostFxParameter() = default;
    PostFxParameter(T usual) : value(std::move(usual)) {}
    bool operator==(const PostFxParameter&) const = default;

    void Override(T changed) {
        value = std::move(changed);
        overrideState = true;
    }
    /// Interpolates towards `from` if that is overridden.
    void Blend(const PostFxParameter& from, float t) {
        if (!from.overrideState || t <= 0) return;
        overrideState = true;
        if constexpr (std::is_same_v<T, float> || std::is_same_v<T, Vector2> ||
                      std::is_same_v<T, Vector4> || std::is_same_v<T, Color>) {
            value = engine::Lerp(value, from.value, t);
        } else {
            value = from.value;
        }
    }
};

}  // namespace render

template <class T>
struct base::TypeInfoOf<render::PostFxParameter<T>> {
    using Parameter = render::PostFxParameter<T>;
    static constexpr TypeInfo Value{
        .Kind = TypeInfo::Kinds::Optional,
        .Size = sizeof(Parameter),
        .Element = TypeOf<T>,
        .Count = [](const void* value) -> size_t {
            return static_cast<const Parameter*>(value)->overrideState;
        },
        .At = [](void* value, size_t) -> void* { return &static_cast<Parameter*>(value)->value; },
        .Resize = [](void* value,
                     size_t count) { static_cast<Parameter*>(value)->overrideState = count > 0; }};
};

namespace render {

/// Defines what the settings of all effects have in common. Settings that aren't overridden keep
/// their defaults.
#define POST_FX_BLEND(name) name.Blend(from.name, t);
#define POST_FX(Self, ...)                        \
    bool active = false;                          \
    FIELDS(Self, active, __VA_ARGS__)             \
    bool operator==(const Self&) const = default; \
    void Blend(const Self& from, float t) {       \
        if (!from.active || t <= 0) return;       \
        active = true;                            \
        FIELDS_EACH(POST_FX_BLEND, __VA_ARGS__)   \
    }

/// Makes everything glow that is brighter than the threshold.
struct Bloom {
    PostFxParameter<float> intensity{0.f}, threshold{1.f}, softKnee{0.5f}, clamp{65472.f};
    PostFxParameter<float> diffusion{7.f};        ///< reach of the glow, 1 to 10
    PostFxParameter<float> anamorphicRatio{0.f};  ///< below 0: taller glow, above 0: wider glow
    PostFxParameter<Color> color{Color::White};
    PostFxParameter<bool> fastMode{false};  ///< fewer samples
    POST_FX(Bloom, intensity, threshold, softKnee, clamp, diffusion, anamorphicRatio, color,
            fastMode)
};

struct Vignette {
    PostFxParameter<Color> color{Color::Black};
    PostFxParameter<Vector2> center{Vector2{0.5f, 0.5f}};
    PostFxParameter<float> intensity{0.f}, smoothness{0.2f};
    PostFxParameter<bool> rounded{false};  ///< a circle, whatever the screen's aspect ratio
    POST_FX(Vignette, color, center, intensity, smoothness, rounded)
};

enum class Tonemapper { None, Neutral, ACES, Custom };
ENUM_NAMES(Tonemapper, None, Neutral, ACES, Custom)

struct ColorGrading {
    /// Points sorted by x, from 0 to 1. Without any, the default curve applies.
    using Curve = PostFxParameter<std::vector<Vector2>>;

    PostFxParameter<Tonemapper> tonemapper{Tonemapper::None};
    PostFxParameter<float> temperature{0.f}, tint{0.f};
    PostFxParameter<Color> colorFilter{Color::White};
    // Percent.
    PostFxParameter<float> mixerRedOutRedIn{100.f}, mixerRedOutGreenIn{0.f}, mixerRedOutBlueIn{0.f},
        mixerGreenOutRedIn{0.f}, mixerGreenOutGreenIn{100.f}, mixerGreenOutBlueIn{0.f},
        mixerBlueOutRedIn{0.f}, mixerBlueOutGreenIn{0.f}, mixerBlueOutBlueIn{100.f};
    PostFxParameter<float> hueShift{0.f};  ///< degrees
    PostFxParameter<float> saturation{0.f}, contrast{0.f};
    PostFxParameter<Vector4> lift{Vector4{1, 1, 1, 0}}, gain{Vector4{1, 1, 1, 0}},
        gamma{Vector4{1, 1, 1, 0}};
    // The custom tone mapper's curve: its dark part (toe) and its bright part (shoulder).
    PostFxParameter<float> toneCurveToeStrength{0.f}, toneCurveToeLength{0.5f},
        toneCurveShoulderStrength{0.f}, toneCurveShoulderLength{0.5f}, toneCurveShoulderAngle{0.f},
        toneCurveGamma{1.f};
    PostFxParameter<float> postExposure{0.f};  ///< stops
    Curve hueVsHueCurve, hueVsSatCurve, satVsSatCurve, lumVsSatCurve, redCurve, greenCurve,
        blueCurve, masterCurve;
    POST_FX(ColorGrading, tonemapper, temperature, tint, colorFilter, mixerRedOutRedIn,
            mixerRedOutGreenIn, mixerRedOutBlueIn, mixerGreenOutRedIn, mixerGreenOutGreenIn,
            mixerGreenOutBlueIn, mixerBlueOutRedIn, mixerBlueOutGreenIn, mixerBlueOutBlueIn,
            hueShift, saturation, contrast, lift, gain, gamma, toneCurveToeStrength,
            toneCurveToeLength, toneCurveShoulderStrength, toneCurveShoulderLength,
            toneCurveShoulderAngle, toneCurveGamma, postExposure, hueVsHueCurve, hueVsSatCurve,
            satVsSatCurve, lumVsSatCurve, redCurve, greenCurve, blueCurve, masterCurve)
};

enum class KernelSize { Small, Medium, Large, VeryLarge };
ENUM_NAMES(KernelSize, Small, Medium, Large, VeryLarge)

/// Blurs what is nearer or further away than the focus.
struct DepthOfField {
    PostFxParameter<float> focusDistance{10.f};  ///< meters
    PostFxParameter<float> aperture{5.6f};       ///< the f-number; lower values blur more
    PostFxParameter<float> focalLength{50.f};    ///< millimeters
    PostFxParameter<KernelSize> kernelSize{KernelSize::Medium};  ///< limits the blur
    POST_FX(DepthOfField, focusDistance, aperture, focalLength, kernelSize)
};

struct LensDistortion {
    PostFxParameter<float> intensity{0.f};  ///< -100 to 100
    PostFxParameter<float> intensityX{1.f}, intensityY{1.f}, centerX{0.f}, centerY{0.f}, scale{1.f};
    POST_FX(LensDistortion, intensity, intensityX, intensityY, centerX, centerY, scale)
};

struct Grain {
    PostFxParameter<bool> colored{true};
    PostFxParameter<float> intensity{0.f}, size{1.f};
    PostFxParameter<float> lumContrib{0.8f};  ///< how much less grain bright areas have
    POST_FX(Grain, colored, intensity, size, lumContrib)
};

struct ChromaticAberration {
    PostFxParameter<float> intensity{0.f};
    PostFxParameter<bool> fastMode{false};  ///< three samples
    POST_FX(ChromaticAberration, intensity, fastMode)
};

/// The settings of all effects, from one profile or blended from several.
struct PostFxSettings {
    Bloom bloom;
    Vignette vignette;
    ColorGrading colorGrading;
    DepthOfField depthOfField;
    LensDistortion lensDistortion;
    Grain grain;
    ChromaticAberration chromaticAberration;
    FIELDS(PostFxSettings, bloom, vignette, colorGrading, depthOfField, lensDistortion, grain,
           chromaticAberration)
    void Blend(const PostFxSettings& from, float t);
};

/// A set of post-processing settings in the content.
class PostProcessProfile : public engine::DataAsset {
public:
    PostFxSettings settings;
    OBJECT_FIELDS(PostProcessProfile, DataAsset, settings)
};

/// Applies its profile to the picture, weighted by `Weight`. Volumes with a higher priority are
/// applied later.
class PostProcessVolume final : public engine::MxGraphicsComponent<PostProcessVolume> {
public:
    engine::Ref<PostProcessProfile> SharedProfile;
    float Weight = 1;
    float Priority = 0;
    OBJECT_FIELDS(PostProcessVolume, Component, SharedProfile, Weight, Priority)

    /// Replaces the shared profile for this volume. Null restores the shared one.
    engine::Ref<PostProcessProfile> Profile;

    const PostProcessProfile* ShownProfile() const {
        return Profile ? Profile.Get() : SharedProfile.Get();
    }
};

/// Applies the effects of volumes to the camera on the same node.
class PostProcessLayer final : public engine::Component {
public:
    int VolumeMask = -1;  ///< a bit for each node layer whose volumes apply
    OBJECT_FIELDS(PostProcessLayer, Component, VolumeMask)

    /// Blends the settings of all volumes into `Settings`.
    void UpdateVolumes();
    PostFxSettings Settings;

private:
    std::vector<const PostProcessVolume*> _volumes;
};

}  // namespace render
