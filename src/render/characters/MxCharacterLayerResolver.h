#pragma once

#include "render/characters/MxCharacterEffects.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// Finds out in each frame which effects and intents reach which fighters, and makes the effects'
/// renderers draw them. What it tells holds until the next frame. Main thread.
namespace MxCharacterLayerResolver {

/// What shines around a fighter.
struct CoalescedOutlineGlow {
    bool isInitialized = false;
    Vector3 worldSpaceOffset;
    float screenSpaceRadius = 0, worldSpaceRadius = 0;
    Color color{0, 0, 0, 0};
};

/// A value and how much of it counts.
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
    Vector2 ramp;  ///< what lies above it in the pattern still stands
    float weight = 0;
};

/// Before the frame's cameras draw.
void UpdateLayers(const MxScriptableRendererData& data);

/// The renderers of those on the layer who shine; none for what is no fighter's layer.
const std::vector<MxCharacterEffectRendererConfig*>& GetSsMaskRenderers(
    MxRenderingLayerIndex layer);
// All zero for what is no fighter's layer.
CoalescedOutlineGlow GetCoalescedOutlineGlow(MxRenderingLayerIndex layer);
CoalescedIntentState GetCoalescedIntentState(MxRenderingLayerIndex layer);
CoalescedDissolveState GetCoalescedDissolveState(MxRenderingLayerIndex layer,
                                                 MxCharacterSubLayerIndex subLayer);

}  // namespace MxCharacterLayerResolver
}  // namespace render
