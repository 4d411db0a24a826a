#pragma once

#include "engine/graphics/Material.h"

namespace render::MxValkMaterials {

enum class BlendMode {
    Opaque,
    Cutout,
    Fade,
    Transparent,
    BlendAdd,
    Additive,
    Subtractive,
    Modulate,
};

/// Returns −1 if the shader's own queue applies.
int GetDefaultRenderQueue(BlendMode mode);
/// A material with an override keeps its queue when its blending changes.
bool HasRenderQueueOverride(const engine::Material& material);
void SetRenderQueueOverride(engine::Material& material, bool enabled);
void ApplyBlendMode(engine::Material& material, BlendMode mode);

}  // namespace render::MxValkMaterials
