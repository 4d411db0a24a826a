/*
 * Picks the film when the seed is set; after that, only the age changes, by which `ShownMesh`
 * looks up the drawing.
 */
#include "fight/effects/InkEffect.h"

#include "render/pipeline/MxRenderingLayerMask.h"

namespace fight {

using Mask = render::MxRenderingLayerMask;

void InkEffect::SetRandomSeed(std::uint32_t seed) {
    if (!Book) return;
    _film = Book->Film(Effect, Strength, seed);
    if (!EffectOnRight.empty()) {
        // Draw both films now, since the side may not be known yet.
        const EffectFilm* const right = Book->Film(EffectOnRight, Strength, seed);
        Mask::Index layer{};
        const bool isKnown = Mask::TryGetHighestBitId(Mask::GetType(*this), layer);
        // While the layer is unknown, the film of `Effect` stays selected; a later call can still
        // switch sides.
        if (isKnown && Mask::IsRightSide(layer)) _film = right;
    }
    if (SharedMaterials.empty()) SharedMaterials.push_back(Book->Look);
}

void InkEffect::Simulate(float seconds, bool restart, float) {
    _age = (restart ? 0 : _age) + seconds;
}

}  // namespace fight
