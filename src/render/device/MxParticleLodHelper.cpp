/*
 * Fits a particle system to the current particle detail. OnCreate applies the configured detail at
 * once and then subscribes to its changes, so both paths end in OnParticleLod. That method
 * switches the system on or off, and only if it is on sets the emission share and then a color
 * factor for each material slot.
 */
#include "render/device/MxParticleLodHelper.h"

#include <algorithm>

#include "engine/core/Node.h"
#include "engine/particles/ParticleSystem.h"
#include "render/pipeline/MxMath.h"
#include "render/pipeline/MxPlayerConnectionSupport.h"
#include "render/pipeline/MxRenderingConfig.h"
#include "render/pipeline/MxShaderIds.h"
#include "render/pipeline/MxValkMaterials.h"

namespace render {
namespace {

/// The shader multiplies colors by x and y, and the opacity by z and w.
Vector4 LodScaleColor(MxValkMaterials::BlendMode mode, float scale) {
    using enum MxValkMaterials::BlendMode;
    // The floor of 0.1 keeps the divisor above zero and the gain at 10 or less: a scale of 0.2
    // gives 5, a scale of 0 gives 10.
    const float inverse = 1 / std::max(scale, 0.1f);
    switch (mode) {
        case Fade:
            return {1, 1, inverse, scale};
        case Transparent:
        case BlendAdd:
        case Additive:
        case Modulate:
            return {inverse, 1, inverse, scale};
        case Subtractive:
            return {inverse, 1, 1, 1};
        default:
            return {1, 1, 1, 1};
    }
}

}  // namespace

void MxParticleLodHelper::OnCreate() {
    OnParticleLod(MxRenderingConfig::Instance.particleLod);
    // The handler captures `this`, so the subscription must not outlive the component; OnDestroy
    // drops it.
    _changes = MxPlayerConnectionSupport::ParticleLodEvent.Subscribe(
        [this](float lod) { OnParticleLod(lod); });
}

void MxParticleLodHelper::OnParticleLod(float lod) {
    auto* const particles = SceneNode().GetComponent<engine::ParticleSystem>();
    if (!particles) return;
    // The lower bound is exclusive, so the default range switches the system off at a detail of 0.
    const bool isActive = lod > lodRangeActive.x && lod <= lodRangeActive.y;
    particles->SetEnabled(isActive);
    if (!isActive) return;
    // Clamping keeps the result within the range: for {0.2, 1}, a detail of 0.1 gives 0.28.
    const auto at = [share = std::clamp(lod, 0.f, 1.f)](Vector2 range) {
        return range.x + share * (range.y - range.x);
    };
    if (lodRangeEmitRate.y > 0) particles->RateShare = at(lodRangeEmitRate);
    if (lodRangeColorScale.x >= 1) return;
    static const engine::PropertyId lodScaleColor = engine::ToPropertyId("_LodScaleColor");
    for (size_t slot = 0; slot < particles->SharedMaterials.size(); ++slot) {
        const engine::Material* const material = particles->SharedMaterials[slot].Get();
        if (!material || !material->HasProperty(MxShaderIds::Mode)) continue;
        const auto mode =
            static_cast<MxValkMaterials::BlendMode>(material->GetFloat(MxShaderIds::Mode));
        // Blend modes can differ between slots, so each slot gets a block of its own.
        engine::PropertySet block;
        block.SetVector(lodScaleColor, LodScaleColor(mode, at(lodRangeColorScale)));
        particles->SetPropertyBlock(block, static_cast<int>(slot));
    }
}

}  // namespace render
