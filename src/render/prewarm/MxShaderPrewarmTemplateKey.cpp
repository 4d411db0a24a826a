/*
 * Reduces a renderer to a key, so that renderers with equal keys can share one template. The
 * materials and the mirrored flag come from the caller rather than from the renderer, so one
 * renderer can yield several keys. The materials enter as a single hash that depends on their
 * order, since the slots are mixed in one after the other.
 */
#include "render/prewarm/MxShaderPrewarmTemplateKey.h"

#include "base/CompositeFormat.h"
#include "engine/core/Node.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/graphics/TrailRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "render/pipeline/MxValkMesh.h"

namespace render {

using Kind = MxShaderPrewarmRendererKind;

namespace {

// Doesn't depend on the order of a material's keywords.
std::uint32_t HashOf(const MxMaterials& materials) {
    size_t hash = 17;
    const auto add = [&hash](size_t value) {
        hash ^= value + 0x9E3779B97F4A7C15 + (hash << 6) + (hash >> 2);
    };
    for (const auto& material : materials) {
        if (!material) {
            // An empty slot is mixed in too, so that {A, null} isn't treated like {A}.
            add(0);
            continue;
        }
        size_t keywords = 0;
        for (const engine::PropertyId keyword : material->Keywords()) {
            // XOR suits an unordered list but needs each keyword to occur once, as two equal
            // hashes cancel out.
            keywords ^= std::hash<std::string>()(engine::NameOf(keyword));
        }
        add(std::hash<const void*>()(material->Shader()));
        add(keywords);
        add(static_cast<size_t>(material->RenderQueue()));
    }
    // Folds the upper half into the lower one, which alone survives the cast. The shift binds
    // tighter than the XOR.
    return static_cast<std::uint32_t>(hash ^ hash >> 32);
}

}  // namespace

Kind MxShaderPrewarmTemplateDescriber::GetKind(const engine::Renderer& renderer) {
    const auto is = [&renderer]<class T>(const T*) {
        return dynamic_cast<const T*>(&renderer) != nullptr;
    };
    if (is(static_cast<const engine::ParticleSystem*>(nullptr))) return Kind::Particle;
    if (is(static_cast<const engine::LineRenderer*>(nullptr))) {
        // A trail is recognised by a component on the same node, not by the type of this renderer.
        return renderer.SceneNode().GetComponent<engine::TrailRenderer>() ? Kind::Trail
                                                                          : Kind::Line;
    }
    if (is(static_cast<const engine::SkinnedMeshRenderer*>(nullptr))) return Kind::Skinned;
    return is(static_cast<const engine::MeshRenderer*>(nullptr)) ? Kind::Mesh : Kind::Other;
}

MxShaderPrewarmTemplateKey MxShaderPrewarmTemplateDescriber::Describe(
    const engine::Renderer& renderer, const MxMaterials& materials, bool mirrored) {
    const engine::Mesh* mesh = nullptr;
    MxValkMesh::TryGetMesh(renderer, mesh);
    // What counts is whether there is a lightmap, not which one: the indices 0 and 3 give equal
    // keys, while -1 gives a different one.
    return {GetKind(renderer),           mesh,
            HashOf(materials),           renderer.ShadowMode,
            renderer.LightmapIndex >= 0, renderer.RenderingLayerMask,
            renderer.SceneNode().Layer,  mirrored};
}

std::string MxShaderPrewarmTemplateKey::ToString() const {
    return base::CompositeFormat(
        "{0} geom:{1:X} mat:{2:X8} shadow:{3} light:{4} rlm:{5} layer:{6}{7}", base::TextOf(Kind),
        reinterpret_cast<std::uintptr_t>(Geometry), MaterialHash, base::TextOf(ShadowCasting),
        HasLightmap ? "baked" : "live", RenderingLayerMask, ObjectLayer,
        Mirrored ? " mirrored" : "");
}

}  // namespace render
