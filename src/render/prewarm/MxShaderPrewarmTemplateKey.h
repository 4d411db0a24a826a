#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Renderer.h"

namespace render {

enum class MxShaderPrewarmRendererKind { Mesh, Skinned, Particle, Trail, Line, Other };
ENUM_NAMES(MxShaderPrewarmRendererKind, Mesh, Skinned, Particle, Trail, Line, Other)

using MxMaterials = std::vector<engine::Ref<engine::Material>>;

/// What the programs and states follow from that the device needs for a renderer. Holds within this
/// process.
struct MxShaderPrewarmTemplateKey {
    MxShaderPrewarmRendererKind Kind = MxShaderPrewarmRendererKind::Other;
    const void* Geometry = nullptr;  ///< the mesh, unless it is made anew all the time
    std::uint32_t MaterialHash = 0;
    engine::ShadowMode ShadowCasting = engine::ShadowMode::Off;
    bool HasLightmap = false;
    std::uint32_t RenderingLayerMask = 0;
    int ObjectLayer = 0;
    bool Mirrored = false;
    auto operator<=>(const MxShaderPrewarmTemplateKey&) const = default;

    std::string ToString() const;
};

/// A renderer that shows a signature, and what it is to wear for that.
struct MxShaderPrewarmTemplateSource {
    engine::Ref<engine::Renderer> Renderer;
    std::optional<MxMaterials> Materials;  ///< none: its own
    std::string Reason;                    ///< where the materials come from
};

namespace MxShaderPrewarmTemplateDescriber {
MxShaderPrewarmRendererKind GetKind(const engine::Renderer& renderer);
MxShaderPrewarmTemplateKey Describe(const engine::Renderer& renderer, const MxMaterials& materials,
                                    bool mirrored);
}  // namespace MxShaderPrewarmTemplateDescriber

}  // namespace render
