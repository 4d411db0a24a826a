#pragma once

#include <memory>

#include "engine/graphics/Renderer.h"
#include "render/characters/MxCharacterBinding.h"
#include "render/pipeline/MxTransformRequester.h"
#include "render/pipeline/MxValkMesh.h"

namespace render {

using engine::Color, engine::PropertyId, engine::Ref, engine::Vector2;

/// How an object combines with earlier ones of its kind that have the same target.
enum class MxCoalesceMode { Merge, Replace, Reject };
ENUM_NAMES(MxCoalesceMode, Merge, Replace, Reject)

/// Something that is drawn over a character. Each active effect occupies one of the character's
/// effect layers, except that all glowing outlines share one.
class MxCharacterEffect : public MxCharacterBinding {
public:
    virtual ~MxCharacterEffect() = default;

    float weight = 1;  ///< not drawn below 0.01
    FIELDS(MxCharacterEffect, bindingName, weight)

    virtual const base::TypeInfo& Class() const = 0;
    /// Returns null for an unknown class name.
    static std::unique_ptr<MxCharacterEffect> Make(std::string_view className);
};

/// Draws two displaced copies in different colors, like a misprint.
class MxCharacterEffectCrit final : public MxCharacterEffect {
public:
    Color colorA{1, 0, 0, 1}, colorB{0, 0, 1, 1};
    Vector3 offsetA, offsetB;
    OBJECT_FIELDS(MxCharacterEffectCrit, MxCharacterEffect, colorA, colorB, offsetA, offsetB)
};

/// Makes the surface and the rim glow.
class MxCharacterEffectGlow final : public MxCharacterEffect {
public:
    bool specialGlowActive = false;
    Color specialGlowOverrideTint{1, 1, 1, 0};  ///< alpha: weight of the tint
    bool frenselV2 = true;                      ///< false: an older, steeper ramp
    bool frenselSpecialGlowActive = false;
    Color frenselColor{0, 0, 0, 0};
    bool frenselSpecialRamp = true;  ///< use the arena's ramp instead of `frenselRamp`
    Vector2 frenselRamp{0.5f, 1};
    OBJECT_FIELDS(MxCharacterEffectGlow, MxCharacterEffect, specialGlowActive,
                  specialGlowOverrideTint, frenselV2, frenselSpecialGlowActive, frenselColor,
                  frenselSpecialRamp, frenselRamp)
};

/// The glow of special moves, in the character's own color.
class MxCharacterEffectSpecialGlow final : public MxCharacterEffect {
public:
    OBJECT_FIELDS(MxCharacterEffectSpecialGlow, MxCharacterEffect)
};

class MxCharacterEffectOutlineGlow final : public MxCharacterEffect {
public:
    MxCoalesceMode coalesceMode = MxCoalesceMode::Merge;
    Vector3 worldSpaceOffset;
    float screenSpaceRadius = 0.004f;  ///< relative to the picture's height
    float worldSpaceRadius = 0.004f;
    Color color = Color::White;
    OBJECT_FIELDS(MxCharacterEffectOutlineGlow, MxCharacterEffect, coalesceMode, worldSpaceOffset,
                  screenSpaceRadius, worldSpaceRadius, color)
};

struct MxCharacterEffectAttach {
    MxCharacterTransformId transformId = MxCharacterTransformId::Neck;
    Vector3 offset;  ///< in the transform's local space
    FIELDS(MxCharacterEffectAttach, transformId, offset)
};

/// Draws a texture in screen space over the character, as if the character were a window to it.
class MxCharacterEffectScreenSpace final : public MxCharacterEffect {
public:
    struct CharacterProps {
        Ref<engine::Texture> baseTexture, tintTexture;  ///< null: those of the material
        Color baseColor = Color::White;
        Color tint = Color::Black;
        Vector2 tintRamp{0.67f, 1};
        FIELDS(CharacterProps, baseTexture, tintTexture, baseColor, tint, tintRamp)
    };
    /// How the character looks where something hides it.
    struct XrayProps {
        bool enabled = true;
        Color baseColor = Color::White;
        Color tint = Color::Black;
        Vector2 tintRamp{0.67f, 1};
        FIELDS(XrayProps, enabled, baseColor, tint, tintRamp)
    };
    MxCharacterEffectAttach mainTexAttach, tintMaskAttach;
    CharacterProps characterProps;
    XrayProps xrayProps;
    OBJECT_FIELDS(MxCharacterEffectScreenSpace, MxCharacterEffect, mainTexAttach, tintMaskAttach,
                  characterProps, xrayProps)
};

/// The kinds of objects on a fighter's layer.
enum class MxCharacterSubLayerIndex { Hero, Pet, Prop, Count };
ENUM_NAMES(MxCharacterSubLayerIndex, Hero, Pet, Prop)
enum class MxCharacterSubLayerFlags : std::int32_t {
    None = 0,
    Hero = 1,
    Pet = 2,
    Prop = 4,
    All = -1
};
constexpr bool IsFlags(MxCharacterSubLayerFlags) { return true; }

/// Changes how a character and its effects are drawn.
class MxCharacterIntent : public MxCharacterBinding {
public:
    virtual ~MxCharacterIntent() = default;

