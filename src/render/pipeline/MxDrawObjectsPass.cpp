/*
 * Draws one camera's opaque and transparent objects, split into rendering layers. Execute sets the
 * viewport and picks DrawScene or DrawOther by camera type. BeginLayer stores the pass and the
 * layer type that later DrawList calls read, so a DrawList belongs to the latest BeginLayer. In a
 * scene, opaque fighters go from the highest priority down and transparent ones from the lowest
 * up, with stencil references derived from the priority.
 */
#include "render/pipeline/MxDrawObjectsPass.h"

#include "render/metrics/MxGpuCounters.h"
#include "render/pipeline/MxOverlayPass.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

using engine::CameraView, engine::CompareFunction, engine::PropertyId, engine::StencilOp,
    engine::StencilState, engine::ToPropertyId;
using enum MxRenderingPriorityOffset;

namespace {

struct Tags {
    std::vector<PropertyId> High, HighNoOutline, Low;

    Tags() {
        const auto standard = engine::DrawObjectsPass::DefaultTags();
        HighNoOutline.assign(standard.begin(), standard.end());
        // Copied before the outline tag is added, so that the two lists differ in OutlineMesh
        // alone. Low lacks the standard tags, since a layer draws both a High and a Low list and
        // would otherwise draw standard passes twice.
        High = HighNoOutline;
        High.push_back(ToPropertyId("OutlineMesh"));
        for (const char* const level : {"0", "1", "2", "3"}) {
            const PropertyId high = ToPropertyId(std::string("UniversalForwardHigh") + level);
            High.push_back(high);
            HighNoOutline.push_back(high);
            Low.push_back(ToPropertyId(std::string("UniversalForwardLow") + level));
        }
    }
    // Built on first use and kept until the program ends, so spans of these lists stay valid.
    static const Tags& All() {
        static const Tags tags;
        return tags;
    }
};

// Four bits are enough, as the largest reference is 2 * 5 + 1 = 11, for High in PriorityHighest.
// DrawList fills in the reference.
StencilState Stencil(CompareFunction compare, StencilOp pass) {
    return {.ReadMask = 15, .WriteMask = 15, .Compare = compare, .Pass = pass};
}

}  // namespace

MxDrawObjectsPass::MxDrawObjectsPass(MxScriptableRendererData& data, bool isOpaque)
    : DrawObjectsPass(isOpaque), _data(data) {}

void MxDrawObjectsPass::Execute(CameraView& view) {
    if (ViewportScale < 1) {
        // Rounds down but keeps at least one pixel: 1080 * 0.0005 = 0.54 would give 0 and becomes
        // 1.
        const auto scaled = [](int pixels) {
            return std::max(1.f, std::floor(static_cast<float>(pixels) * ViewportScale));
        };
        view.Commands.Add(
            engine::CommandList::SetViewport{{0, 0, scaled(view.Width), scaled(view.Height)}});
    }
    const bool isScene = _data.MxCameraType == MxCameraType::GameSceneBase ||
                         _data.MxCameraType == MxCameraType::SceneView;
    const MxGpuCounterScope time(isScene ? MxPassId::OnscreenObjects : MxPassId::Count,
                                 view.Commands);
    isScene ? DrawScene(view) : DrawOther(view);
}

bool MxDrawObjectsPass::BeginLayer(CameraView& view, MxDrawPassId pass) {
    using Type = MxRenderingLayerType;
    _pass = pass;
    // Prioritized is indexed by the pass number, so the two passes that come after PriorityHighest
    // have to be sorted out first.
    const Type type = pass == MxDrawPassId::Default ? Type::Default
                      : pass == MxDrawPassId::AbilityBackground
                          ? Type::AbilityBackground
                          : MxRenderingLayerMask::Prioritized[static_cast<size_t>(pass)];
    MxRenderingLayerIndex highest;
    _type = type;
    // On false, _pass and _type have changed but the layer's constants haven't been set, so the
    // caller must skip the layer's draws.
    if (!MxRenderingLayerMask::TryGetHighestBitId(type, highest)) return false;
    BeginLayer(view, type, highest, pass == MxDrawPassId::Default);
    return true;
}

void MxDrawObjectsPass::BeginLayer(CameraView& view, MxRenderingLayerType type,
                                   MxRenderingLayerIndex highest, bool isScene) {
    _type = type;
    if (_data.SetRenderingLayerConstants) {
        _data.SetRenderingLayerConstants(view.Commands, highest, isScene);
    }
}

