/*
 * Defines values that a character can hand to its effects, each paired with a mode that says
 * whether it counts. The classes hold data only; MxCharacterVfxPropertiesProvider finds an
 * instance by the fingerprint of its binding, and the material properties of characters use the
 * same value-and-mode pairs.
 */
#pragma once

#include "render/characters/MxCharacterEffects.h"

namespace render {

/// Whether a value is unused, is used but defined elsewhere, or overrides the authored one.
enum class MxCharacterVfxPropMode { Disabled, Enabled, Override };
ENUM_NAMES(MxCharacterVfxPropMode, Disabled, Enabled, Override)

template <class T>
struct MxVfxValue {
    // Starts as Disabled, so setting just the value doesn't turn it into an override.
    MxCharacterVfxPropMode mode = MxCharacterVfxPropMode::Disabled;
    T value{};
    FIELDS(MxVfxValue, mode, value)
};
using MxVfxColor = MxVfxValue<Color>;
using MxVfxTexture = MxVfxValue<Ref<engine::Texture>>;
using MxVfxFloat = MxVfxValue<float>;
using MxVfxVector2 = MxVfxValue<Vector2>;
using MxVfxVector3 = MxVfxValue<Vector3>;
using MxVfxBool = MxVfxValue<bool>;
using MxVfxCoalesceMode = MxVfxValue<MxCoalesceMode>;
using MxVfxRimLightMask = MxVfxValue<MxRimLightPropertyMask>;

/// Values that a character supplies to effects and intents of the same binding name. Overridden
/// values replace the authored ones. There is one class for each kind of effect or intent.
class MxCharacterProvided : public MxCharacterBinding {
public:
    // Make returns ownership through a pointer to this base, so deleting a derived object needs a
    // virtual destructor.
    virtual ~MxCharacterProvided() = default;

    FIELDS(MxCharacterProvided, bindingName)

    virtual const base::TypeInfo& Class() const = 0;
    /// Returns null for an unknown class name.
    static std::unique_ptr<MxCharacterProvided> Make(std::string_view className);
};

// Each value has its own mode, so a character can override one color and leave the other color and
// both offsets alone.
class MxCharacterProvidedCrit final : public MxCharacterProvided {
public:
    MxVfxColor colorA, colorB;
    MxVfxVector3 offsetA, offsetB;
    OBJECT_FIELDS(MxCharacterProvidedCrit, MxCharacterProvided, colorA, colorB, offsetA, offsetB)
};

// The switches have a mode as well as a value: Override with false supplies "off", which differs
// from Disabled.
class MxCharacterProvidedGlow final : public MxCharacterProvided {
public:
    MxVfxBool specialGlowActive;
    MxVfxColor specialGlowOverrideTint;
    MxVfxBool frenselV2, frenselSpecialGlowActive;
    MxVfxColor frenselColor;
    MxVfxBool frenselSpecialRamp;
    MxVfxVector2 frenselRamp;
    OBJECT_FIELDS(MxCharacterProvidedGlow, MxCharacterProvided, specialGlowActive,
                  specialGlowOverrideTint, frenselV2, frenselSpecialGlowActive, frenselColor,
                  frenselSpecialRamp, frenselRamp)
};

// Holds the quantities of CoalescedOutlineGlow, plus a mode for combining them.
class MxCharacterProvidedOutlineGlow final : public MxCharacterProvided {
public:
    MxVfxCoalesceMode coalesceMode;
    MxVfxColor color;
    MxVfxFloat screenSpaceRadius, worldSpaceRadius;
    MxVfxVector3 worldSpaceOffset;
    OBJECT_FIELDS(MxCharacterProvidedOutlineGlow, MxCharacterProvided, coalesceMode, color,
                  screenSpaceRadius, worldSpaceRadius, worldSpaceOffset)
};

// The xray colors and ramp are separate from the normal set, so overriding one set leaves the
// other untouched.
class MxCharacterProvidedScreenSpace final : public MxCharacterProvided {
public:
    MxVfxColor baseColor, tint;
    MxVfxVector2 tintRamp;
    MxVfxBool xrayEnabled;
    MxVfxColor xrayBaseColor, xrayTint;
    MxVfxVector2 xrayTintRamp;
    OBJECT_FIELDS(MxCharacterProvidedScreenSpace, MxCharacterProvided, baseColor, tint, tintRamp,
                  xrayEnabled, xrayBaseColor, xrayTint, xrayTintRamp)
};

// Covers the look of the dissolve only. The mode, ramp and weight found in CoalescedDissolveState
// can't be supplied here.
class MxCharacterProvidedDissolve final : public MxCharacterProvided {
public:
    MxVfxColor bgColor;
    MxVfxFloat transitionSoftness, planarSharpness, patternScale;
    MxVfxTexture pattern;
    OBJECT_FIELDS(MxCharacterProvidedDissolve, MxCharacterProvided, bgColor, transitionSoftness,
                  planarSharpness, patternScale, pattern)
};

// The mask has a mode of its own, apart from the modes of the five rim values. Those five are the
// same quantities that CoalescedIntentState blends into a team's rim light.
class MxCharacterProvidedRimLighting final : public MxCharacterProvided {
public:
    MxVfxCoalesceMode coalesceMode;
    MxVfxRimLightMask enabledProperties;
    MxVfxColor color;
    MxVfxVector2 ramp;
    MxVfxVector3 position;
    MxVfxFloat directionAtten, frenselAtten;
    OBJECT_FIELDS(MxCharacterProvidedRimLighting, MxCharacterProvided, coalesceMode,
                  enabledProperties, color, ramp, position, directionAtten, frenselAtten)
};

}  // namespace render