    float weight = 1;
    FIELDS(MxCharacterIntent, bindingName, weight)

    virtual const base::TypeInfo& Class() const = 0;
    static std::unique_ptr<MxCharacterIntent> Make(std::string_view className);
};

/// Dissolves the character. At full weight nothing of it is left.
class MxCharacterIntentDissolve final : public MxCharacterIntent {
public:
    MxCharacterSubLayerFlags sublayers = MxCharacterSubLayerFlags::All;
    Color bgColor{0, 0, 0, 0};  ///< replaces the dissolved parts
    float transitionSoftness = 1, planarSharpness = 4, patternScale = 1;
    Ref<engine::Texture> pattern;
    OBJECT_FIELDS(MxCharacterIntentDissolve, MxCharacterIntent, sublayers, bgColor,
                  transitionSoftness, planarSharpness, patternScale, pattern)
};

class MxCharacterIntentSuppressEffectLayers final : public MxCharacterIntent {
public:
    OBJECT_FIELDS(MxCharacterIntentSuppressEffectLayers, MxCharacterIntent)
};

class MxCharacterIntentSuppressPencilOutline final : public MxCharacterIntent {
public:
    OBJECT_FIELDS(MxCharacterIntentSuppressPencilOutline, MxCharacterIntent)
};

enum class MxRimLightPropertyMask : std::int32_t {
    None = 0,
    Color = 1,
    Ramp = 2,
    Position = 4,
    DirectionAtten = 8,
    FrenselAtten = 16,
};
constexpr bool IsFlags(MxRimLightPropertyMask) { return true; }

class MxCharacterIntentRimLighting final : public MxCharacterIntent {
public:
    MxCoalesceMode coalesceMode = MxCoalesceMode::Merge;
    MxRimLightPropertyMask enabledProperties = MxRimLightPropertyMask::Color;
    Color color = Color::White;
    Vector2 ramp{0, 1};
    Vector3 position;
    float directionAtten = 1, frenselAtten = 1;
    OBJECT_FIELDS(MxCharacterIntentRimLighting, MxCharacterIntent, coalesceMode, enabledProperties,
                  color, ramp, position, directionAtten, frenselAtten)
};

/// The layers to which a component applies, relative to its own layer. The initial opponent is the
/// one who was active when the component was enabled.
enum class MxCharacterEffectTarget : std::int32_t {
    None = 0,
    Self = 1,
    Teammate = 2,
    Opponents = 4,
    InitialActiveOpponent = 8,
    CurrentActiveOpponent = 16,
    InitialInactiveOpponent = 32,
    CurrentInactiveOpponent = 64,
};
constexpr bool IsFlags(MxCharacterEffectTarget) { return true; }

/// A component that applies something to characters.
template <class T>
class MxCharacterAim : public engine::MxGraphicsComponent<T>, public IMxRenderingLayerComponent {
public:
    MxCharacterEffectTarget targets = MxCharacterEffectTarget::Self;
    MxRenderingLayerIndex InitialActiveOpponent = MxRenderingLayerIndex::RightPrimary;

protected:
    void DoOnEnable() override {
        InitialActiveOpponent = MxRenderingLayerMask::GetActiveOpponent(RenderingLayerIndex);
    }
};

/// Applies its effects as long as it is enabled.
class MxCharacterEffectComponent final : public MxCharacterAim<MxCharacterEffectComponent> {
public:
    std::vector<std::unique_ptr<MxCharacterEffect>> effects;
    OBJECT_FIELDS(MxCharacterEffectComponent, Component, targets, effects)
};

class MxCharacterIntentComponent final : public MxCharacterAim<MxCharacterIntentComponent> {
public:
    std::vector<std::unique_ptr<MxCharacterIntent>> intents;
    OBJECT_FIELDS(MxCharacterIntentComponent, Component, targets, intents)
};

/// A renderer of a character, and the renderer that draws effects over it. The mesh of the effect
/// renderer repeats the original's submeshes for each effect layer, each time followed by the
/// submeshes that are drawn where something hides the character.
struct MxCharacterEffectRendererConfig {
    Ref<engine::Renderer> originalRenderer, effectRenderer;
    int subMeshCount = 0;          ///< of one effect layer
    int originalSubMeshCount = 0;  ///< how many of these are copies of the original's
    /// Outlines and surfaces can have separate effect renderers, since an outline needs fewer
    /// triangles.
    bool hasOutlines = true, hasSurfaces = true;
    FIELDS(MxCharacterEffectRendererConfig, originalRenderer, effectRenderer, subMeshCount,
           originalSubMeshCount, hasOutlines, hasSurfaces)

