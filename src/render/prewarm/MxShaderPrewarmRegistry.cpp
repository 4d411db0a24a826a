/*
 * Collects the objects created during a prewarm window and reduces them to distinct templates, one
 * for each different way of drawing a renderer. Add groups copies into entries and hands the first
 * copy to Walk, which feeds AddTemplate, and Templates later expands what depends on all the
 * objects together. The collected data outlives its window and is dropped by the first Add that
 * sees another window id.
 */
#include "render/prewarm/MxShaderPrewarmRegistry.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "render/prewarm/MxShaderPrewarmPerf.h"

namespace render {

using base::CompositeFormat, engine::Node;

MxShaderPrewarmRegistry& MxShaderPrewarmRegistry::Instance() {
    static MxShaderPrewarmRegistry registry;
    return registry;
}

void MxShaderPrewarmRegistry::Add(Node& root, MxShaderPrewarmCallPath source,
                                  MxRenderingLayerIndex layer, bool mirrored) {
    MxShaderPrewarmViolation::Check(source, root.Name());
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Registry.Add");
    // This comes before the check for an open window, so a call that sees a new id clears the old
    // data even if it then records nothing.
    if (_phase != MxShaderPrewarmPhase::Id()) {
        _entries.clear();
        _templates.clear();
        _known.clear();
        _demand.clear();
        _visualStates.clear();
        _effectLayers.clear();
        _phase = MxShaderPrewarmPhase::Id();
    }
    if (!MxShaderPrewarmPhase::IsOpen()) return;
    // "Fighter(Clone)" becomes "Fighter", so that copies share a name. Without the suffix, find
    // returns npos and substr keeps the whole name.
    const std::string name = root.Name().substr(0, root.Name().find("(Clone)"));
    const auto known = std::ranges::find_if(_entries, [&](const Entry& entry) {
        return entry.ObjectTemplate == name && entry.Source == source && entry.Layer == layer &&
               entry.Mirrored == mirrored;
    });
    if (known != _entries.end()) {
        ++known->Instances;
        return;
    }
    _entries.push_back({name, source, layer, mirrored, root});
    Walk(root, layer, mirrored);
}

void MxShaderPrewarmRegistry::AddTemplate(const engine::Renderer& renderer,
                                          const MxMaterials* materials, const std::string& reason,
                                          bool mirrored) {
    const auto key = MxShaderPrewarmTemplateDescriber::Describe(
        renderer, materials ? *materials : renderer.SharedMaterials, mirrored);
    // The index is the position that the template is about to take. If the key is known, the first
    // source and its reason stay, which lets Expand run repeatedly without adding duplicates.
    if (!_known.emplace(key, _templates.size()).second) return;
    _templates.push_back({key,
                          {const_cast<engine::Renderer&>(renderer),
                           materials ? std::optional(*materials) : std::nullopt, reason}});
}

std::vector<Node*> MxShaderPrewarmRegistry::AllRoots() const {
    std::vector<Node*> roots;
    for (const Entry& entry : _entries) {
        if (entry.Root) roots.push_back(entry.Root.Get());
    }
    return roots;
}

std::vector<Node*> MxShaderPrewarmRegistry::RootsNeedingStage() const {
    std::vector<Node*> roots = AllRoots();
    std::erase_if(roots, [](const Node* root) { return root->ActiveInHierarchy(); });
    return roots;
}

const MxShaderPrewarmRegistry::TemplateList& MxShaderPrewarmRegistry::Templates() {
    // Expansion waits until the list is requested, because an object added late can still put
    // demand on earlier ones. The returned reference is to the live list, which a later Add can
    // change.
    Expand();
    return _templates;
}

MxPipelineFlags MxShaderPrewarmRegistry::GetRequiredPassFlags() {
    return static_cast<MxPipelineFlags>(2047) &
           ~(MxPipelineFlags::OpaqueOffscreen | MxPipelineFlags::TransparentOffscreen);
}

std::string MxShaderPrewarmRegistry::BuildReport() const {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Registry.Report");
    struct Count {
        int Distinct = 0, Instances = 0;
    };
    Count all;
    std::map<MxShaderPrewarmCallPath, Count> bySource;
    std::map<MxRenderingLayerIndex, int> byLayer;
    for (const Entry& entry : _entries) {
        // Updates the total and the source's row alike: a template added three times makes 1
        // distinct and 3 instances. The layer rows below count entries, not copies.
        for (Count* const count : {&all, &bySource[entry.Source]}) {
            ++count->Distinct;
            count->Instances += entry.Instances;
        }
        ++byLayer[entry.Layer];
    }
    std::string text =
        CompositeFormat("ShaderPrewarm registry for {0}: {1} distinct, {2} instances\n",
                        _phase.ToString(), all.Distinct, all.Instances);
    for (const auto& [source, count] : bySource) {
        text += CompositeFormat("  {0,-20} {1,5} distinct  {2,6} instances\n", base::TextOf(source),
                                count.Distinct, count.Instances);
    }
    text += "\n  resolved layers:\n";
    for (const auto& [layer, count] : byLayer) {
        text += CompositeFormat("    {0,-20} {1}\n", base::TextOf(layer), count);
    }
    return text;
}

}  // namespace render
