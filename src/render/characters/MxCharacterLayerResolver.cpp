/*
 * Works out, for each fighter's layer, which effects and intents apply, and writes the result into
 * the effect renderers' materials and property blocks. `UpdateLayers` drives it: `SortInputs`
 * empties the static per-layer state, gathers intents, then effects, which the intents can weaken.
 * After that each character takes the last entries of its layer, and the visual states fetch their
 * dissolve state. The `Get` functions only read what the latest `UpdateLayers` left behind.
 * Objects later in the component lists win over, or are blended over, earlier ones.
 */
#include "render/characters/MxCharacterLayerResolver.h"

#include <cmath>

#include "base/CompositeFormat.h"
#include "base/Text.h"
#include "engine/core/Node.h"
#include "engine/device/Log.h"
#include "render/characters/MxCharacterVfxProperties.h"
#include "render/pipeline/MxEnvironmentSettings.h"
#include "render/pipeline/MxShaderIds.h"

namespace render {
namespace {

using namespace MxCharacterLayerResolver;
using Layer = MxRenderingLayerIndex;
using engine::Clamp01, engine::Lerp, engine::Material, engine::PropertySet, engine::Vector4;

// Intents and effects below this weight are dropped before they take up an entry or change any
// state.
constexpr float kEffectWeightEpsilon = 0.01f;

/// An effect with its final values for one layer, after the character's overrides.
struct EffectEntry {
    // Not owned. It points into the `effects` of an active component and is set anew each time the
    // entry is reused.
    const MxCharacterEffect* effect = nullptr;
    float weight = 0;
    // Submeshes copied from the original use one of the two cull variants. The submeshes after
    // them use `xrayMaterial`.
    Ref<Material> materialCullBack, materialCullOff, xrayMaterial;
    PropertySet mpb, xrayMpb;
    bool hasXray = false;
};

// Everything gathered for one fighter in one update. All characters on the same layer read the
// same entries, so values specific to one character are written into an entry just before it is
// drawn.
struct CharacterLayer {
    /// Only the first `entryCount` are valid. The others are kept to reuse their memory.
    std::vector<EffectEntry> effectEntries;
    size_t entryCount = 0;
    std::vector<MxCharacterEffectRendererConfig*> ssMaskedRenderers;

    CoalescedOutlineGlow outlineGlow;
    CoalescedIntentState intents;
    // Indexed by `MxCharacterSubLayerIndex`, so that hero, pet and prop can dissolve separately.
    std::array<CoalescedDissolveState, static_cast<size_t>(MxCharacterSubLayerIndex::Count)>
        dissolve;

