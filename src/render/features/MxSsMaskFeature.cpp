/*
 * Draws the renderers of up to four fighter layers into an offscreen texture, and hands it to
 * shaders as a global together with its settings. `AddRenderPasses` queues the one pass, whose
 * `Execute` decides for each view whether there is something to draw. If so, it collects the
 * renderers of each layer, fits the texture to the view and the config, and records the draws
 * layer by layer. The keyword and the last three globals are set in either case, so that shaders
 * don't keep the state of an earlier frame.
 */
#include "render/features/MxSsMaskFeature.h"

#include <algorithm>

#include "engine/graphics/QualitySettings.h"
#include "render/characters/MxCharacterLayerResolver.h"
#include "render/pipeline/MxShaderIds.h"
#include "render/prewarm/MxShaderPrewarmRegistry.h"

namespace render {

using engine::CommandList;

namespace {

constexpr int LeastShaderLod = 600;

}  // namespace

void MxSsMaskFeature::AddRenderPasses(engine::CameraView&,
                                      std::vector<engine::ScenePass*>& passes) {
    passes.push_back(&_pass);
}

MxSsMaskFeature::Pass::Pass(MxSsMaskFeature& owner)
    : ScenePass("Ss Mask", engine::PassEvent::BeforeShadows), _owner(owner) {}

void MxSsMaskFeature::Pass::Execute(engine::CameraView& view) {
    using namespace MxShaderIds;
    const MxSsMaskConfig& config = MxRenderingConfig::Instance.ssMask;
    const MxScriptableRendererData& data = *_owner.scriptableRendererData;
    const bool isScene = data.MxCameraType == MxCameraType::GameSceneBase ||
                         data.MxCameraType == MxCameraType::SceneView;
    // The order of the conditions matters. `UpdateLayers` comes last, so the lists are collected
    // only if all else allows drawing. When an earlier condition fails, `_configs` keeps the
    // pointers of a previous call, but then nothing below reads them.
    const bool isDrawn = config.enabled && isScene && data.Resources &&
                         engine::QualitySettings::Current().MaximumShaderLod >= LeastShaderLod &&
                         UpdateLayers();
    CommandList& commands = view.Commands;
    commands.Add(CommandList::SetKeyword{MxGlobalKeywords::MX_SS_MASK, isDrawn});
    if (isDrawn) {
        const MxGpuCounterScope time(MxPassId::ScreenSpaceMask, commands);
        // The draws are given plain pointers to these materials, so members hold the references
        // beyond the end of this call.
        _cullBack = data.Resources->SsMaskMaterialCullBack;
        _cullOff = data.Resources->SsMaskMaterialCullOff;
        // Must come before `SetTarget`, since `_mask` is null until the first call and may be
        // replaced by a later one.
        PrepareMask(view);
        view.SetTarget(*_mask);
        commands.Add(CommandList::Clear{Color::Clear, false});
        for (size_t i = 0; i < _configs.size(); ++i) {
            if (!_configs[i].empty()) {
                DrawLayer(view, _configs[i], MxRenderingLayerMask::FighterLayerIndices[i]);
            }
        }
    }
    // `_mask` can still hold the picture of an earlier frame when nothing is drawn, so null is
    // passed in its place.
    commands.AddGlobal(SsMask, isDrawn ? _mask.get() : nullptr);
    commands.AddGlobal(OutlineGlowBlendTexels, config.blendTexels);
    // The factor by which the mask is smaller than the view. A detail level of 2 gives 4, and a
    // negative one gives 1, which matches the shift in `PrepareMask`.
    commands.AddGlobal(OutlineGlowDownsamplePadding,
                       static_cast<float>(1 << std::max(config.detailLevel, 0)));
}

// Refreshes the lists of all layers instead of returning at the first that has renderers.
// Otherwise the later lists would keep pointers from a previous frame, and `Execute` would draw
// them.
bool MxSsMaskFeature::Pass::UpdateLayers() {
    bool hasAny = false;
    for (size_t i = 0; i < _configs.size(); ++i) {
        const MxRenderingLayerIndex layer = MxRenderingLayerMask::FighterLayerIndices[i];
        // This replaces the previous list, so it has to happen before the registry is handed the
        // same list.
        _configs[i] = MxCharacterLayerResolver::GetSsMaskRenderers(layer);
        MxShaderPrewarmRegistry::Instance().CollectEffectConfigsForLayer(layer, _configs[i]);
        hasAny |= !_configs[i].empty();
    }
    return hasAny;
}

// Keeps the existing texture while size, sample count and format still match, so a changed config
// takes effect at the next draw.
void MxSsMaskFeature::Pass::PrepareMask(const engine::CameraView& view) {
    const MxSsMaskConfig& config = MxRenderingConfig::Instance.ssMask;
    const auto smaller = [&](int size) {
        // At level 1, 1920 becomes 960. A small view could be shifted down to 0, as in 1 >> 2, so
        // the result is at least 1.
        return std::max(size >> std::max(config.detailLevel, 0), 1);
    };
    const int width = smaller(view.Width), height = smaller(view.Height);
    // Levels 0 to 3 give 1, 2, 4 and 8 samples, and others are clamped to that range.
    const int samples = 1 << std::clamp(config.msaaLevel, 0, 3);
    if (_mask && _mask->Width() == width && _mask->Height() == height &&
        _mask->Settings().Samples == samples &&
        _mask->Settings().Format == config.requestedFormat) {
        return;
    }
    _mask =
        std::make_unique<engine::Texture>(engine::TextureSettings{.Width = width,
                                                                  .Height = height,
                                                                  .Format = config.requestedFormat,
                                                                  .IsTarget = true,
                                                                  .Samples = samples});
    _mask->SetName("MxSsMaskFeature");
}

void MxSsMaskFeature::Pass::DrawLayer(engine::CameraView& view, const Configs& configs,
                                      MxRenderingLayerIndex layer) const {
    using namespace MxShaderIds;
    const auto glow = MxCharacterLayerResolver::GetCoalescedOutlineGlow(layer);
    const Vector3 offset = glow.worldSpaceOffset;
    CommandList& commands = view.Commands;
    // These globals are shared by the layers and overwritten by each call, so they must be
    // recorded before the draws of their own layer.
    commands.AddGlobal(CharacterSide, MxRenderingLayerMask::IsRightSide(layer) ? -1.f : 1.f);
    commands.AddGlobal(SsMaskRadiusSs, glow.screenSpaceRadius);
    commands.AddGlobal(SsMaskRadiusWs, glow.worldSpaceRadius);
    commands.AddGlobal(SsMaskOffsetWs, Vector4{offset.x, offset.y, offset.z, 0});
    commands.AddGlobal(FighterLayerChannelMask,
                       MxRenderingLayerMask::GetFighterLayerChannelMask(layer));
    for (MxCharacterEffectRendererConfig* const config : configs) {
        engine::Renderer* const renderer = config->effectRenderer.Get();
        const engine::Mesh* mesh = nullptr;
        if (!renderer || !MxValkMesh::TryGetMesh(*renderer, mesh)) continue;
        renderer->Prepare();
        const auto& cullModes = config->GetCullModes();
        // A part needs both a cull mode and a submesh. With 3 modes and 2 submeshes, parts 0 and 1
        // are drawn.
        for (size_t part = 0; part < std::min(cullModes.size(), mesh->SubMeshes.size()); ++part) {
            const engine::Material* const look =
                (cullModes[part] == MxValkMesh::CullMode::Back ? _cullBack : _cullOff).Get();
            const engine::ShaderPass* const pass =
                look && look->Shader()
                    ? look->Shader()->FindPass(MxShaderTagIds::LightMode, "ScreenSpaceMask")
                    : nullptr;
            if (!pass) continue;
            commands.Add(CommandList::Draw{.Mesh = mesh,
                                           .SubMesh = static_cast<int>(part),
                                           .Material = look,
                                           .Pass = pass,
                                           .ObjectToWorld = renderer->Place(),
                                           .Overrides = nullptr,  // the width is set above
                                           .MoreOverrides = &renderer->PropertyBlock()});
        }
    }
}

}  // namespace render
