/*
 * Samples the curve once and hands the same weight to the character effects, the intents and the
 * renderer, skipping whichever of these components the node lacks.
 */
#include "fight/effects/EffectWeight.h"

#include "engine/core/Node.h"

namespace fight {

void EffectWeight::Apply(float share) {
    const float weight = Weight.Evaluate(share);
    if (auto* const aimed = SceneNode().GetComponent<render::MxCharacterEffectComponent>()) {
        for (const auto& effect : aimed->effects) effect->weight = weight;
    }
    if (auto* const aimed = SceneNode().GetComponent<render::MxCharacterIntentComponent>()) {
        for (const auto& intent : aimed->intents) intent->weight = weight;
    }
    if (auto* const shown = SceneNode().GetComponent<engine::Renderer>()) {
        // Starts from the current block, so that properties set by others are kept.
        _properties = shown->PropertyBlock();
        _properties.SetFloat(engine::ToPropertyId("_Fade"), weight);
        shown->SetPropertyBlock(_properties);
    }
}

}  // namespace fight