    bool Shows(bool isOutline) const { return isOutline ? hasOutlines : hasSurfaces; }
    /// Returns the cull mode of each of the original's submeshes.
    const std::vector<MxValkMesh::CullMode>& GetCullModes();

private:
    std::vector<MxValkMesh::CullMode> _cullModes;
};

/// Draws the newest effects that apply to the character's layer.
class MxCharacterEffectLayers final : public MxCharacterPlaces {
public:
    int layerCount = 0;  ///< how many effects are drawn at once
    std::vector<MxCharacterEffectRendererConfig> rendererConfigs;
    OBJECT_FIELDS(MxCharacterEffectLayers, MxCharacterPlaces, layerCount, rendererConfigs)
};

enum class MxVisualStateMode { Default, Dissolve };
ENUM_NAMES(MxVisualStateMode, Default, Dissolve)

struct MxVisualState {
    std::vector<Ref<engine::Material>> materials;
    FIELDS(MxVisualState, materials)
};

/// Switches the materials of its node's renderer while the character dissolves.
class MxVisualStatesComponent final : public engine::MxGraphicsComponent<MxVisualStatesComponent>,
                                      public IMxRenderingLayerComponent {
public:
    int targetStateIndex = 0;
    MxCharacterSubLayerIndex characterSubLayer = MxCharacterSubLayerIndex::Hero;
    std::vector<MxVisualState> defaultStates, dissolveStates;
    OBJECT_FIELDS(MxVisualStatesComponent, Component, targetStateIndex, characterSubLayer,
                  defaultStates, dissolveStates)

    std::vector<MxVisualState>& operator[](MxVisualStateMode mode) {
        return mode == MxVisualStateMode::Dissolve ? dissolveStates : defaultStates;
    }
    /// Returns the layer of the fighter with whom this object dissolves.
    MxRenderingLayerIndex DissolveLayer() const;
    /// Call once a frame.
    void UpdateStates();

private:
    int _currentStateIndex = 0;
    MxVisualStateMode _currentStateMode = MxVisualStateMode::Default;
    engine::PropertySet _mpb;
};

}  // namespace render
