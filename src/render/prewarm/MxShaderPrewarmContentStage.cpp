/*
 * Collects inactive objects from the registry and from the caller, copies them below one hidden
 * node, and later shows that node so that the copies get drawn. The calls must come in the order
 * `AddExternalRoots`, `Build`, `Show`, because `Build` reads the external list and `Show` needs
 * the node that `Build` creates. The destructor removes the node together with the copies.
 */
#include "render/prewarm/MxShaderPrewarmContentStage.h"

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "engine/core/Template.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "render/prewarm/MxShaderPrewarmPerf.h"
#include "render/prewarm/MxShaderPrewarmRegistry.h"

namespace render {

using base::CompositeFormat, engine::Node;

namespace {

// Goes through the whole tree, because a child that was switched off itself would stay undrawn
// even if its parent is active.
void SwitchOn(Node& node) {
    node.SetActive(true);
    for (const auto& component : node.Components()) {
        component->SetEnabled(true);
        auto* const skin = dynamic_cast<engine::SkinnedMeshRenderer*>(component.get());
        if (skin) skin->Bones.resize(1);  // the nodes that move them aren't copied
    }
    for (const auto& child : node.Children()) SwitchOn(*child);
}

}  // namespace

MxShaderPrewarmContentStage::~MxShaderPrewarmContentStage() {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.ContentStage.Dispose");
    if (_stage) engine::DestroyNow(*_stage);
}

// Activity is checked at the time of this call; a root that becomes active later stays in the
// list.
void MxShaderPrewarmContentStage::AddExternalRoots(const std::vector<Node*>& roots) {
    for (Node* const root : roots) {
        if (!root->ActiveInHierarchy()) _external.push_back(root);
    }
}

int MxShaderPrewarmContentStage::Build() {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.ContentStage.Build");
    const base::Ticks begin = base::Clock::Uptime();
    std::vector<Node*> sources = MxShaderPrewarmRegistry::Instance().RootsNeedingStage();
    for (Node* const root : _external) {
        // `sources` grows during the loop, so this also drops a root that was added twice as an
        // external one.
        if (std::ranges::find(sources, root) == sources.end()) sources.push_back(root);
    }
    if (sources.empty()) {
        engine::Log::Warning(
            "ShaderPrewarm: nothing to stage. Either every registered root is already active - in "
            "which case the in-place warm covers them - or nothing reached the registry at all, "
            "and the coverage result from this run means nothing.");
        // `_stage` stays empty here, which turns a later `Show` into a no-op.
        return 0;
    }
    Node& stage = Node::Create("MxShaderPrewarmContentStage");
    // The parent stays inactive until `Show`, so that the time of the first draw is decided there
    // and not by the copying.
    stage.SetActive(false);
    _stage = stage;
    for (const Node* const source : sources) {
        if (static_cast<size_t>(_cloned) == MaxClones) break;
        auto copy = engine::CloneTree(*source, [](const engine::Component& component) {
            return dynamic_cast<const engine::Renderer*>(&component) != nullptr;
        });
        SwitchOn(*copy);
        stage.AddChild(std::move(copy));
        ++_cloned;
    }
    // With 5000 sources, for example, the loop stops after 4096 copies, and 904 are reported as
    // skipped.
    if (sources.size() > MaxClones) {
        engine::Log::Warning(CompositeFormat(
            "ShaderPrewarm: staged {0} of {1} roots; {2} skipped at the {3} ceiling. Those are NOT "
            "covered by this run, and any clean coverage result from it is partial.",
            _cloned, sources.size(), sources.size() - MaxClones, MaxClones));
    }
    _milliseconds =
        std::chrono::duration<double, std::milli>(base::Clock::Uptime() - begin).count();
    return _cloned;
}

void MxShaderPrewarmContentStage::Show() {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.ContentStage.Show");
    if (!_stage) return;
    _stage->SetActive(true);
    // Priming comes after activation. Until then, `Primed` returns an empty report.
    _primed = MxShaderPrewarmPrimer::Prime(*_stage);
}

}  // namespace render