    void Clear() {
        // Resetting the count is enough for the entries, because `Add` resets an entry when it
        // hands it out again.
        entryCount = 0;
        ssMaskedRenderers.clear();
        outlineGlow = {};
        intents = {};
        dissolve = {};
    }
    // Hands out the next entry. `effect` and `weight` still hold their old values, so the caller
    // must set both. The reference is valid only until the next `Add`, which may reallocate the
    // vector.
    EffectEntry& Add() {
        if (entryCount == effectEntries.size()) effectEntries.emplace_back();
        EffectEntry& entry = effectEntries[entryCount++];
        // A material that the effect doesn't set stays null instead of being left over from
        // whatever used the entry before.
        entry.materialCullBack = entry.materialCullOff = entry.xrayMaterial = nullptr;
        entry.mpb.Clear();
        entry.xrayMpb.Clear();
        entry.hasXray = false;
        return entry;
    }
};

/// Returns null for layers that aren't a fighter's.
CharacterLayer* LayerOf(Layer index) {
    static std::array<CharacterLayer, 4> layers;
    // The subtraction is unsigned, so a layer below the first fighter's wraps to a huge slot. The
    // single comparison below thus rejects layers on both sides of the range.
    const auto slot =
        static_cast<size_t>(index) - static_cast<size_t>(MxRenderingLayerMask::FighterLayerStart);
    return slot < layers.size() ? &layers[slot] : nullptr;
}

constexpr Layer FighterLayers[] = {Layer::LeftPrimary, Layer::LeftSecondary, Layer::RightPrimary,
                                   Layer::RightSecondary};

/// Calls `visit` once for each layer to which the component applies.
template <class Component, class Visit>
void ForEachTarget(const Component& component, Visit&& visit) {
    using enum MxCharacterEffectTarget;
    // One bit for each layer already visited. Targets can overlap: if the initial opponent is
    // still the active one, a component with both flags would otherwise be applied to that layer
    // twice.
    std::uint32_t visited = 0;
    const auto add = [&](MxCharacterEffectTarget target, auto&& get) {
        if (!MxBits::Any(component.targets, target)) return;
        const Layer layer = get();
        const std::uint32_t mask = Bits(MxRenderingLayerMask::ToMask(layer));
        // The fighter test must come first, because `LayerOf` is dereferenced below and returns
        // null for other layers.
        if (!MxRenderingLayerMask::IsFighter(layer) || visited & mask) return;
        visited |= mask;
        visit(layer, *LayerOf(layer));
    };
    const Layer own = component.RenderingLayerIndex, initial = component.InitialActiveOpponent;
    // The teammate is looked up only for a fighter's layer. `Count` stands for no layer.
    const auto mate = [](Layer layer) {
        return MxRenderingLayerMask::IsFighter(layer) ? MxRenderingLayerMask::GetTeammate(layer)
                                                      : Layer::Count;
    };
    const Layer current = MxRenderingLayerMask::GetActiveOpponent(own);
    const bool isRight = MxRenderingLayerMask::IsRightSide(own);
    add(Self, [&] { return own; });
    add(Teammate, [&] { return mate(own); });
    // Without this test, a component on a layer that isn't a fighter's, and so not on the right
    // side, would be applied to both fighters on the right.
    if (MxRenderingLayerMask::IsFighter(own)) {
        add(Opponents, [&] { return isRight ? Layer::LeftPrimary : Layer::RightPrimary; });
        add(Opponents, [&] { return isRight ? Layer::LeftSecondary : Layer::RightSecondary; });
    }
    // This is the opponent stored when the component was enabled, while `current` is determined
    // anew on each call. The two differ once the opponents have switched.
    add(InitialActiveOpponent, [&] { return initial; });
    add(CurrentActiveOpponent, [&] { return current; });
    add(InitialInactiveOpponent, [&] { return mate(initial); });
    add(CurrentInactiveOpponent, [&] { return mate(current); });
}

/// Returns the values that the layer's character supplies for that binding name, or null.
template <class T>
const T* ResolveProvided(const MxCharacterBinding& binding, Layer layer) {
    // An object without a name can't be overridden, so no provider is looked up.
    if (binding.bindingName.empty()) return nullptr;
    auto* const provider = MxCharacterVfxPropertiesProvider::GetProvider(layer);
    return provider ? provider->TryGetProvided<T>(binding.Fingerprint()) : nullptr;
}

/// `of(authored, &Provided::value)` returns the overridden value if there is one, else the authored
/// one.
template <class Provided>
struct Override {
    // Null if the character supplies nothing for this name. Every lookup then returns the authored
    // value.
    const Provided* provided;
    // Returns a reference to one of the two values, so the authored argument must live as long as
    // the result is used. Don't keep the result of a call with a temporary.
    template <class T>
    const T& operator()(const T& authored, MxVfxValue<T> Provided::*value) const {
        return provided && (provided->*value).mode == MxCharacterVfxPropMode::Override
                   ? (provided->*value).value
                   : authored;
    }
};
template <class Provided>
Override<Provided> OverrideOf(const MxCharacterBinding& binding, Layer layer) {
    return {ResolveProvided<Provided>(binding, layer)};
}

Vector4 ToVector(Color c) { return {c.r, c.g, c.b, c.a}; }
Vector4 ToVector(Vector3 v, float w = 0) { return {v.x, v.y, v.z, w}; }
Vector4 ToVector(Vector2 v) { return {v.x, v.y, 0, 0}; }

// Intents

void Add(CharacterLayer& layer, const MxCharacterIntentDissolve& intent, Layer index) {
    using Provided = MxCharacterProvidedDissolve;
    const auto of = OverrideOf<Provided>(intent, index);
    // The whole state is built first and then copied to each chosen sublayer. Dissolves are not
    // blended: a later intent replaces an earlier one completely, including its weight. `ramp`
    // stays empty until `FinalizeDissolve`.
    const CoalescedDissolveState state{
        .mode = MxVisualStateMode::Dissolve,
        .bgColor = of(intent.bgColor, &Provided::bgColor),
        .transitionSoftness = of(intent.transitionSoftness, &Provided::transitionSoftness),
        .planarSharpness = of(intent.planarSharpness, &Provided::planarSharpness),
        .patternScale = of(intent.patternScale, &Provided::patternScale),
        .pattern = of(intent.pattern, &Provided::pattern),
        .ramp = {},
        .weight = intent.weight};
    for (size_t i = 0; i < layer.dissolve.size(); ++i) {
        // Bit i of the flags belongs to sublayer i. `Hero | Prop` is 5, whose bits 0 and 2 select
        // elements 0 and 2 and leave out `Pet`. `All` is -1, which has every bit set.
        if (static_cast<std::uint32_t>(intent.sublayers) >> i & 1) layer.dissolve[i] = state;
    }
}

template <class T>
void Coalesce(Blend<T>& blend, const T& next, float weight, MxCoalesceMode mode) {
    // The first value is taken whatever its mode, even `Reject`. After that, `Reject` matches
    // neither branch and leaves the blend as it is.
    if (blend.weight <= 0 || mode == MxCoalesceMode::Replace) {
        blend = {next, weight};
    } else if (mode == MxCoalesceMode::Merge) {
        // Lays the new value over the old one, which keeps only the share that the new one leaves
        // free. With an old weight of 0.5 and a new one of 0.5, `rest` is 0.25 and `sum` 0.75, so
        // the result is 2/3 new and 1/3 old. At a new weight of 1 the old value vanishes.
        const float rest = Clamp01(blend.weight) * (1 - weight), sum = weight + rest;
        if (sum <= 0) return;
        blend = {next * (weight / sum) + blend.value * (rest / sum), sum};
    }
}

void Add(CharacterLayer& layer, const MxCharacterIntentRimLighting& intent, Layer index) {
    using Provided = MxCharacterProvidedRimLighting;
    using enum MxRimLightPropertyMask;
    // The character can override the property mask and the coalesce mode as well as the values, so
    // it can also switch properties on or off.
    const auto of = OverrideOf<Provided>(intent, index);
    const auto mask = of(intent.enabledProperties, &Provided::enabledProperties);
    // The clamp keeps `1 - weight` in `Coalesce` from becoming negative.
    const auto blend = [&, weight = Clamp01(intent.weight),
                        mode = of(intent.coalesceMode, &Provided::coalesceMode)](
                           MxRimLightPropertyMask property, auto& into, const auto& next) {
        // Each property has its own blend and weight. An intent that enables only `Color` leaves
        // the ramp, position and attenuations of earlier intents alone.
        if (MxBits::Any(mask, property)) Coalesce(into, next, weight, mode);
    };
    CoalescedIntentState& state = layer.intents;
    const auto& color = of(intent.color, &Provided::color);
    // The alpha of the color is dropped. The strength comes from the weight of the blend.
    blend(MxRimLightPropertyMask::Color, state.rimColorBlend, Vector3{color.r, color.g, color.b});
    blend(Ramp, state.rimRampBlend, of(intent.ramp, &Provided::ramp));
    blend(Position, state.rimPosBlend, of(intent.position, &Provided::position));
    blend(DirectionAtten, state.rimDirectionAttenBlend,
          of(intent.directionAtten, &Provided::directionAtten));
    blend(FrenselAtten, state.rimFrenselAttenBlend,
          of(intent.frenselAtten, &Provided::frenselAtten));
}

void AddIntent(CharacterLayer& layer, const MxCharacterIntent& intent, Layer index) {
    // The negated comparison also rejects NaN, which `intent.weight < kEffectWeightEpsilon` would
    // let through.
    if (!(intent.weight >= kEffectWeightEpsilon)) return;
    if (const auto* dissolve = dynamic_cast<const MxCharacterIntentDissolve*>(&intent)) {
        Add(layer, *dissolve, index);
    } else if (const auto* rim = dynamic_cast<const MxCharacterIntentRimLighting*>(&intent)) {
        Add(layer, *rim, index);
    } else if (dynamic_cast<const MxCharacterIntentSuppressEffectLayers*>(&intent)) {
        // The last such intent decides. Weights of several are neither added nor compared.
        layer.intents.suppressEffectLayers = intent.weight;
    } else if (dynamic_cast<const MxCharacterIntentSuppressPencilOutline*>(&intent)) {
        layer.intents.suppressPencilOutline = intent.weight;
    }
}

// Slides a ramp of width `softness` so that it ends at 0 for weight 0 and starts at 1 for weight
// 1. With softness 1, the weights 0, 0.5 and 1 give the ramps {-1, 0}, {0, 1} and {1, 2}. The
// factor `softness + 1` is the distance the ramp has to travel.
void FinalizeDissolve(CoalescedDissolveState& state) {
    const float softness = state.transitionSoftness;
    const float from = (softness + 1) * Clamp01(state.weight) - softness;
    state.ramp = {from, from + softness};
}

// Effects. Each overload chooses the materials of its effect, and the values for their shader.

void Fill(EffectEntry& entry, const MxCharacterEffectCrit& effect, Layer index,
          const MxValkResources& resources) {
    using Provided = MxCharacterProvidedCrit;
    const auto of = OverrideOf<Provided>(effect, index);
    // Both variants are stored, since the choice depends on the cull mode of each submesh, which
    // is known only when a renderer is filled.
    entry.materialCullBack = resources.CharacterEffectCritCullBack;
    entry.materialCullOff = resources.CharacterEffectCritCullOff;
    PropertySet& mpb = entry.mpb;
    mpb.SetVector(MxShaderIds::CharacterEffectColorA,
                  ToVector(of(effect.colorA, &Provided::colorA)));
    mpb.SetVector(MxShaderIds::CharacterEffectColorB,
                  ToVector(of(effect.colorB, &Provided::colorB)));
    mpb.SetVector(MxShaderIds::CharacterEffectOffsetA,
                  ToVector(of(effect.offsetA, &Provided::offsetA)));
    mpb.SetVector(MxShaderIds::CharacterEffectOffsetB,
                  ToVector(of(effect.offsetB, &Provided::offsetB)));
}

/// Returns the range in which the glow along the rim rises from nothing to full strength.
Vector2 SpecialRamp() {
    return MxEnvironmentSettings::GetStylizedShading().specialGlow.frenselSpecialRamp;
}

// Shared by the configurable glow and the special glow, which passes fixed values. Each property
// is set on every call, because the block was cleared by `CharacterLayer::Add`.
void FillGlow(EffectEntry& entry, const MxValkResources& resources, Color frensel, bool isSpecial,
              bool isRimSpecial, Color tint, Vector2 ramp) {
    entry.materialCullBack = resources.CharacterEffectGlowCullBack;
    entry.materialCullOff = resources.CharacterEffectGlowCullOff;
    PropertySet& mpb = entry.mpb;
    mpb.SetVector(MxShaderIds::CharacterEffectFrenselColor, ToVector(frensel));
    mpb.SetFloat(MxShaderIds::CharacterEffectFrenselSpecialGlowAmount, isRimSpecial ? 1 : 0);
    mpb.SetFloat(MxShaderIds::CharacterEffectSpecialGlowAmount, isSpecial ? 1 : 0);
    mpb.SetColor(MxShaderIds::CharacterEffectSpecialGlowOverrideTint, tint);
    mpb.SetVector(MxShaderIds::CharacterEffectFrenselRamp, ToVector(ramp));
}

void Fill(EffectEntry& entry, const MxCharacterEffectGlow& effect, Layer index,
          const MxValkResources& resources) {
    using Provided = MxCharacterProvidedGlow;
    const auto of = OverrideOf<Provided>(effect, index);
    // The arena's ramp is the default. The effect's own ramp, and with it the `frenselV2` switch,
    // matters only if `frenselSpecialRamp` is off.
    Vector2 ramp = SpecialRamp();
    if (!of(effect.frenselSpecialRamp, &Provided::frenselSpecialRamp)) {
        ramp = of(effect.frenselRamp, &Provided::frenselRamp);
        if (!of(effect.frenselV2, &Provided::frenselV2)) {
            // Converts a bound of the older ramp: 0.5 becomes about 0.29, 0.75 becomes 0.5, while
            // 0 and 1 stay the same. `std::max` keeps the root real for bounds above 1, which all
            // become 1.
            const auto v1 = [](float x) { return 1 - std::sqrt(std::max(1 - x, 0.f)); };
            ramp = {v1(ramp.x), v1(ramp.y)};
        }
    }
    FillGlow(entry, resources, of(effect.frenselColor, &Provided::frenselColor),
             of(effect.specialGlowActive, &Provided::specialGlowActive),
             of(effect.frenselSpecialGlowActive, &Provided::frenselSpecialGlowActive),
             of(effect.specialGlowOverrideTint, &Provided::specialGlowOverrideTint), ramp);
}

void Fill(EffectEntry& entry, const MxCharacterEffectScreenSpace& effect, Layer index,
          const MxValkResources& resources) {
    using Provided = MxCharacterProvidedScreenSpace;
    const auto of = OverrideOf<Provided>(effect, index);
    // The visible and the hidden parts use the same shader properties, but in separate blocks, so
    // the two sets of values don't collide.
    const auto fill = [](PropertySet& mpb, Color base, Color tint, Vector2 ramp) {
        mpb.SetColor(MxShaderIds::CharacterEffectBaseColor, base);
        mpb.SetColor(MxShaderIds::CharacterEffectTint, tint);
        mpb.SetVector(MxShaderIds::CharacterEffectTintRamp, ToVector(ramp));
    };
    entry.materialCullBack = resources.CharacterEffectScreenSpaceCullBack;
    entry.materialCullOff = resources.CharacterEffectScreenSpaceCullOff;
    const auto& own = effect.characterProps;
    fill(entry.mpb, of(own.baseColor, &Provided::baseColor), of(own.tint, &Provided::tint),
         of(own.tintRamp, &Provided::tintRamp));
    const auto& xray = effect.xrayProps;
    entry.hasXray = of(xray.enabled, &Provided::xrayEnabled);
    // Without x-ray the submeshes for hidden parts still exist in the mesh, so their slots get a
    // material that draws nothing.
    entry.xrayMaterial =
        entry.hasXray ? resources.CharacterEffectScreenSpaceXray : resources.DrawNothingMaterial;
    if (!entry.hasXray) return;
    fill(entry.xrayMpb, of(xray.baseColor, &Provided::xrayBaseColor),
         of(xray.tint, &Provided::xrayTint), of(xray.tintRamp, &Provided::xrayTintRamp));
}

/// Returns false if the effect changes nothing, or only changes an existing outline.
bool Coalesce(CoalescedOutlineGlow& glow, const MxCharacterEffectOutlineGlow& effect, Layer index,
              float weight) {
    using Provided = MxCharacterProvidedOutlineGlow;
    const auto of = OverrideOf<Provided>(effect, index);
    // Must be read before `glow` is assigned below, since that sets `isInitialized`. It is also
    // the return value, which tells `AddEntry` whether an entry is needed.
    const bool isFirst = !glow.isInitialized;
    const MxCoalesceMode mode = of(effect.coalesceMode, &Provided::coalesceMode);
    // `Reject` gives way only to an existing outline. The first outline is always accepted.
    if (!isFirst && mode == MxCoalesceMode::Reject) return false;
    const CoalescedOutlineGlow next{
        .isInitialized = true,
        .worldSpaceOffset = of(effect.worldSpaceOffset, &Provided::worldSpaceOffset),
        .screenSpaceRadius = of(effect.screenSpaceRadius, &Provided::screenSpaceRadius),
        .worldSpaceRadius = of(effect.worldSpaceRadius, &Provided::worldSpaceRadius),
        .color = of(effect.color, &Provided::color)};
    // Blend from nothing, or from the existing outline.
    const CoalescedOutlineGlow from = isFirst || mode == MxCoalesceMode::Replace
                                          ? CoalescedOutlineGlow{.color = next.color}
                                          : glow;
    // The weight moves the outline from `from` towards `next`. Merging a radius of 0.004 at weight
    // 0.5 into an existing 0.002 gives 0.003. A first or replacing outline starts with its own
    // color, so only its offset and radii grow with the weight, not its hue.
    const float t = Clamp01(weight);
    glow = {.isInitialized = true,
            .worldSpaceOffset = Lerp(from.worldSpaceOffset, next.worldSpaceOffset, t),
            .screenSpaceRadius = Lerp(from.screenSpaceRadius, next.screenSpaceRadius, t),
            .worldSpaceRadius = Lerp(from.worldSpaceRadius, next.worldSpaceRadius, t),
            .color = Lerp(from.color, next.color, t)};
    return isFirst;
}

void AddEntry(CharacterLayer& layer, const MxCharacterEffect& effect, Layer index,
              const MxValkResources& resources) {
    // Relies on all intents having been added already. An effect of weight 0.8 under a suppression
    // of 0.5 counts as 0.4, and under a suppression of 1 it is dropped on the next line.
    const float weight = effect.weight * (1 - layer.intents.suppressEffectLayers);
    if (!(weight >= kEffectWeightEpsilon)) return;
    const auto* const outline = dynamic_cast<const MxCharacterEffectOutlineGlow*>(&effect);
    // Only the first outline passes and gets an entry. Later ones change `outlineGlow` and stop
    // here, so the shared entry keeps the position, `effect` and `weight` of the first.
    if (outline && !Coalesce(layer.outlineGlow, *outline, index, weight)) return;
    EffectEntry& entry = layer.Add();
    entry.effect = &effect;
    entry.weight = weight;
    if (outline) {
        entry.materialCullBack = resources.CharacterEffectOutlineGlowCullBack;
        entry.materialCullOff = resources.CharacterEffectOutlineGlowCullOff;
    } else if (const auto* crit = dynamic_cast<const MxCharacterEffectCrit*>(&effect)) {
        Fill(entry, *crit, index, resources);
    } else if (const auto* glow = dynamic_cast<const MxCharacterEffectGlow*>(&effect)) {
        Fill(entry, *glow, index, resources);
    } else if (const auto* paint = dynamic_cast<const MxCharacterEffectScreenSpace*>(&effect)) {
        Fill(entry, *paint, index, resources);
    } else {
        // Reached by `MxCharacterEffectSpecialGlow`, which has no settings of its own. Surface and
        // rim both glow, and a tint with alpha 0 has no influence. A new effect class without a
        // branch above would also end up here.
        FillGlow(entry, resources, {0, 0, 0, 0}, true, true, {1, 1, 1, 0}, SpecialRamp());
    }
}

// Rebuilds the state of all four layers from the active components. The order of the steps
// matters: clear, add intents, finalize dissolves, add effects.
void SortInputs(const MxValkResources& resources) {
    for (const Layer index : FighterLayers) LayerOf(index)->Clear();
    for (const MxCharacterIntentComponent* each : MxCharacterIntentComponent::ActiveComponents()) {
        ForEachTarget(*each, [&](Layer index, CharacterLayer& layer) {
            for (const auto& intent : each->intents) {
                // The lists can hold null, for instance where `Make` didn't know a class name.
                if (intent) AddIntent(layer, *intent, index);
            }
        });
    }
    // Done once all intents are in, since a later dissolve can still replace an earlier one.
    // Sublayers that don't dissolve keep their default state.
    for (const Layer index : FighterLayers) {
        for (CoalescedDissolveState& state : LayerOf(index)->dissolve) {
            if (state.mode == MxVisualStateMode::Dissolve) FinalizeDissolve(state);
        }
    }
    // Must follow the intents, because `AddEntry` reads `suppressEffectLayers`. The order of the
    // entries is also their age: `UpdateEffectLayers` prefers those at the end.
    for (const MxCharacterEffectComponent* each : MxCharacterEffectComponent::ActiveComponents()) {
        ForEachTarget(*each, [&](Layer index, CharacterLayer& layer) {
            for (const auto& effect : each->effects) {
                if (effect) AddEntry(layer, *effect, index, resources);
            }
        });
    }
}

// Effect layers

Vector3 GetAttachCoord(MxCharacterEffectLayers& character, const MxCharacterEffectAttach& attach) {
    // The id is used as an index below, so values outside `Head` up to `Count` are turned away
    // first.
    if (attach.transformId < MxCharacterTransformId::Head ||
        attach.transformId >= MxCharacterTransformId::Count) {
        return {};
    }
    const engine::Node* const place = character.transforms[attach.transformId].Get();
    // A character that lacks this transform gets a default position instead of failing.
    return place ? place->TransformPoint(attach.offset) : Vector3();
}

/// Sets the values that depend on the character on which the entry is drawn.
void PrepareMaterialsForCharacter(MxCharacterEffectLayers& character, const CharacterLayer& layer,
                                  EffectEntry& entry, float weight) {
    using namespace MxShaderIds;
    // The weight is a parameter because it can be lower than `entry.weight` while the entry fades
    // out.
    entry.mpb.SetFloat(CharacterEffectWeight, weight);
    if (entry.hasXray) entry.xrayMpb.SetFloat(CharacterEffectWeight, weight);
    if (const auto* paint = dynamic_cast<const MxCharacterEffectScreenSpace*>(entry.effect)) {
        const Vector4 at = ToVector(GetAttachCoord(character, paint->mainTexAttach)),
                      tintAt = ToVector(GetAttachCoord(character, paint->tintMaskAttach));
        const auto& props = paint->characterProps;
        // If the effect has no texture, that of the material is used.
        if (props.baseTexture) entry.mpb.Set(CharacterEffectMainTex, props.baseTexture);
        if (props.tintTexture) entry.mpb.Set(CharacterEffectTintMask, props.tintTexture);
        entry.mpb.SetVector(CharacterEffectMainTexAttach, at);
        entry.mpb.SetVector(CharacterEffectTintMaskAttach, tintAt);
        if (entry.hasXray) {
            entry.xrayMpb.SetVector(CharacterEffectMainTexAttach, at);
            entry.xrayMpb.SetVector(CharacterEffectTintMaskAttach, tintAt);
        }
    } else if (dynamic_cast<const MxCharacterEffectOutlineGlow*>(entry.effect)) {
        // Taken from the layer and not from `entry.effect`, which is merely the first of the
        // outlines merged into this glow.
        const CoalescedOutlineGlow& glow = layer.outlineGlow;
        entry.mpb.SetFloat(SsMaskRadiusSs, glow.screenSpaceRadius);
        entry.mpb.SetFloat(SsMaskRadiusWs, glow.worldSpaceRadius);
        entry.mpb.SetVector(SsMaskOffsetWs, ToVector(glow.worldSpaceOffset));
        entry.mpb.SetColor(SsMaskColor, glow.color);
    }
}

/// Returns the properties that an effect's shader takes from the character's own materials.
const std::vector<PropertyId>& PerCharacterProperties(const engine::Shader& shader) {
    // Caches the parsed list for each shader. The returned reference points into this vector, so
    // it is valid only until the next call, which may add or erase elements.
    static std::vector<std::pair<Ref<const engine::Shader>, std::vector<PropertyId>>> known;
    for (const auto& [of, properties] : known) {
        if (of == &shader) return properties;
    }
    // Entries whose shader is gone are removed only when a new shader turns up, so the usual
    // lookup stays a plain search.
    std::erase_if(known, [](const auto& entry) { return !entry.first; });
    // The element is added before the tag is parsed, so an unknown property is reported once and
    // not again on every update.
    auto& properties = known.emplace_back(shader, std::vector<PropertyId>()).second;
    // The names are separated by commas in a tag of the first pass, so the shader must have at
    // least one pass.
    for (std::string_view part :
         base::Split(shader.Passes().front().Tag(MxShaderTagIds::PerCharacterProperties), ',')) {
        // Spaces around names are ignored, and so are empty parts such as that in "A, ,B".
        if ((part = base::Trim(part)).empty()) continue;
        const PropertyId id = engine::ToPropertyId(part);
        // Only properties that the shader has are kept. `CopyCharacterProperties` relies on this
        // when it dereferences `FindProperty` without a test.
        if (shader.FindProperty(id)) {
            properties.push_back(id);
        } else {
            engine::Log::Error(base::CompositeFormat("Failed to find property {0} in {1}",
                                                     std::string(part), shader.Name()));
        }
    }
    return properties;
}

void CopyCharacterProperties(EffectEntry& entry, const Material& original) {
    // The shader of `materialCullBack` determines the list, even for submeshes drawn with
    // `materialCullOff`. The caller makes sure that the material isn't null.
    const engine::Shader* const shader = entry.materialCullBack->Shader();
    if (!shader) return;
    for (const PropertyId id : PerCharacterProperties(*shader)) {
        switch (shader->FindProperty(id)->Type) {
            case engine::PropertyType::Texture:
                entry.mpb.SetTexture(id, original.Properties.GetTexture(id));
                break;
            case engine::PropertyType::Float:
            case engine::PropertyType::Int:
                entry.mpb.SetFloat(id, original.GetFloat(id));
                break;
            // Every other type, colors included, is copied as a vector.
            default:
                entry.mpb.SetVector(id, original.GetVector(id));
        }
    }
}

// Lays out the effect renderer's material slots as one block of `subMeshCount` slots for each
// drawn effect. `originalRenderer` must not be null, which `UpdateEffectLayers` checks.
void UpdateMaterialsAndProperties(MxCharacterEffectRendererConfig& config,
                                  std::span<EffectEntry> drawn) {
    if (!config.effectRenderer) return;
    engine::Renderer& renderer = *config.effectRenderer;
    const auto isShown = [&](const EffectEntry& entry) {
        // The pointer is converted to `bool`, so it is true exactly for outlines.
        return config.Shows(dynamic_cast<const MxCharacterEffectOutlineGlow*>(entry.effect));
    };
    const bool hasAny = std::ranges::any_of(drawn, isShown);
    // The node is hidden if none of the effects is meant for this renderer, and its old materials
    // are left in place.
    renderer.SceneNode().SetActive(hasAny);
    if (!hasAny) return;
    const auto perLayer = static_cast<size_t>(config.subMeshCount);
    // Slots below `own` repeat the original's submeshes, the rest are for hidden parts. The limit
    // also keeps `cullModes[i]` in range, since that list has `originalSubMeshCount` elements.
    const auto own = std::min(static_cast<size_t>(config.originalSubMeshCount), perLayer);
    const auto& cullModes = config.GetCullModes();
    const auto& originals = config.originalRenderer->SharedMaterials;
    // Starting with null leaves the slots of skipped effects empty.
    renderer.SharedMaterials.assign(drawn.size() * perLayer, nullptr);
    for (size_t a = 0; a < drawn.size(); ++a) {
        EffectEntry& entry = drawn[a];
        // Skips the effect but not its slots, so the following effects still match their submeshes
        // in the mesh.
        if (!isShown(entry)) continue;
        for (size_t i = 0; i < perLayer; ++i) {
            // With 5 submeshes per effect, 3 of them copies, submesh 3 of the second effect is
            // slot 1 * 5 + 3 = 8 and gets the x-ray material, as 3 is not below `own`.
            const size_t slot = a * perLayer + i;
            renderer.SharedMaterials[slot] = i >= own ? entry.xrayMaterial
                                             : cullModes[i] == MxValkMesh::CullMode::Back
                                                 ? entry.materialCullBack
                                                 : entry.materialCullOff;
            if (i < own && entry.materialCullBack && i < originals.size() && originals[i]) {
                // Has to come before `SetPropertyBlock`. The block is shared by all submeshes of
                // the entry, so the values of this submesh's material must be in it when its slot
                // is set.
                CopyCharacterProperties(entry, *originals[i]);
            }
            renderer.SetPropertyBlock(i < own ? entry.mpb : entry.xrayMpb, static_cast<int>(slot));
        }
    }
}

void UpdateEffectLayers(MxCharacterEffectLayers& character) {
    CharacterLayer* const layer = LayerOf(character.RenderingLayerIndex);
    if (!layer) return;
    // A negative layer count is treated as 0, which draws nothing.
    const auto most = static_cast<size_t>(std::max(character.layerCount, 0));
    const size_t count = std::min(layer->entryCount, most);
    // Takes the newest entries from the end. With 5 entries and 3 layers these are entries 2, 3
    // and 4, oldest first.
    const std::span<EffectEntry> drawn{layer->effectEntries.data() + (layer->entryCount - count),
                                       count};
    for (size_t i = 0; i < count; ++i) {
        // If all layers are in use, the next effect will replace the first one. Therefore the first
        // one fades out as the last one fades in.
        const bool isLeaving = i == 0 && count == most && most > 1;
        // All entries are prepared before the first renderer is filled, since the renderers
        // receive these property blocks.
        PrepareMaterialsForCharacter(character, *layer, drawn[i],
                                     drawn[i].weight * (isLeaving ? 1 - drawn.back().weight : 1));
    }
    for (MxCharacterEffectRendererConfig& config : character.rendererConfigs) {
        if (config.originalRenderer && config.originalRenderer->SceneNode().ActiveInHierarchy()) {
            if (layer->outlineGlow.isInitialized && config.hasOutlines) {
                // The pointer refers to an element of `rendererConfigs`, so that vector must not
                // be resized while the list is in use. The list is emptied by the next
                // `SortInputs`.
                layer->ssMaskedRenderers.push_back(&config);
            }
            UpdateMaterialsAndProperties(config, drawn);
        } else if (config.effectRenderer) {
            // An effect renderer is hidden together with its original, otherwise the effect would
            // remain without its character.
            config.effectRenderer->SceneNode().SetActive(false);
        }
    }
}

}  // namespace

void MxCharacterLayerResolver::UpdateLayers(const MxScriptableRendererData& data) {
    // Stands in if there are no resources, so that the layers are still cleared and the intents
    // still evaluated.
    static const MxValkResources none;
    SortInputs(data.Resources ? *data.Resources : none);
    for (MxCharacterPlaces* const character : MxCharacterPlaces::ActiveComponents()) {
        // The component list is that of the base class, so places without effect layers have to be
        // skipped.
        if (auto* const layers = dynamic_cast<MxCharacterEffectLayers*>(character)) {
            UpdateEffectLayers(*layers);
        }
    }
    // Comes after `SortInputs`, since each component asks for the dissolve state computed there.
    for (MxVisualStatesComponent* const states : MxVisualStatesComponent::ActiveComponents()) {
        states->UpdateStates();
    }
}

const std::vector<MxCharacterEffectRendererConfig*>& MxCharacterLayerResolver::GetSsMaskRenderers(
    Layer index) {
    // Static because the function returns a reference, which must outlive the call for other
    // layers too.
    static const std::vector<MxCharacterEffectRendererConfig*> none;
    const CharacterLayer* const layer = LayerOf(index);
    return layer ? layer->ssMaskedRenderers : none;
}

CoalescedOutlineGlow MxCharacterLayerResolver::GetCoalescedOutlineGlow(Layer index) {
    const CharacterLayer* const layer = LayerOf(index);
    return layer ? layer->outlineGlow : CoalescedOutlineGlow();
}

CoalescedIntentState MxCharacterLayerResolver::GetCoalescedIntentState(Layer index) {
    const CharacterLayer* const layer = LayerOf(index);
    return layer ? layer->intents : CoalescedIntentState();
}

CoalescedDissolveState MxCharacterLayerResolver::GetCoalescedDissolveState(
    Layer index, MxCharacterSubLayerIndex subLayer) {
    const CharacterLayer* const layer = LayerOf(index);
    const auto i = static_cast<size_t>(subLayer);
    // `Count` and values beyond it give the default state, as do layers that aren't a fighter's.
    return layer && i < layer->dissolve.size() ? layer->dissolve[i] : CoalescedDissolveState();
}

}  // namespace render
