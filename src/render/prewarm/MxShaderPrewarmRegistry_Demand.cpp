/*
 * Works out which dissolves and effects the objects of a window can put on each fighter layer, and
 * turns that demand into templates. Walk records the demand, the plain renderers with their
 * default states, and the components that may need more. Expand later matches those components
 * with the demand of all objects, so the order in which objects were added doesn't matter.
 * Whatever adds an object or changes the effect kinds has to reset _isExpanded, or the next Expand
 * returns without doing anything.
 */
#include <algorithm>

#include "base/Text.h"
#include "render/pipeline/MxShaderIds.h"
#include "render/prewarm/MxShaderPrewarmRegistry.h"

namespace render {

using engine::Node;
using Layer = MxRenderingLayerIndex;

namespace {

constexpr Layer FighterLayers[] = {Layer::LeftPrimary, Layer::LeftSecondary, Layer::RightPrimary,
                                   Layer::RightSecondary};

/// Returns all layers to which a component of `owner` may ever apply.
std::vector<Layer> TargetLayers(MxCharacterEffectTarget targets, Layer owner) {
    if (targets == MxCharacterEffectTarget::None) return {};
    using Masks = MxRenderingLayerMask;
    const auto isAimedAt = [&](Layer layer) {
        // An owner that isn't on a fighter layer reaches all four fighters, whichever flags are
        // set. Only None, handled above, stops it.
        if (!Masks::IsFighter(owner)) return true;
        // A layer on the other side needs some flag besides Self and Teammate. On the owner's
        // side, Self selects the owner's layer and Teammate the other one, so Teammate alone on
        // LeftPrimary gives LeftSecondary.
        if (Masks::IsRightSide(layer) != Masks::IsRightSide(owner)) {
            return MxBits::Any(
                targets, ~(MxCharacterEffectTarget::Self | MxCharacterEffectTarget::Teammate));
        }
        return MxBits::Any(targets, layer == owner ? MxCharacterEffectTarget::Self
                                                   : MxCharacterEffectTarget::Teammate);
    };
    std::vector<Layer> layers;
    std::ranges::copy_if(FighterLayers, std::back_inserter(layers), isAimedAt);
    return layers;
}

/// Returns the effect's name among the declared kinds.
std::string KindOf(const MxCharacterEffect& effect) {
    // These names have to equal those passed to DeclareEffectMaterials, because AddEffects
    // compares them as text. An effect of none of the three types counts as Glow.
    if (dynamic_cast<const MxCharacterEffectCrit*>(&effect)) return "Crit";
    if (dynamic_cast<const MxCharacterEffectOutlineGlow*>(&effect)) return "OutlineGlow";
    if (dynamic_cast<const MxCharacterEffectScreenSpace*>(&effect)) return "ScreenSpace";
    return "Glow";
}

}  // namespace

void MxShaderPrewarmRegistry::DeclareEffectMaterials(
    std::vector<MxShaderPrewarmEffectMaterials> kinds) {
    _effectKinds = std::move(kinds);
    // Makes the next Expand use the new kinds. Templates already made from the old ones stay in
    // the list.
    _isExpanded = false;
}

void MxShaderPrewarmRegistry::Walk(const Node& root, Layer layer, bool mirrored) {
    CollectDemand(root, layer);
    std::vector<const engine::Renderer*> forEffects;  // their materials follow from the demand
    for (auto* const layers : root.GetComponentsInChildren<MxCharacterEffectLayers>(true)) {
        _effectLayers.emplace_back(*layers);
        for (const auto& config : layers->rendererConfigs) {
            forEffects.push_back(config.effectRenderer.Get());
        }
    }
    for (const auto* const renderer : root.GetComponentsInChildren<engine::Renderer>(true)) {
        // The materials that an effect renderer holds at the moment aren't recorded. AddEffects
        // builds its lists from the declared kinds instead.
        if (std::ranges::find(forEffects, renderer) != forEffects.end()) continue;
        AddTemplate(*renderer, nullptr, {}, mirrored);
        auto* const states = renderer->SceneNode().GetComponent<MxVisualStatesComponent>();
        if (!states) continue;
        AddStates(*states, MxVisualStateMode::Default, mirrored);
        _visualStates.emplace_back(*states);
    }
    // The new object may put demand on characters walked earlier, so the whole expansion has to
    // run again.
    _isExpanded = false;
}

void MxShaderPrewarmRegistry::CollectDemand(const Node& root, Layer owner) {
    for (const auto* const component :
         root.GetComponentsInChildren<MxCharacterIntentComponent>(true)) {
        auto parts = MxCharacterSubLayerFlags::None;
        engine::Ref<engine::Texture> pattern;
        // The sublayers of all dissolves in the component add up, while the pattern is that of the
        // last one. Other intents, and empty ones, fail the cast and are skipped.
        for (const auto& intent : component->intents) {
            const auto* const dissolve =
                dynamic_cast<const MxCharacterIntentDissolve*>(intent.get());
            if (!dissolve) continue;
            parts |= dissolve->sublayers;
            pattern = dissolve->pattern;
        }
        for (const Layer layer : TargetLayers(component->targets, owner)) {
            _demand[layer].Dissolves |= parts;
            // A component without a pattern leaves the one from an earlier component in place.
            // Otherwise the latest pattern for the layer wins.
            if (pattern) _demand[layer].DissolvePattern = pattern;
        }
    }
    for (const auto* const component :
         root.GetComponentsInChildren<MxCharacterEffectComponent>(true)) {
        for (const Layer layer : TargetLayers(component->targets, owner)) {
            for (const auto& effect : component->effects) {
                if (effect) _demand[layer].Effects.insert(KindOf(*effect));
            }
        }
    }
}

void MxShaderPrewarmRegistry::Expand() {
    // Sets the flag and returns if it was already set, so repeated calls cost nothing until
    // something new is added. A repeated expansion goes through everything again, and AddTemplate
    // drops the keys it knows.
    if (std::exchange(_isExpanded, true)) return;
    for (const auto& states : _visualStates) {
        if (!states) continue;
        // Turns the sublayer's index into its flag, for example index 2 into 4, so that it can be
        // tested against the collected flags.
        const auto part =
            static_cast<MxCharacterSubLayerFlags>(1 << static_cast<int>(states->characterSubLayer));
        const Demand& demand = _demand[states->DissolveLayer()];
        if (!MxBits::Any(demand.Dissolves, part)) continue;
        // Some drivers compile a shader again when it first reads a texture with other settings, so
        // the default texture isn't enough. When a character dissolves, its own pattern applies.
        for (const auto& state : (*states)[MxVisualStateMode::Dissolve]) {
            for (const auto& material : state.materials) {
                if (material) {
                    material->Properties.SetTexture(MxShaderIds::DissolvePattern,
                                                    demand.DissolvePattern.Get());
                }
            }
        }
        // Dissolves are covered in both orientations, unlike the default states, which Walk adds
        // only in the orientation given for the object.
        for (const bool mirrored : {false, true}) {
            AddStates(*states, MxVisualStateMode::Dissolve, mirrored);
        }
    }
    for (const auto& layers : _effectLayers) {
        if (!layers) continue;
        for (const auto& config : layers->rendererConfigs) {
            // The minimum of 1 matters for more than the grouping: AddEffects advances by this
            // number, and a step of 0 would never end its loop.
            AddEffects(config, static_cast<size_t>(std::max(layers->layerCount, 1)));
        }
    }
}

void MxShaderPrewarmRegistry::AddStates(MxVisualStatesComponent& component, MxVisualStateMode mode,
                                        bool mirrored) {
    // The renderer is dereferenced without a check. That relies on Walk, which takes these
    // components only from nodes on which it found a renderer.
    const auto& renderer = *component.SceneNode().GetComponent<engine::Renderer>();
    const auto& states = component[mode];
    for (size_t i = 0; i < states.size(); ++i) {
        MxMaterials materials = renderer.SharedMaterials;
        // A state replaces only the leading slots. With three materials on the renderer and two in
        // the state, slots 0 and 1 come from the state and slot 2 keeps the renderer's own.
        // Surplus state materials are ignored.
        const size_t count = std::min(materials.size(), states[i].materials.size());
        if (count == 0) continue;
        std::copy_n(states[i].materials.begin(), count, materials.begin());
        AddTemplate(
            renderer, &materials,
            std::string(mode == MxVisualStateMode::Default ? "state:default[" : "state:dissolve[") +
                std::to_string(i) + "]",
            mirrored);
    }
}

/// Adds the effects in groups of as many as the character shows at once, so that each group fills
/// its effect layers.
void MxShaderPrewarmRegistry::AddEffects(const MxCharacterEffectRendererConfig& config,
                                         size_t layerCount) {
    if (!config.effectRenderer || !config.originalRenderer) return;
    Layer layer;
    MxRenderingLayerMask::TryGetHighestBitId(MxRenderingLayerMask::GetType(*config.effectRenderer),
                                             layer);
    const bool isAnyones = !MxRenderingLayerMask::IsFighter(layer);
    std::vector<const MxShaderPrewarmEffectMaterials*> kinds;
    for (const MxShaderPrewarmEffectMaterials& kind : _effectKinds) {
        if (!config.Shows(kind.IsOutline)) continue;
        // A renderer outside the fighter layers gets every declared kind that it can show, since
        // no demand is collected for such layers. A fighter's gets only the kinds that some
        // component can apply to it.
        if (isAnyones || _demand[layer].Effects.contains(kind.Name)) kinds.push_back(&kind);
    }
    const auto slots = static_cast<size_t>(std::max(config.subMeshCount, 1));
    const auto& cullModes = const_cast<MxCharacterEffectRendererConfig&>(config).GetCullModes();
    for (size_t first = 0; first < kinds.size(); first += layerCount) {
        const size_t count = std::min(layerCount, kinds.size() - first);
        // The list holds one block of slots for each effect. With 2 slots, 2 effect layers and 3
        // kinds, the first group has 4 materials, where the second kind starts at index 2, and the
        // last group has 2. Slots for which there is no cull mode stay empty.
        MxMaterials materials(slots * count);
        std::vector<std::string> names;
        for (size_t i = 0; i < count; ++i) {
            const MxShaderPrewarmEffectMaterials& kind = *kinds[first + i];
            for (size_t slot = 0; slot < std::min(slots, cullModes.size()); ++slot) {
                materials[i * slots + slot] = kind.For(cullModes[slot]);
            }
            names.push_back(kind.Name);
        }
        for (const bool mirrored : {false, true}) {
            AddTemplate(*config.effectRenderer, &materials, "effect:" + base::Join(names, "+"),
                        mirrored);
        }
    }
}

void MxShaderPrewarmRegistry::CollectEffectConfigsForLayer(
    Layer layer, std::vector<MxCharacterEffectRendererConfig*>& into) const {
    // The layers stay recorded after the window closes, until an Add sees another id, so this
    // check is what keeps them from being returned then.
    if (!MxShaderPrewarmPhase::IsOpen()) return;
    for (const auto& layers : _effectLayers) {
        if (!layers) continue;
        for (MxCharacterEffectRendererConfig& config : layers->rendererConfigs) {
            // The mask has to equal the layer's mask exactly; a renderer that is on further layers
            // too doesn't match. The collected pointers lead into the component's own list, so
            // they last only as long as that list is unchanged.
            if (config.hasOutlines && config.effectRenderer && config.originalRenderer &&
                config.effectRenderer->RenderingLayerMask ==
                    Bits(MxRenderingLayerMask::ToMask(layer))) {
                into.push_back(&config);
            }
        }
    }
}

}  // namespace render
