/*
 * Applies post-processing to a camera's picture: depth of field first, then one final pass that
 * combines the other effects, with bloom prepared in a chain of smaller textures. Execute updates
 * the layer's settings, gates them and records the commands. Depth of field and the final pass
 * each read the current color texture, draw into the next one and then take it as current, so
 * their order decides what each of them sees. Shader values and keywords are global, and have to
 * be recorded before the blit that reads them.
 */
#include "render/features/MxBuiltinPostProcessFeature.h"

#include <algorithm>
#include <cmath>

#include "base/Exception.h"
#include "engine/core/World.h"
#include "engine/graphics/QualitySettings.h"
#include "engine/math/ColorSpace.h"
#include "render/metrics/MxGpuCounters.h"
#include "render/prewarm/MxShaderPrewarmPhase.h"

namespace render {
namespace {

using engine::ToPropertyId;

// Searches the passes in order and returns a reference into the shader, so the result must not
// outlive it. A missing name throws instead of drawing with a wrong pass.
const engine::ShaderPass& PassNamed(const engine::Material& material, std::string_view name) {
    for (const engine::ShaderPass& pass : material.Shader()->Passes()) {
        if (pass.Name == name) return pass;
    }
    throw base::ArgumentError("The post-processing shader has no pass " + std::string(name));
}

bool HasAny(const PostFxSettings& s) {
    return s.bloom.active || s.vignette.active || s.colorGrading.active || s.depthOfField.active ||
           s.lensDistortion.active || s.grain.active || s.chromaticAberration.active;
}

}  // namespace

// Changes the settings in place and only ever turns effects off. With `bloomCheap`, each call
// lowers the diffusion by another 1, so call it once on fresh settings.
void MxBuiltinPostProcessFeature::Gate(PostFxSettings& settings, const MxRenderingConfig& config,
                                       int shaderLod) {
    const auto allow = [&config](auto& effect, MxPostFxFlags flag) {
        effect.active = effect.active && MxBits::Any(config.postFxFlags, flag);
    };
    Bloom& bloom = settings.bloom;
    allow(bloom, MxPostFxFlags::Bloom);
    bloom.active = bloom.active && shaderLod >= config.bloomMinLod;
    bloom.fastMode.Override(true);
    if (bloom.active && config.bloomCheap) {
        bloom.anamorphicRatio.Override(0);
        // One less diffusion means one halving step fewer in DrawBloom, as long as its limits
        // aren't reached. A diffusion of 7 becomes 6, and values below 2 end at 1.
        bloom.diffusion.Override(std::max(bloom.diffusion.value - 1, 1.f));
    }
    allow(settings.vignette, MxPostFxFlags::Vignette);
    allow(settings.colorGrading, MxPostFxFlags::ColorGrading);
    allow(settings.depthOfField, MxPostFxFlags::DoF);
    allow(settings.lensDistortion, MxPostFxFlags::LensDistortion);
    allow(settings.grain, MxPostFxFlags::Grain);
    allow(settings.chromaticAberration, MxPostFxFlags::CromaticAb);
    settings.chromaticAberration.fastMode.Override(true);
}

MxBuiltinPostProcessFeature::Pass::Pass(MxBuiltinPostProcessFeature& owner)
    : ScenePass("Mx Post Process", engine::PassEvent::AfterPostProcessing), _owner(owner) {}

void MxBuiltinPostProcessFeature::AddRenderPasses(engine::CameraView& view,
                                                  std::vector<engine::ScenePass*>& passes) {
    const MxCameraType type = scriptableRendererData->MxCameraType;
    if (type != MxCameraType::GameSceneBase && type != MxCameraType::SceneView) return;
    // The effects read the camera's color texture, so a view without one gets no pass.
    if (view.Color()) passes.push_back(&_pass);
}

void MxBuiltinPostProcessFeature::Pass::Execute(engine::CameraView& view) {
    const auto& resources = _owner.scriptableRendererData->Resources;
    const MxRenderingConfig& config = MxRenderingConfig::Instance;
    auto* const layer = view.Camera.SceneNode().GetComponent<PostProcessLayer>();
    if (!layer || !layer->IsRunning() || config.postFxFlags == MxPostFxFlags::None || !resources) {
        return;
    }
    _material = resources->PostProcessMaterial;
    if (!_material || !_material->Shader()) return;
    // Gate has to follow the volume update, because it limits the values that the layer now holds.
    // Only then does HasAny tell whether anything is left to draw.
    layer->UpdateVolumes();
    PostFxSettings& settings = layer->Settings;
    Gate(settings, config, engine::QualitySettings::Current().MaximumShaderLod);
    if (!HasAny(settings)) return;

    const MxGpuCounterScope counter(MxPassId::PostProcessing, view.Commands);
    // This replaces the current color texture, so bloom and the final pass work on the blurred
    // picture.
    if (settings.depthOfField.active) DrawDepthOfField(view, settings.depthOfField);
    if (MxShaderPrewarmPhase::State() == MxShaderPrewarmPhaseState::Active) {
        // Special moves add these effects. Draw them once while the fight loads, because they need
        // another shader program.
        PostFxSettings special = settings;
        // Works on a copy, so the settings for the regular draw below stay as they are.
        special.lensDistortion.active = special.chromaticAberration.active = true;
        // SetFinal skips an effect whose intensity is 0, so being active isn't enough to select
        // the keywords.
        special.lensDistortion.intensity.Override(1);
        special.chromaticAberration.intensity.Override(1);
        DrawFinal(view, special);
    }
    DrawFinal(view, settings);
}

void MxBuiltinPostProcessFeature::Pass::DrawFinal(engine::CameraView& view,
                                                  const PostFxSettings& settings) {
    _keywords.clear();
    // Comes before the target is set, because bloom records draws into its own textures and would
    // leave the last of them as the target.
    SetFinal(view, settings);
    const auto switchTo = [&](bool on) {
        for (const engine::PropertyId keyword : _keywords) {
            view.Commands.Add(engine::CommandList::SetKeyword{keyword, on});
        }
    };
    switchTo(true);
    view.SetTarget(*view.NextColor());
    view.Blit(view.Color(), *_material, PassNamed(*_material, "Final"));
    // Keywords stay on for later commands, so they are switched off right after the blit.
    // Otherwise an effect could leak into the next draw.
    switchTo(false);
    view.TakeNextColor();
}

void MxBuiltinPostProcessFeature::Pass::DrawDepthOfField(engine::CameraView& view,
                                                         const DepthOfField& lens) {
    static const engine::PropertyId depths = ToPropertyId("_CameraDepths"),
                                    focus = ToPropertyId("_FocusSettings");
    const engine::Texture& color = *view.Color();
    // The camera's two color textures share one depth buffer, which belongs to one of them.
    const engine::Texture* const of = color.Settings().DepthOf ? color.Settings().DepthOf : &color;
    // The depth texture is tied to the texture that owns the depth buffer. It is made again when
    // that owner or its size changes, and kept when only the two color textures trade places.
    if (!_depths || _depths->Settings().DepthOf != of || _depths->Width() != of->Width() ||
        _depths->Height() != of->Height()) {
        _depths = std::make_unique<engine::Texture>(
            engine::TextureSettings{.Width = of->Width(),
                                    .Height = of->Height(),
                                    .Format = engine::TextureFormat::Depth24,
                                    .IsTarget = true,
                                    .DepthOf = of});
    }
    constexpr float FilmHeight = 0.024f;
    // Converts millimetres to metres, the unit of the other lengths here.
    const float length = std::max(lens.focalLength.value, 1.f) / 1000;
    // Keeps the focus at least 5 cm beyond the focal length, so the divisor below stays above 0.
    const float distance = std::max(lens.focusDistance.value, length + 0.05f);
    // The blur of a very distant point, relative to the picture's height.
    const float far =
        length * length / (std::max(lens.aperture.value, 0.1f) * (distance - length) * FilmHeight);
    // The largest blur is given in pixels of a picture 1080 high, then made relative. A kernel
    // size value of 2 gives 14 / 1080, about 0.013.
    const float most = (4 * static_cast<float>(lens.kernelSize.value) + 6) / 1080;
    view.Commands.AddGlobal(depths, _depths.get());
    view.Commands.AddGlobal(
        focus, Vector4{distance, far / 2, most,
                       static_cast<float>(view.Height) / static_cast<float>(view.Width)});
    view.SetTarget(*view.NextColor());
    view.Blit(view.Color(), *_material, PassNamed(*_material, "DepthOfField"));
    view.TakeNextColor();
}

engine::Texture* MxBuiltinPostProcessFeature::Pass::DrawBloom(engine::CameraView& view,
                                                              const Bloom& bloom) {
    static const engine::PropertyId threshold = ToPropertyId("_BloomThreshold"),
                                    reach = ToPropertyId("_BloomSettings");
    // Each step halves the texture's size. The diffusion determines the number of steps.
    const float ratio = std::clamp(bloom.anamorphicRatio.value, -1.f, 1.f);
    // Halves both sides at ratio 0. A positive ratio narrows the width further and a negative one
    // the height: at 1 the width is divided by 4 and the height by 2. No side falls below 1 pixel.
    const auto narrowed = [](int pixels, float by) {
        return std::max(static_cast<int>(static_cast<float>(pixels) / (2 + 2 * std::max(by, 0.f))),
                        1);
    };
    int width = narrowed(view.Color()->Width(), ratio);
    int height = narrowed(view.Color()->Height(), -ratio);
    // At 1920x1080 with ratio 0 and diffusion 7, the longer side is 960, so the size is 9.91 + 7 -
    // 10 = 6.91. That makes 6 steps.
    const float size = std::log2(static_cast<float>(std::max(width, height))) +
                       std::clamp(bloom.diffusion.value, 1.f, 10.f) - 10;
    const int count = std::clamp(static_cast<int>(size), 1, 8);
    _steps.resize(static_cast<size_t>(count));
    // Textures are kept between draws and replaced only if their size differs. Each step has half
    // the size of the one before.
    for (auto& step : _steps) {
        if (!step || step->Width() != width || step->Height() != height) {
            step = std::make_unique<engine::Texture>(
                engine::TextureSettings{.Width = width,
                                        .Height = height,
                                        .Format = engine::TextureFormat::RGBA16F,
                                        .IsTarget = true});
        }
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
    }
    const float from = engine::ToLinear(bloom.threshold.value);
    // The small addition keeps the knee above 0 even when the threshold or `softKnee` is 0.
    view.Commands.AddGlobal(
        threshold, Vector4{from, from * bloom.softKnee.value + 1e-5f, bloom.clamp.value, 0});
    // Passes on the fraction that the whole number of steps drops, as a value from 1 to 2. A size
    // of 6.91 gives 1.91.
    view.Commands.AddGlobal(
        reach, Vector4{1 + size - std::floor(size), bloom.fastMode.value ? 1.f : 0.f, 0, 0});
    view.SetTarget(*_steps.front());
    view.Blit(view.Color(), *_material, PassNamed(*_material, "BloomPrefilter"));
    for (size_t i = 1; i < _steps.size(); ++i) {
        view.SetTarget(*_steps[i]);
        view.Blit(_steps[i - 1].get(), *_material, PassNamed(*_material, "BloomDown"));
    }
    // Goes back from the second smallest texture to the largest, so the result ends up in the
    // front one. With 6 steps, i runs from 4 to 0; with a single step the loop does nothing.
    for (size_t i = _steps.size() - 1; i-- > 0;) {
        view.SetTarget(*_steps[i]);
        view.Blit(_steps[i + 1].get(), *_material, PassNamed(*_material, "BloomUp"));
    }
    return _steps.front().get();
}

// Expects `Resources` to be set, which Execute has checked. An effect without visible strength
// adds no keyword, so the final pass runs without its code.
void MxBuiltinPostProcessFeature::Pass::SetFinal(engine::CameraView& view,
                                                 const PostFxSettings& settings) {
    engine::CommandList& commands = view.Commands;
    // The names bind by position, so they must follow the order of the fields in PostFxSettings.
    const auto& [bloom, vignette, grading, focus, lens, grain, aberration] = settings;
    const auto use = [this](const char* keyword) { _keywords.push_back(ToPropertyId(keyword)); };
    const auto set = [&commands](const char* name, const auto& value) {
        commands.AddGlobal(ToPropertyId(name), value);
    };
    if (bloom.active && bloom.intensity.value > 0) {
        use("BLOOM");
        set("_BloomTex", DrawBloom(view, bloom));
        // DrawBloom has just set the number of steps, so it must run first. Dividing by it keeps
        // the brightness from growing with the length of the chain: intensity 3 over 6 steps gives
        // 0.5.
        const Color color = ToLinear(bloom.color.value) *
                            (bloom.intensity.value / static_cast<float>(_steps.size()));
        set("_BloomColor", Vector4{color.r, color.g, color.b, 1});
    }
    if (vignette.active && vignette.intensity.value > 0) {
        use("VIGNETTE");
        set("_VignetteSettings",
            Vector4{vignette.intensity.value, std::max(vignette.smoothness.value, 0.01f),
                    vignette.rounded.value ? 1.f : 0.f,
                    static_cast<float>(view.Width) / static_cast<float>(view.Height)});
        set("_VignetteCenter", Vector4{vignette.center.value.x, vignette.center.value.y, 0, 0});
        const Color edge = ToLinear(vignette.color.value);
        set("_VignetteColor", Vector4{edge.r, edge.g, edge.b, 1});
    }
    // The intensity is a percentage, so 50 bends by 0.5. Negative values bend the other way, which
    // is why only 0 is skipped.
    if (const float bend = lens.intensity.value / 100; lens.active && bend != 0) {
        use("LENS");
        set("_LensShift", Vector4{lens.centerX.value / 2, lens.centerY.value / 2,
                                  bend * lens.intensityX.value, bend * lens.intensityY.value});
        set("_LensScale", 1 / std::max(lens.scale.value, 0.01f));
    }
    if (aberration.active && aberration.intensity.value > 0) {
        use("ABERRATION");
        set("_Aberration", Vector4{aberration.intensity.value * 0.05f,
                                   aberration.fastMode.value ? 1.f : 0.f, 0, 0});
    }
    if (grain.active && grain.intensity.value > 0) {
        use("GRAIN");
        set("_GrainSettings", Vector4{grain.intensity.value, std::max(grain.size.value, 0.3f),
                                      grain.lumContrib.value, grain.colored.value ? 1.f : 0.f});
        // The remainder keeps the offsets small enough for exact floats, and the grain moves in a
        // cycle of 61 frames. Frame 100 gives 39, and so the offsets 663 and 1131.
        const auto frame = static_cast<float>(engine::Time().frame % 61);
        set("_GrainMoment", Vector4{frame * 17, frame * 29, 0, 0});
    }
    engine::Shader* const baker =
        _owner.scriptableRendererData->Resources->ColorGradingShader.Get();
    // The table needs its own shader. Without it, the picture is drawn ungraded and the other
    // effects still apply.
    if (grading.active && baker) {
        use("GRADING");
        const MxColorGradingRenderer::Table table = _grading.GetTable(view, baker, grading);
        set("_GradingTable", table.Colors);
        set("_GradingParams", table.Params);
        set("_GradingExposure", table.Exposure);
    }
}

}  // namespace render
