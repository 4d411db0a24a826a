#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Renderer.h"

namespace render {

enum class MxShaderPrewarmRendererKind { Mesh, Skinned, Particle, Trail, Line, Other };
ENUM_NAMES(MxShaderPrewarmRendererKind, Mesh, Skinned, Particle, Trail, Line, Other)

using MxMaterials = std::vector<engine::Ref<engine::Material>>;

/// The properties of a renderer that determine which programs and states the device needs for it.
/// Valid only within this process.
struct MxShaderPrewarmTemplateKey {
    MxShaderPrewarmRendererKind Kind = MxShaderPrewarmRendererKind::Other;
    const void* Geometry = nullptr;  ///< the mesh, unless it is regenerated continuously
    std::uint32_t MaterialHash = 0;
    engine::ShadowMode ShadowCasting = engine::ShadowMode::Off;
    bool HasLightmap = false;
    std::uint32_t RenderingLayerMask = 0;
    int ObjectLayer = 0;
    bool Mirrored = false;
    auto operator<=>(const MxShaderPrewarmTemplateKey&) const = default;

    std::string ToString() const;
};

/// A renderer that represents a key, and the materials with which it has to be drawn.
struct MxShaderPrewarmTemplateSource {
    engine::Ref<engine::Renderer> Renderer;
    std::optional<MxMaterials> Materials;  ///< none: the renderer's own
    std::string Reason;                    ///< the origin of the materials
};

namespace MxShaderPrewarmTemplateDescriber {
MxShaderPrewarmRendererKind GetKind(const engine::Renderer& renderer);
MxShaderPrewarmTemplateKey Describe(const engine::Renderer& renderer, const MxMaterials& materials,
                                    bool mirrored);
}  // namespace MxShaderPrewarmTemplateDescriber

}  // namespace render
