#include "render/prewarm/MxShaderPrewarmTemplateStage.h"

#include <numeric>

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "render/pipeline/MxValkMesh.h"
#include "render/prewarm/MxShaderPrewarmLog.h"
#include "render/prewarm/MxShaderPrewarmPerf.h"
#include "render/prewarm/MxShaderPrewarmStateDump.h"

namespace render {

using base::CompositeFormat, engine::Node;

namespace {

/// Draws the mesh of another renderer with its own materials, or a square if that renderer has no
/// mesh at the moment.
class StandIn final : public engine::Renderer {
public:
    engine::Ref<engine::Renderer> Source;
    // Comes from the key, whose value may differ from what the source itself reports.
    bool Mirrored = false;

    const engine::Mesh* ShownMesh() const override {
        static const std::unique_ptr<engine::Mesh> square = engine::Mesh::Quad();
        // Skinned renderers that haven't been animated yet don't show a mesh, but they have one.
        const engine::Mesh* mesh = nullptr;
        // Asks MxValkMesh first and the source second. If neither has a mesh, or the source is
        // gone, the square is returned, so there is still something to draw with the materials.
        if (Source && !MxValkMesh::TryGetMesh(*Source, mesh)) mesh = Source->ShownMesh();
        return mesh ? mesh : square.get();
    }
    void Prepare() override {
        if (!Source) return;
        // The source goes first, so that the block read from it next includes whatever its own
        // preparation puts there.
        Source->Prepare();
        SetPropertyBlock(Source->PropertyBlock());
    }
    bool IsMirrored() const override { return Mirrored; }
};

}  // namespace

MxShaderPrewarmTemplateStage::~MxShaderPrewarmTemplateStage() {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.TemplateStage.Destroy");
    // There is no stage if Build wasn't called or got an empty list.
    if (_stage) engine::DestroyNow(*_stage);
}

int MxShaderPrewarmTemplateStage::Build(const Templates& templates) {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.TemplateStage.Build");
    const base::Ticks begin = base::Clock::Uptime();
    if (templates.empty()) return 0;
    _stage = Node::Create("MxShaderPrewarmTemplateStage");
    for (const auto& [key, source] : templates) {
        // A failure doesn't stop the other templates. A kind that fails for the first time starts
        // at zero in the map.
        if (!BuildOne(key, source)) ++_shortfall[key.Kind];
    }
    _milliseconds =
        std::chrono::duration<double, std::milli>(base::Clock::Uptime() - begin).count();
    return TemplateCount();
}

bool MxShaderPrewarmTemplateStage::BuildOne(const MxShaderPrewarmTemplateKey& key,
                                            const MxShaderPrewarmTemplateSource& source) {
    if (!source.Renderer) {
        engine::Log::Warning(CompositeFormat(
            "ShaderPrewarm: template source destroyed before staging [{0}]", key.ToString()));
        return false;
    }
    const engine::Renderer& shown = *source.Renderer;
    const Node& node = shown.SceneNode();
    // A declared set wins over the source's own materials even if it is empty, in which case the
    // check below rejects it.
    const MxMaterials& materials = source.Materials ? *source.Materials : shown.SharedMaterials;
    // One usable material is enough: {null, A} passes, while {null, null} and an empty list are
    // refused.
    if (std::ranges::none_of(materials, [](const auto& material) { return bool(material); })) {
        engine::Log::Warning(CompositeFormat(
            source.Materials
                ? "ShaderPrewarm: declared material set is empty, not building [{0}] from {1}"
                : "ShaderPrewarm: no material on template source and nothing declared a set for "
                  "it, "
                  "not building [{0}] from {1}. If a runtime system fills this renderer later it "
                  "must declare what it can put there, or those states are warmed by nothing.",
            key.ToString(), node.Name()));
        return false;
    }
    Node& place = Node::Create(base::TextOf(key.Kind), _stage.Get());
    // Deactivated before the renderer is added, so that nothing is drawn until ShowMore activates
    // the node.
    place.SetActive(false);
    place.Layer = node.Layer;
    place.SetPosition(node.Position());
    place.SetRotation(node.Rotation());
    auto& standIn = place.AddComponent<StandIn>();
    standIn.Source = *source.Renderer;
    standIn.Mirrored = key.Mirrored;
    standIn.SharedMaterials = materials;
    // The comparison below covers the fields of engine::Renderer, so one that isn't copied here
    // shows up there as soon as the source has an unusual value.
    standIn.ShadowMode = shown.ShadowMode;
    standIn.RenderingLayerMask = shown.RenderingLayerMask;
    standIn.SortingOrder = shown.SortingOrder;
    standIn.LightmapIndex = shown.LightmapIndex;
    standIn.LightmapScaleOffset = shown.LightmapScaleOffset;
    // Has to follow the assignments above, or unset values would be reported. Differences are to
    // be expected if the template declares other materials than the source has, or another
    // mirroring.
    if (MxShaderPrewarmStateDump::Enabled) {
        int differences = 0;
        const std::string comparison =
            MxShaderPrewarmStateDump::Compare("source", shown, "template", standIn, differences);
        if (differences == 0) {
            MxShaderPrewarmLog::Line("template matches source [" + key.ToString() + "]");
        } else {
            MxShaderPrewarmLog::Block("template differs from source [" + key.ToString() + "]",
                                      comparison);
        }
    }
    const std::string origin = !source.Materials       ? "worn"
                               : source.Reason.empty() ? "declared"
                                                       : source.Reason;
    // The texts are composed now, since the source may be gone when the report is written. They
    // tell whether the source was active and enabled at this moment.
    _entries.push_back(
        {standIn, node.Name(),
         CompositeFormat("{0}\t{1}\t{2}\t{3}\t{4}", node.Name(),
                         node.ActiveInHierarchy() ? "active" : "off",
                         shown.Enabled() ? "enabled" : "disabled", origin, key.ToString())});
    return true;
}

bool MxShaderPrewarmTemplateStage::ShowMore() {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.TemplateStage.Show");
    constexpr size_t MostAtOnce = 8;
    const size_t first = _shown;
    // With 20 entries, three calls show 0 to 7, 8 to 15 and 16 to 19, and each returns true. The
    // fourth finds nothing left and returns false.
    _shown = std::min(first + MostAtOnce, _entries.size());
    for (size_t i = first; i < _shown; ++i) _entries[i].StandIn->SceneNode().SetActive(true);
    return _shown > first;
}

int MxShaderPrewarmTemplateStage::ShortfallCount() const {
    // Adds up the kinds: two failed meshes and one failed trail give 3.
    return std::accumulate(_shortfall.begin(), _shortfall.end(), 0,
                           [](int sum, const auto& entry) { return sum + entry.second; });
}

std::string MxShaderPrewarmTemplateStage::BuildReport(size_t requested) const {
    std::string text = CompositeFormat(
        "template stage: {0} signature(s) requested, {1} built\n"
        "  source\tactive\tenabled\tmaterials\tsignature\n",
        requested, TemplateCount());
    for (const Entry& entry : _entries) text += "  " + entry.Description + "\n";
    if (_shortfall.empty()) return text + "  every signature has a build path";
    text +=
        CompositeFormat("  {0} NOT BUILT - those states are warmed by nothing:", ShortfallCount());
    for (const auto& [kind, count] : _shortfall) {
        text += CompositeFormat("\n    {0,-10} {1}", base::TextOf(kind), count);
    }
    return text;
}

void MxShaderPrewarmTemplateStage::LogFrame(std::string_view phase) const {
    if (!MxShaderPrewarmLog::IsOpen()) return;
    for (size_t i = 0; i < _entries.size(); ++i) {
        const engine::Renderer* const standIn = _entries[i].StandIn.Get();
        MxShaderPrewarmLog::Line(CompositeFormat(
            "  template {0,2} {1} {2}\tfrom {3}", i, phase,
            standIn && standIn->IsVisible() ? "DREW" : "not-drawn", _entries[i].Source));
    }
}

}  // namespace render
