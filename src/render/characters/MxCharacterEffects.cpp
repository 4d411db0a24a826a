/*
 * Creates effects, intents and provided values from their class names, reads cull modes from a
 * renderer's materials, and swaps materials while a character dissolves. The three factories share
 * one template, so a new class can be created by name only after it is added to the matching list.
 * `UpdateStates` reads its dissolve state from `MxCharacterLayerResolver`, which must have
 * computed the frame's state before.
 */
#include "render/characters/MxCharacterEffects.h"

#include <algorithm>

#include "engine/core/Node.h"
#include "render/characters/MxCharacterLayerResolver.h"
#include "render/characters/MxCharacterProvided.h"
#include "render/pipeline/MxShaderIds.h"

namespace render {
namespace {

/// Creates an instance of the class with that name. Returns null if there is none.
template <class Root, class... Kinds>
std::unique_ptr<Root> MakeOneOf(std::string_view name) {
    std::unique_ptr<Root> made;
    ((name == Kinds::kTypeName ? made = std::make_unique<Kinds>() : made), ...);
    return made;
}

}  // namespace

std::unique_ptr<MxCharacterEffect> MxCharacterEffect::Make(std::string_view name) {
    return MakeOneOf<MxCharacterEffect, MxCharacterEffectCrit, MxCharacterEffectGlow,
                     MxCharacterEffectSpecialGlow, MxCharacterEffectOutlineGlow,
                     MxCharacterEffectScreenSpace>(name);
}

std::unique_ptr<MxCharacterIntent> MxCharacterIntent::Make(std::string_view name) {
    return MakeOneOf<MxCharacterIntent, MxCharacterIntentDissolve,
                     MxCharacterIntentSuppressEffectLayers, MxCharacterIntentSuppressPencilOutline,
                     MxCharacterIntentRimLighting>(name);
}

std::unique_ptr<MxCharacterProvided> MxCharacterProvided::Make(std::string_view name) {
    return MakeOneOf<MxCharacterProvided, MxCharacterProvidedCrit, MxCharacterProvidedGlow,
                     MxCharacterProvidedOutlineGlow, MxCharacterProvidedScreenSpace,
                     MxCharacterProvidedDissolve, MxCharacterProvidedRimLighting>(name);
}

const std::vector<MxValkMesh::CullMode>& MxCharacterEffectRendererConfig::GetCullModes() {
    using MxValkMesh::CullMode;
    const auto count = static_cast<size_t>(std::max(originalSubMeshCount, 0));
    // The submesh count is the only key of this cache. Values once read are kept until the count
    // changes.
    if (_cullModes.size() == count) return _cullModes;
    _cullModes.assign(count, CullMode::Back);
    if (!originalRenderer) return _cullModes;
    const auto& materials = originalRenderer->SharedMaterials;
    // Submeshes without a material, or whose material has no cull property, keep `Back`.
    for (size_t i = 0; i < std::min(count, materials.size()); ++i) {
        if (materials[i] && materials[i]->HasProperty(MxShaderIds::Cull)) {
            _cullModes[i] = static_cast<CullMode>(materials[i]->GetFloat(MxShaderIds::Cull));
        }
    }
    return _cullModes;
}

MxRenderingLayerIndex MxVisualStatesComponent::DissolveLayer() const {
    const auto* const renderer = SceneNode().GetComponent<engine::Renderer>();
    MxRenderingLayerIndex layer;
    if (renderer &&
        MxRenderingLayerMask::TryGetHighestBitId(MxRenderingLayerMask::GetType(*renderer), layer) &&
        MxRenderingLayerMask::IsFighter(layer)) {
        return layer;
    }
    // Objects on the layers below or above all fighters still belong to one of them.
    return MxRenderingLayerMask::IsFighter(RenderingLayerIndex)
               ? RenderingLayerIndex
               : MxRenderingLayerIndex::LeftPrimary;
}

void MxVisualStatesComponent::UpdateStates() {
    auto* const renderer = SceneNode().GetComponent<engine::Renderer>();
    if (!renderer) return;
    const MxCharacterLayerResolver::CoalescedDissolveState now =
        MxCharacterLayerResolver::GetCoalescedDissolveState(DissolveLayer(), characterSubLayer);
    const auto& states = (*this)[now.mode];
    const auto target = static_cast<size_t>(targetStateIndex);
    // A negative index becomes a huge `size_t` and fails the range test. The current index and
    // mode then stay as they were, so the switch is tried again on the next call.
    if ((targetStateIndex != _currentStateIndex || now.mode != _currentStateMode) &&
        target < states.size()) {
        _currentStateIndex = targetStateIndex;
        _currentStateMode = now.mode;
        const auto& materials = states[target].materials;
        // Only slots that both lists have are overwritten. With 2 state materials and 3 renderer
        // slots, the third slot keeps its material.
        std::copy_n(materials.begin(), std::min(materials.size(), renderer->SharedMaterials.size()),
                    renderer->SharedMaterials.begin());
    }
    if (now.mode != MxVisualStateMode::Dissolve) return;
    // Starting from the renderer's present block keeps the properties that this method doesn't
    // set.
    _mpb = renderer->PropertyBlock();
    _mpb.SetFloat(MxShaderIds::DissolvePatternScale, now.patternScale);
    _mpb.SetFloat(MxShaderIds::DissolvePlanarSharpness, now.planarSharpness);
    _mpb.Set(MxShaderIds::DissolvePattern, now.pattern);
    _mpb.SetColor(MxShaderIds::DissolveBgColor, now.bgColor);
    // The ramp already contains weight and softness, so neither is passed separately.
    _mpb.SetVector(MxShaderIds::DissolveRamp, {now.ramp.x, now.ramp.y, 0, 0});
    renderer->SetPropertyBlock(_mpb);
}

}  // namespace render
