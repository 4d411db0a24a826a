/*
 * Lists what the renderers below some nodes draw with, as tab-separated text with one header line.
 * Each renderer found under a root adds its rows to a single text, and the header is put in front
 * at the end, once it is known that there are rows. Nothing is kept between calls.
 */
#include "render/prewarm/MxShaderPrewarmCensus.h"

#include "base/Text.h"
#include "render/pipeline/MxRenderingLayerMask.h"
#include "render/prewarm/MxShaderPrewarmPerf.h"
#include "render/prewarm/MxShaderPrewarmTemplateKey.h"

namespace render {

std::string MxShaderPrewarmCensus::Build(const std::vector<engine::Node*>& roots,
                                         std::string_view source) {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Census.Build");
    std::string text;
    // Nothing checks the number of columns, so each call must pass nine, in the order of the
    // header at the end.
    const auto add = [&text](std::initializer_list<std::string_view> columns) {
        text += base::Join(columns, "\t") + "\n";
    };
    for (const engine::Node* const root : roots) {
        for (const auto* renderer : root->GetComponentsInChildren<engine::Renderer>(true)) {
            MxRenderingLayerIndex layer;
            MxRenderingLayerMask::TryGetHighestBitId(MxRenderingLayerMask::GetType(*renderer),
                                                     layer);
            const std::string layerName = base::TextOf(layer);
            const std::string kind =
                base::TextOf(MxShaderPrewarmTemplateDescriber::GetKind(*renderer));
            // A renderer that isn't running still gets its rows, with "/off" after the shadow
            // mode.
            const std::string shadows =
                base::TextOf(renderer->ShadowMode) + (renderer->IsRunning() ? "" : "/off");
            const char* const mirrored = renderer->IsMirrored() ? "mirrored" : "-";
            // The loop below doesn't run for an empty list, so without this row the renderer would
            // be absent from the table.
            if (renderer->SharedMaterials.empty()) {
                add({root->Name(), source, layerName, mirrored, kind, shadows, "<none>", "<none>",
                     "-"});
            }
            // An empty slot gives "<null>" as material and as shader. A material without a shader
            // keeps its name and has "<null>" in the shader column alone.
            for (const auto& material : renderer->SharedMaterials) {
                const engine::Shader* const shader = material ? material->Shader() : nullptr;
                std::vector<std::string> keywords;
                if (material) {
                    for (const auto keyword : material->Keywords()) {
                        keywords.push_back(engine::NameOf(keyword));
                    }
                }
                add({root->Name(), source, layerName, mirrored, kind, shadows,
                     material ? material->Name() : "<null>", shader ? shader->Name() : "<null>",
                     keywords.empty() ? "-" : base::Join(keywords, " ")});
            }
        }
    }
    return text.empty()
               ? text
               : "object_template\tsource\tlayer\tmirrored\tkind\tshadows\tmaterial\tshader"
                 "\tkeywords\n" +
                     text;
}

}  // namespace render
