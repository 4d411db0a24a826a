#include "render/pipeline/MxValkMaterials.h"

#include "render/pipeline/MxShaderIds.h"

namespace render {

using engine::Material;

namespace {

constexpr const char* OverrideTag = "MxRenderQueueOverride";

}  // namespace

int MxValkMaterials::GetDefaultRenderQueue(BlendMode mode) {
    return mode == BlendMode::Opaque ? -1 : mode == BlendMode::Cutout ? 2450 : 3000;
}

bool MxValkMaterials::HasRenderQueueOverride(const Material& material) {
    return !material.GetTag(OverrideTag).empty();
}

void MxValkMaterials::SetRenderQueueOverride(Material& material, bool enabled) {
    material.SetOverrideTag(OverrideTag, enabled ? "True" : "");
}

void MxValkMaterials::ApplyBlendMode(Material& material, BlendMode mode) {
    static constexpr struct {
        const char* RenderType;
        int SrcBlend, DstBlend, BlendOp, ZWrite, Surface;
    } Modes[] = {{"", 1, 0, 0, 1, 0},
                 {"TransparentCutout", 1, 0, 0, 1, 1},
                 {"Transparent", 5, 10, 0, 0, 1},
                 {"Transparent", 1, 10, 0, 0, 1},
                 {"Transparent", 1, 10, 0, 0, 1},
                 {"Transparent", 5, 1, 0, 0, 1},
                 {"Transparent", 5, 1, 2, 0, 1},
                 {"Transparent", 2, 10, 0, 0, 1}};
    if (const auto index = static_cast<size_t>(mode); index < std::size(Modes)) {
        const auto& [renderType, source, destination, operation, zWrite, surface] = Modes[index];
        material.SetOverrideTag("RenderType", renderType);
        material.Properties.SetInt(MxShaderIds::SrcBlend, source);
        material.Properties.SetInt(MxShaderIds::DstBlend, destination);
        material.Properties.SetInt(MxShaderIds::BlendOp, operation);
        material.Properties.SetInt(MxShaderIds::ZWrite, zWrite);
        material.Properties.SetInt(MxShaderIds::Surface, surface);
    }
    if (!HasRenderQueueOverride(material)) material.SetRenderQueue(GetDefaultRenderQueue(mode));
}

}  // namespace render