void MxDrawObjectsPass::DrawList(CameraView& view, std::span<const PropertyId> tags,
                                 MxRenderingPriorityOffset offset,
                                 std::optional<StencilState> stencil) const {
    // Low is 0 and High is 1, so each priority owns two neighboring values: Priority4 has 8 and 9,
    // Priority2 has 4 and 5. Without a stencil state, the offset has no effect.
    if (stencil) stencil->Reference = static_cast<int>(offset) + 2 * static_cast<int>(_pass);
    engine::RenderList list = List(tags);
    list.RenderingLayers = Bits(_type);
    list.Stencil = stencil;
    view.Draw(list);
}

void MxDrawOpaqueObjectsPass::DrawOther(CameraView& view) {
    const MxRendererWorldManager& world = _data.WorldManager;
    // Either flag is enough. All layers then go into one list without stencil, so priorities play
    // no part.
    if (!world.Has(MxPipelineFlags::OpaqueScene | MxPipelineFlags::OpaqueOffscreen)) return;
    BeginLayer(view, MxRenderingLayerType::All, MxRenderingLayerIndex::Count, true);
    DrawList(view, DefaultTags(), High);
}

void MxDrawOpaqueObjectsPass::DrawScene(CameraView& view) {
    const MxRendererWorldManager& world = _data.WorldManager;
    if (world.Has(MxPipelineFlags::OpaqueScene) && BeginLayer(view, MxDrawPassId::Default)) {
        DrawList(view, DefaultTags(), High);
    }
    if (!world.Has(MxPipelineFlags::OpaqueCharacters)) return;
    if (BeginLayer(view, MxDrawPassId::AbilityBackground)) DrawList(view, DefaultTags(), High);
    const Tags& tags = Tags::All();
    const auto& high =
        MxRenderingConfig::Instance.skipPencilOutlines ? tags.HighNoOutline : tags.High;
    // A pixel passes if the reference is at least the stored value. As the highest priority is
    // drawn first, its 9 keeps out a later 5 at the same pixel.
    const StencilState stencil = Stencil(CompareFunction::GEqual, StencilOp::Replace);
    for (int pass = static_cast<int>(MxDrawPassId::PriorityHighest); pass >= 0; --pass) {
        if (!BeginLayer(view, static_cast<MxDrawPassId>(pass))) continue;
        DrawList(view, high, High, stencil);
        DrawList(view, tags.Low, Low, stencil);
    }
}

void MxDrawTransparentObjectsPass::DrawOther(CameraView& view) {
    const MxRendererWorldManager& world = _data.WorldManager;
    if (!world.Has(MxPipelineFlags::TransparentScene | MxPipelineFlags::TransparentOffscreen)) {
        return;
    }
    BeginLayer(view, MxRenderingLayerType::All, MxRenderingLayerIndex::Count, true);
    DrawList(view, DefaultTags(), Count);
}

void MxDrawTransparentObjectsPass::DrawScene(CameraView& view) {
    const MxRendererWorldManager& world = _data.WorldManager;
    if (world.Has(MxPipelineFlags::TransparentScene) && BeginLayer(view, MxDrawPassId::Default)) {
        DrawList(view, DefaultTags(), High);
    }
    if (!world.Has(MxPipelineFlags::TransparentCharacters)) return;
    if (BeginLayer(view, MxDrawPassId::AbilityBackground)) DrawList(view, DefaultTags(), High);
    const Tags& tags = Tags::All();
    // The reverse of the opaque order, so that fighters with a higher priority are blended over
    // the others.
    for (int pass = 0; pass <= static_cast<int>(MxDrawPassId::PriorityHighest); ++pass) {
        if (!BeginLayer(view, static_cast<MxDrawPassId>(pass))) continue;
        // Greater with Replace lets a layer's Low objects cover a pixel at most once: after the
        // first has written 4, the next 4 fails. High objects pass on equal values and leave the
        // stencil as it is, so several of them can overlap.
        DrawList(view, tags.Low, Low, Stencil(CompareFunction::Greater, StencilOp::Replace));
        DrawList(view, tags.HighNoOutline, High, Stencil(CompareFunction::GEqual, StencilOp::Keep));
    }
}

void MxOverlayPass::Execute(CameraView& view) {
    static const std::array tags{ToPropertyId("Overlay")};
    view.Draw({.Tags = tags,
               .LastQueue = engine::LastOpaqueQueue,
               .RenderingLayers = Bits(MxRenderingLayerMask::FighterAndEffectsLayers)});
}

}  // namespace render
