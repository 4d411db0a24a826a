#pragma once

#include "render/characters/MxCharacterEffects.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// Determines in each frame which effects and intents apply to which fighters, and makes the effect
/// renderers draw them. The results are valid until the next frame. Main thread only.
namespace MxCharacterLayerResolver {

/// The combined glowing outline of a fighter.
struct CoalescedOutlineGlow {
    bool isInitialized = false;
    Vector3 worldSpaceOffset;
    float screenSpaceRadius = 0, worldSpaceRadius = 0;
    Color color{0, 0, 0, 0};
};

/// A value and its weight.
template <class T>
struct Blend {
    T value{};
    float weight = 0;
};
struct CoalescedIntentState {
    float suppressEffectLayers = 0, suppressPencilOutline = 0;
    Blend<Vector3> rimColorBlend;
    Blend<Vector2> rimRampBlend;
    Blend<Vector3> rimPosBlend;
    Blend<float> rimDirectionAttenBlend, rimFrenselAttenBlend;
};

struct CoalescedDissolveState {
    MxVisualStateMode mode = MxVisualStateMode::Default;
    Color bgColor{0, 0, 0, 0};
    float transitionSoftness = 0, planarSharpness = 0, patternScale = 0;
    Ref<engine::Texture> pattern;
    Vector2 ramp;  ///< where the pattern is above this range, the character is still intact
    float weight = 0;
};

/// Call before the frame's cameras draw.
void UpdateLayers(const MxScriptableRendererData& data);

/// Returns the renderers of the layer's characters that have a glowing outline. Empty for layers
/// that aren't a fighter's.
const std::vector<MxCharacterEffectRendererConfig*>& GetSsMaskRenderers(
    MxRenderingLayerIndex layer);
// These return default values for layers that aren't a fighter's.
CoalescedOutlineGlow GetCoalescedOutlineGlow(MxRenderingLayerIndex layer);
CoalescedIntentState GetCoalescedIntentState(MxRenderingLayerIndex layer);
CoalescedDissolveState GetCoalescedDissolveState(MxRenderingLayerIndex layer,
                                                 MxCharacterSubLayerIndex subLayer);

}  // namespace MxCharacterLayerResolver
}  // namespace render
