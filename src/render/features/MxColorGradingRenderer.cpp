/*
 * Bakes color grading settings into a lookup table and adds that table to a camera's commands for
 * the scene's shaders. Record asks GetTable, which calls Bake only when the baking shader or the
 * settings differ from the last bake. Bake packs the curves into a small texture and other
 * settings into material properties, then fills a volume by compute or a flat strip by a blit.
 * GetPlatformColorGradingMode makes that choice, and the table's shape, its first contents, the
 * lookup parameters and the global names all have to follow it.
 */
#include "render/features/MxColorGradingRenderer.h"

#include <algorithm>
#include <bit>

#include "engine/device/Device.h"
#include "engine/math/ColorSpace.h"
#include "render/features/HableCurve.h"
#include "render/pipeline/MxShaderIds.h"

namespace render {
namespace {

using engine::Vector3;

/// Interpolates between the curve's points. Beyond the first and last point, the curve is constant.
float ValueAt(const std::vector<Vector2>& curve, float x) {
    // Needs at least one point, sorted by rising x. Because this finds the first point at or
    // beyond `x`, the one before it lies strictly below, so the interval used here has a width
    // even where two points share an x. Points (0, 0) and (0.5, 1) give 0.5 at 0.25.
    const auto next = std::ranges::find_if(curve, [x](Vector2 point) { return point.x >= x; });
    if (next == curve.begin()) return next->y;
    if (next == curve.end()) return curve.back().y;
    const Vector2 before = *(next - 1);
    return engine::Lerp(before.y, next->y, engine::InverseLerp(before.x, next->x, x));
}

/// Returns what a color wheel adds to each channel: its tint, and its offset for all channels.
Vector3 WheelOf(Vector4 wheel) {
    const float mean = std::max((wheel.x + wheel.y + wheel.z) / 3, 0.001f);
    return Vector3{wheel.x, wheel.y, wheel.z} * (1 / mean) + Vector3::One * (wheel.w - 1);
}

/// Returns the linear value of a step in the flat table; `x` is from 0 to 1.
float LogCToLinear(float x) {
    // Steps are evenly spaced in LogC, not in light: 0 gives about -0.004, 0.386036 about 0.171
    // and 1 about 58.9, so 32 steps reach far above white.
    return (std::pow(10.f, (x - 0.386036f) / 0.244161f) - 0.047996f) / 5.555556f;
}

/// Returns channel factors that make colors warmer or colder, and greener or more purple, without
/// changing their luminance.
Vector4 BalanceOf(float temperature, float tint) {
    const float warm = temperature / 100 * 0.3f, purple = tint / 100 * 0.2f;
    const Vector3 balance{1 + warm + purple / 2, 1 - purple, 1 - warm + purple / 2};
    // Dividing by the luminance of the factors keeps white at luminance 1. A temperature of 100
    // without tint gives {1.3, 1, 0.7} with luminance 1.042, hence about {1.247, 0.960, 0.672}.
    const float light = Dot(balance, Vector3{0.2126f, 0.7152f, 0.0722f});
    return {balance.x / light, balance.y / light, balance.z / light, 0};
}

}  // namespace

MxColorGradingRenderer::Mode MxColorGradingRenderer::GetPlatformColorGradingMode() {
    return engine::Device::Current().HasCompute ? Mode::_3D : Mode::_2D;
}

engine::TextureSettings MxColorGradingRenderer::TableSettings() {
    engine::TextureSettings settings{
        .Width = Size, .Height = Size, .Format = engine::TextureFormat::RGBA16F};
    if (GetPlatformColorGradingMode() == Mode::_3D) {
        settings.Shape = engine::TextureShape::Volume;
        settings.Layers = Size;
    } else {
        settings.Width *= Size;
        // Bake draws into the strip, so it must be a render target.
        settings.IsTarget = true;
    }
    return settings;
}

void MxColorGradingRenderer::Record(engine::CameraView& view, engine::Shader* baker,
                                    const ColorGrading& settings) {
    using namespace MxShaderIds;
    const Table table = GetTable(view, baker, settings);
    engine::CommandList& commands = view.Commands;
    const bool isSolid = GetPlatformColorGradingMode() == Mode::_3D;
    commands.AddGlobal(isSolid ? MxEnvColorGradingLut3D : MxEnvColorGradingLut2D, table.Colors);
    commands.AddGlobal(isSolid ? MxEnvColorGradingLut3D_Params : MxEnvColorGradingLut2D_Params,
                       table.Params);
    commands.AddGlobal(MxEnvColorGradingExposure, table.Exposure);
    commands.Add(engine::CommandList::SetKeyword{MxGlobalKeywords::MX_ENV_COLOR_GRADING, true});
}

std::unique_ptr<engine::Texture> MxColorGradingRenderer::MakeIdentity() {
    auto table = std::make_unique<engine::Texture>(TableSettings());
    const bool isSolid = GetPlatformColorGradingMode() == Mode::_3D;
    const auto light = [isSolid](int step) {
        const float share = static_cast<float>(step) / (Size - 1);
        // Each texel holds the very light that is looked up there, so these scales must match
        // GetTable's parameters. The last step is 2 in the volume.
        return isSolid ? share * 2 : LogCToLinear(share);
    };
    for (int b = 0; b < Size; ++b) {
        std::vector<std::uint8_t> pixels;
        for (int i = 0; i < Size * Size; ++i) {
            for (const int step : {i % Size, i / Size, b, 0}) {  // alpha is unused
                const auto half = static_cast<_Float16>(light(step));
                const auto bits = std::bit_cast<std::array<std::uint8_t, 2>>(half);
                pixels.insert(pixels.end(), bits.begin(), bits.end());
            }
        }
        table->SetPixels(isSolid ? 0 : b * Size, 0, Size, Size, std::move(pixels), isSolid ? b : 0);
    }
    return table;
}

MxColorGradingRenderer::Table MxColorGradingRenderer::GetTable(engine::CameraView& view,
                                                               engine::Shader* baker,
                                                               const ColorGrading& settings) {
    // A new shader replaces the material and the table together and bakes even if the settings
    // equal `_baked`, since the new table holds only the identity. Pointers to the former table
    // become invalid here.
    if (baker && (!_baker || _baker->Shader() != baker)) {
        _baker = std::make_unique<engine::Material>(*baker);
        _table = MakeIdentity();  // remains in use if the device can't compile the shader
        _curves = std::make_unique<engine::Texture>(
            engine::TextureSettings{.Width = Samples, .Height = 2});
        Bake(view, settings);
    } else if (baker && settings != _baked) {
        Bake(view, settings);
    }
    if (!baker && !_identity) _identity = MakeIdentity();
    engine::Texture* const colors = (baker ? _table : _identity).get();
    // Exposure isn't baked. It is a number of stops, so 1 doubles the light and -1 halves it.
    const float exposure = baker ? std::exp2(settings.postExposure.value) : 1;
    if (GetPlatformColorGradingMode() == Mode::_2D) {
        // The strip's steps are logarithmic, so exposure can't be folded into a scale and is
        // returned on its own.
        return {colors, {1, 1.f / Size, Size - 1, 0}, exposure};
    }
    // As scale and offset, these map light 0 to the center of the first texel and 2 to that of the
    // last: 2 × 0.484375 + 0.015625 = 31.5 / 32. The scale already includes exposure, so the
    // separate factor is 1.
    return {colors, {exposure * 0.5f * (Size - 1) / Size, 0.5f / Size, 0, 0}, 1};
}

void MxColorGradingRenderer::Bake(engine::CameraView& view, const ColorGrading& settings) {
    _baked = settings;
    std::vector<std::uint8_t> curves;
    SampleCurves(settings, curves);
    _curves->SetPixels(0, 0, Samples, 2, std::move(curves));

    engine::PropertySet& to = _baker->Properties;
    const auto set = [&to](engine::PropertyId id, Vector3 v) {
        to.SetVector(id, {v.x, v.y, v.z, 0});
    };
    const auto mixer = [&set](engine::PropertyId id, float red, float green, float blue) {
        set(id, Vector3{red, green, blue} * 0.01f);
    };
    const ColorGrading& s = settings;
    to.SetVector(MxShaderIds::ColorBalance, BalanceOf(s.temperature.value, s.tint.value));
    to.SetColor(MxShaderIds::ColorFilter, ToLinear(s.colorFilter.value));
    set(MxShaderIds::HueSatCon,
        {s.hueShift.value / 360, s.saturation.value / 100 + 1, s.contrast.value / 100 + 1});
    mixer(MxShaderIds::ChannelMixerRed, s.mixerRedOutRedIn.value, s.mixerRedOutGreenIn.value,
          s.mixerRedOutBlueIn.value);
    mixer(MxShaderIds::ChannelMixerGreen, s.mixerGreenOutRedIn.value, s.mixerGreenOutGreenIn.value,
          s.mixerGreenOutBlueIn.value);
    mixer(MxShaderIds::ChannelMixerBlue, s.mixerBlueOutRedIn.value, s.mixerBlueOutGreenIn.value,
          s.mixerBlueOutBlueIn.value);
    set(MxShaderIds::Lift, WheelOf(s.lift.value) * 0.2f);
    set(MxShaderIds::Gain, Vector3::One + WheelOf(s.gain.value) * 0.8f);
    // The lower limit of 0.05 applied below keeps the inverse positive and at most 20.
    const Vector3 gamma = Vector3::One + WheelOf(s.gamma.value) * 0.8f;
    set(MxShaderIds::InvGamma,
        {1 / std::max(gamma.x, 0.05f), 1 / std::max(gamma.y, 0.05f), 1 / std::max(gamma.z, 0.05f)});
    to.SetTexture(MxShaderIds::Curves, _curves.get());

    if (s.tonemapper.value == Tonemapper::Custom) {
        HableCurve(s.toneCurveToeStrength.value, s.toneCurveToeLength.value,
                   s.toneCurveShoulderStrength.value, s.toneCurveShoulderLength.value,
                   s.toneCurveShoulderAngle.value, s.toneCurveGamma.value)
            .AddTo(to);
    }
    const auto& passes = _baker->Shader()->Passes();  // one for each tone mapper, and the flat one
    if (GetPlatformColorGradingMode() == Mode::_3D) {
        to.SetTexture(MxShaderIds::Output, _table.get());
        // Eight groups per axis fill 32 texels if each group has 4 × 4 × 4 threads, so `Size` has
        // to remain a multiple of 4.
        constexpr int groups = Size / 4;
        // The tone mapper's value is the index of its pass, so the shader must list its passes in
        // the order of the enumeration.
        view.Commands.Add(
            engine::CommandList::Dispatch{_baker.get(),
                                          &passes.at(static_cast<size_t>(s.tonemapper.value)),
                                          {groups, groups, groups}});
        return;
    }
    // The material is kept between bakes, so each keyword is also switched off when its tone
    // mapper isn't chosen.
    for (const auto& [mapper, keyword] : {std::pair{Tonemapper::Neutral, "TONEMAPPING_NEUTRAL"},
                                          {Tonemapper::ACES, "TONEMAPPING_ACES"},
                                          {Tonemapper::Custom, "TONEMAPPING_CUSTOM"}}) {
        _baker->SetKeyword(engine::ToPropertyId(keyword), mapper == s.tonemapper.value);
    }
    view.SetTarget(*_table);
    view.Blit(nullptr, *_baker, passes.back());
}

void MxColorGradingRenderer::SampleCurves(const ColorGrading& settings,
                                          std::vector<std::uint8_t>& pixels) {
    const ColorGrading::Curve* const curves[] = {&settings.hueVsHueCurve, &settings.hueVsSatCurve,
                                                 &settings.satVsSatCurve, &settings.lumVsSatCurve,
                                                 &settings.redCurve,      &settings.greenCurve,
                                                 &settings.blueCurve,     &settings.masterCurve};
    pixels.clear();
    for (int i = 0; i < 2 * Samples; ++i) {
        const float x = static_cast<float>(i % Samples) / Samples;
        const bool isColor = i >= Samples;
        for (int channel = 0; channel < 4; ++channel) {
            const ColorGrading::Curve& curve = *curves[channel + 4 * isColor];
            // Without a given curve, a color channel maps to itself and the other curves stay flat
            // at 0.5, stored as 128.
            const float usual = isColor ? x : 0.5f;
            // ValueAt needs a point, so an empty curve counts as not given.
            const bool isGiven = curve.overrideState && !curve.value.empty();
            const float value = engine::Clamp01(isGiven ? ValueAt(curve.value, x) : usual);
            pixels.push_back(static_cast<std::uint8_t>(std::nearbyint(value * 255)));
        }
    }
}

}  // namespace render
