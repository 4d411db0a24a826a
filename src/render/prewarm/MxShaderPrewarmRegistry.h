#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Node.h"
#include "render/pipeline/MxRenderingConfig.h"
#include "render/pipeline/MxRenderingLayerMask.h"
#include "render/prewarm/MxShaderPrewarmPhase.h"
#include "render/prewarm/MxShaderPrewarmTemplateKey.h"
#include "render/prewarm/MxShaderPrewarmViolation.h"

namespace render {

/// All that a window has to cover: the things that are made while it is open, and each different
/// way in which their renderers are drawn. Main thread.
class MxShaderPrewarmRegistry {
public:
    static MxShaderPrewarmRegistry& Instance();

    /// Copies of one template are one entry; the first of them is looked through. Outside of a
    /// window that is only a violation.
    void Add(engine::Node& root, MxShaderPrewarmCallPath source, MxRenderingLayerIndex layer,
             bool mirrored);

    /// Those that still exist, in the order in which they came.
    std::vector<engine::Node*> AllRoots() const;
    /// Those of them that aren't active.
    std::vector<engine::Node*> RootsNeedingStage() const;

    using TemplateList =
        std::vector<std::pair<MxShaderPrewarmTemplateKey, MxShaderPrewarmTemplateSource>>;
    const TemplateList& Templates();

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

    void Walk(const engine::Node& root, bool mirrored);
    void AddTemplate(const engine::Renderer& renderer, const MxMaterials* materials,
                     std::string reason, bool mirrored);

    MxShaderPrewarmPhaseId _phase;  // whose content this is
    std::vector<Entry> _entries;
    TemplateList _templates;
    std::map<MxShaderPrewarmTemplateKey, size_t> _known;  // places in the list
};

}  // namespace render
