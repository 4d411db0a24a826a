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

/// The materials with which an effect draws over a character during a fight.
struct MxShaderPrewarmEffectMaterials {
    std::string Name;
    engine::Ref<engine::Material> CullBack, CullOff;
    bool IsOutline = false;

    /// Returns the material for parts with that cull mode, or the other one if it is missing.
    const engine::Ref<engine::Material>& For(MxValkMesh::CullMode mode) const {
        const bool isOff = mode == MxValkMesh::CullMode::Off;
        return (isOff ? CullOff : CullBack) ? (isOff ? CullOff : CullBack)
                                            : (isOff ? CullBack : CullOff);
    }
};

/// Everything that a prewarm window has to cover: the objects that are created while it is open,
/// and each distinct way in which their renderers are drawn. This includes the effects that one
/// object may apply to another. Main thread only.
class MxShaderPrewarmRegistry {
public:
    static MxShaderPrewarmRegistry& Instance();

    /// Copies of the same template are one entry, and only the first copy is examined. Outside a
    /// window, the call is only reported as a violation.
    void Add(engine::Node& root, MxShaderPrewarmCallPath source, MxRenderingLayerIndex layer,
             bool mirrored);
    /// Applies to all windows from now on.
    void DeclareEffectMaterials(std::vector<MxShaderPrewarmEffectMaterials> kinds);

    /// Returns the objects that still exist, in the order in which they were added.
    std::vector<engine::Node*> AllRoots() const;
    /// Returns those of `AllRoots` that are inactive.
    std::vector<engine::Node*> RootsNeedingStage() const;

    using TemplateList =
        std::vector<std::pair<MxShaderPrewarmTemplateKey, MxShaderPrewarmTemplateSource>>;
    const TemplateList& Templates();
    /// Appends the renderers that show effects on that layer. Does nothing unless a window is open.
    void CollectEffectConfigsForLayer(MxRenderingLayerIndex layer,
                                      std::vector<MxCharacterEffectRendererConfig*>& into) const;

    /// Returns all flags except those for drawing into textures.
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

    /// What other objects may do to the characters on a layer.
    struct Demand {
        MxCharacterSubLayerFlags Dissolves = MxCharacterSubLayerFlags::None;
        engine::Ref<engine::Texture> DissolvePattern;
        std::set<std::string> Effects;
    };

    void Walk(const engine::Node& root, MxRenderingLayerIndex layer, bool mirrored);
    void CollectDemand(const engine::Node& root, MxRenderingLayerIndex owner);
    /// Adds the templates that follow from the demand.
    void Expand();
    void AddStates(MxVisualStatesComponent& component, MxVisualStateMode mode, bool mirrored);
    void AddEffects(const MxCharacterEffectRendererConfig& config, size_t layerCount);
    void AddTemplate(const engine::Renderer& renderer, const MxMaterials* materials,
                     const std::string& reason, bool mirrored);

    std::vector<MxShaderPrewarmEffectMaterials> _effectKinds;

    MxShaderPrewarmPhaseId _phase;  // the window to which everything below belongs
    std::vector<Entry> _entries;
    TemplateList _templates;
    std::map<MxShaderPrewarmTemplateKey, size_t> _known;  // indices into `_templates`
    std::map<MxRenderingLayerIndex, Demand> _demand;
    std::vector<engine::Ref<MxVisualStatesComponent>> _visualStates;
    std::vector<engine::Ref<MxCharacterEffectLayers>> _effectLayers;
    bool _isExpanded = false;
};

}  // namespace render
