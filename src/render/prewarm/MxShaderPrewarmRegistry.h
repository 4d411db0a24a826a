#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Node.h"
#include "render/characters/MxCharacterEffects.h"
#include "render/pipeline/MxRenderingConfig.h"
#include "render/prewarm/MxShaderPrewarmPhase.h"
#include "render/prewarm/MxShaderPrewarmTemplateKey.h"
#include "render/prewarm/MxShaderPrewarmViolation.h"

namespace render {

/// What an effect puts onto a character's renderers while a fight runs.
struct MxShaderPrewarmEffectMaterials {
    std::string Name;
    engine::Ref<engine::Material> CullBack, CullOff;
    bool IsOutline = false;

    /// The one for parts that are culled so; the other one where it is missing.
    const engine::Ref<engine::Material>& For(MxValkMesh::CullMode mode) const {
        const bool isOff = mode == MxValkMesh::CullMode::Off;
        return (isOff ? CullOff : CullBack) ? (isOff ? CullOff : CullBack)
                                            : (isOff ? CullBack : CullOff);
    }
};

/// All that a window has to cover: the things that are made while it is open, and each different
/// way in which their renderers are drawn, also by the effects that one of these things may put
/// onto another. Main thread.
class MxShaderPrewarmRegistry {
public:
    static MxShaderPrewarmRegistry& Instance();

    /// Copies of one template are one entry; the first of them is looked through. Outside of a
    /// window that is only a violation.
    void Add(engine::Node& root, MxShaderPrewarmCallPath source, MxRenderingLayerIndex layer,
             bool mirrored);
    /// Holds for all windows from now on.
    void DeclareEffectMaterials(std::vector<MxShaderPrewarmEffectMaterials> kinds);

    /// Those that still exist, in the order in which they came.
    std::vector<engine::Node*> AllRoots() const;
    /// Those of them that aren't active.
    std::vector<engine::Node*> RootsNeedingStage() const;

    using TemplateList =
        std::vector<std::pair<MxShaderPrewarmTemplateKey, MxShaderPrewarmTemplateSource>>;
    const TemplateList& Templates();
    /// Appends the renderers that show effects on that layer, as long as a window is open.
    void CollectEffectConfigsForLayer(MxRenderingLayerIndex layer,
                                      std::vector<MxCharacterEffectRendererConfig*>& into) const;

    /// All but what draws into textures.
    static MxPipelineFlags GetRequiredPassFlags();
    std::string BuildReport() const;

private:
    struct Entry {
        std::string ObjectTemplate;
        MxShaderPrewarmCallPath Source;
        MxRenderingLayerIndex Layer;
        bool Mirrored;
        engine::Ref<engine::Node> Root;
        int Instances = 1;
    };

    /// What may be done to whoever stands on a layer.
    struct Demand {
        MxCharacterSubLayerFlags Dissolves = MxCharacterSubLayerFlags::None;
        std::set<std::string> Effects;
    };

    void Walk(const engine::Node& root, MxRenderingLayerIndex layer, bool mirrored);
    void CollectDemand(const engine::Node& root, MxRenderingLayerIndex owner);
    /// Finds the looks that follow from the demand.
    void Expand();
    void AddStates(MxVisualStatesComponent& component, MxVisualStateMode mode, bool mirrored);
    void AddEffects(const MxCharacterEffectRendererConfig& config, size_t layerCount);
    void AddTemplate(const engine::Renderer& renderer, const MxMaterials* materials,
                     const std::string& reason, bool mirrored);

    std::vector<MxShaderPrewarmEffectMaterials> _effectKinds;

    MxShaderPrewarmPhaseId _phase;  // whose content all that follows is
    std::vector<Entry> _entries;
    TemplateList _templates;
    std::map<MxShaderPrewarmTemplateKey, size_t> _known;  // places in the list
    std::map<MxRenderingLayerIndex, Demand> _demand;
    std::vector<engine::Ref<MxVisualStatesComponent>> _visualStates;
    std::vector<engine::Ref<MxCharacterEffectLayers>> _effectLayers;
    bool _isExpanded = false;
};

}  // namespace render
