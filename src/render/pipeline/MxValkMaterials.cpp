/*
 * Sets the render state of a material for a blend mode: its type tag, blend factors, depth writes
 * and render queue. A tag on the material itself marks a queue that was chosen by hand, and
 * ApplyBlendMode leaves such a queue alone. Set the override before applying a mode, or the mode's
 * default replaces the queue.
 */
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
    // Any text in the tag counts as an override, not just the one written below.
    return !material.GetTag(OverrideTag).empty();
}

void MxValkMaterials::SetRenderQueueOverride(Material& material, bool enabled) {
    // Changes only the tag. After the override is turned off, the old queue remains until
    // ApplyBlendMode runs again.
    material.SetOverrideTag(OverrideTag, enabled ? "True" : "");
}

void MxValkMaterials::ApplyBlendMode(Material& material, BlendMode mode) {
    using enum engine::BlendFactor;
    using engine::BlendOp;
    // The rows are in the order of BlendMode, whose value is the index, so a new mode needs its
    // row at the same position. Rows with One and OneMinusSrcAlpha expect colors already
    // multiplied by alpha.
    static constexpr struct {
        const char* RenderType;
        engine::BlendFactor SrcBlend, DstBlend;
        engine::BlendOp BlendOp;
        bool ZWrite, Surface;
    } Modes[] = {{"", One, Zero, BlendOp::Add, true, false},
                 {"TransparentCutout", One, Zero, BlendOp::Add, true, true},
                 {"Transparent", SrcAlpha, OneMinusSrcAlpha, BlendOp::Add, false, true},
                 {"Transparent", One, OneMinusSrcAlpha, BlendOp::Add, false, true},
                 {"Transparent", One, OneMinusSrcAlpha, BlendOp::Add, false, true},
                 {"Transparent", SrcAlpha, One, BlendOp::Add, false, true},
                 {"Transparent", SrcAlpha, One, BlendOp::ReverseSubtract, false, true},
                 {"Transparent", DstColor, OneMinusSrcAlpha, BlendOp::Add, false, true}};
    // A negative mode turns into a huge index, so this one comparison rejects it too. An unknown
    // mode leaves the blending as it is but still gets the queue 3000, unless there is an
    // override.
    if (const auto index = static_cast<size_t>(mode); index < std::size(Modes)) {
        const auto& [renderType, source, destination, operation, zWrite, surface] = Modes[index];
        material.SetOverrideTag("RenderType", renderType);
        material.Properties.SetInt(MxShaderIds::SrcBlend, static_cast<int>(source));
        material.Properties.SetInt(MxShaderIds::DstBlend, static_cast<int>(destination));
        material.Properties.SetInt(MxShaderIds::BlendOp, static_cast<int>(operation));
        material.Properties.SetInt(MxShaderIds::ZWrite, zWrite);
        material.Properties.SetInt(MxShaderIds::Surface, surface);
    }
    if (!HasRenderQueueOverride(material)) material.SetRenderQueue(GetDefaultRenderQueue(mode));
}

}  // namespace render
