#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.h"
#include "engine/graphics/Properties.h"

namespace engine {

enum class PropertyType { Float = 0, Int = 1, Vector = 2, Color = 3, Texture = 4 };

// The values for #pragma state. Properties of materials contain them as numbers.

enum class BlendFactor {
    Zero,
    One,
    DstColor,
    SrcColor,
    OneMinusDstColor,
    SrcAlpha,
    OneMinusSrcColor,
    DstAlpha,
    OneMinusDstAlpha,
    SrcAlphaSaturate,
    OneMinusSrcAlpha,
};
ENUM_NAMES(BlendFactor, Zero, One, DstColor, SrcColor, OneMinusDstColor, SrcAlpha, OneMinusSrcColor,
           DstAlpha, OneMinusDstAlpha, SrcAlphaSaturate, OneMinusSrcAlpha)
enum class BlendOp { Add, Subtract, ReverseSubtract, Min, Max };
ENUM_NAMES(BlendOp, Add, Subtract, ReverseSubtract, Min, Max)
/// The faces of triangles that aren't drawn.
enum class CullMode { Off, Front, Back };
ENUM_NAMES(CullMode, Off, Front, Back)
/// How the new depth or the reference value is compared with the existing one.
enum class CompareFunction {
    Disabled,
    Never,
    Less,
    Equal,
    LEqual,
    Greater,
    NotEqual,
    GEqual,
    Always,
};
ENUM_NAMES(CompareFunction, Disabled, Never, Less, Equal, LEqual, Greater, NotEqual, GEqual, Always)
/// How a stencil value is changed. `Sat` stops at the limits, `Wrap` wraps around.
enum class StencilOp { Keep, Zero, Replace, IncrSat, DecrSat, Invert, IncrWrap, DecrWrap };
ENUM_NAMES(StencilOp, Keep, Zero, Replace, IncrSat, DecrSat, Invert, IncrWrap, DecrWrap)

/// A setting of the fixed-function pipeline: a number, or the property of the material that
/// contains it.
struct StateValue {
    float Value = 0;
    PropertyId Property = -1;

    constexpr StateValue(float value, PropertyId property = -1)
        : Value(value), Property(property) {}
    template <class Enum>
    requires std::is_enum_v<Enum>
    constexpr StateValue(Enum value) : Value(static_cast<float>(value)) {}
};

struct PassState {
    StateValue SrcBlend = BlendFactor::One, DstBlend = BlendFactor::Zero,
               BlendOp = engine::BlendOp::Add;
    StateValue ZWrite = 1, ZTest = CompareFunction::LEqual, Cull = CullMode::Back;
    StateValue ColorMask = 15;  ///< bits, from red (highest) to alpha (lowest)
    StateValue StencilRef = 0, StencilReadMask = 255, StencilWriteMask = 255,
               StencilComp = CompareFunction::Always;
    StateValue StencilPass = StencilOp::Keep, StencilFail = StencilOp::Keep,
               StencilZFail = StencilOp::Keep;
};
/// The actual numbers for a draw, in the order of `PassState`.
using PassNumbers = std::array<float, 14>;

/// Replaces the stencil state of a pass.
struct StencilState {
    int Reference = 0, ReadMask = 255, WriteMask = 255;
    CompareFunction Compare = CompareFunction::Always;
    StencilOp Pass = StencilOp::Keep, Fail = StencilOp::Keep, ZFail = StencilOp::Keep;
    bool operator==(const StencilState&) const = default;
};

struct ShaderPass {
    std::string Name;
    std::vector<std::pair<PropertyId, std::string>> Tags;
    PropertyId LightMode = -1;  ///< the value of the tag that selects passes
    PassState State;
    int LeastLod = 0, MostLod = 1 << 30;  ///< levels of detail at which the pass is drawn
    std::array<int, 3> ComputeGroup{};    ///< zero for passes that draw
    /// GLSL, with #ifdef VERTEX and #ifdef FRAGMENT for the two stages.
    std::string Source;
    mutable DeviceObjectPtr OnDevice;

    std::string_view Tag(PropertyId name) const;
};

/// A program for the graphics device. It is read from a GLSL file, in which #pragma lines contain
/// everything else:
///
///     #pragma property _BaseColor Color 1 1 1 1
///     #pragma property _BaseMap Texture white
///     #pragma keywords _ALPHATEST_ON
///     #pragma queue 3000
///     #pragma pass Forward LightMode=Forward
///     #pragma state SrcBlend=SrcAlpha DstBlend=OneMinusSrcAlpha ZWrite=[_ZWrite]
///     #pragma lod 600 999
///
/// Text before the first pass is part of all passes. `ShaderPrelude` declares the vertex attributes
/// and the values that the engine sets. A pass is drawn at levels of detail from the first to the
/// second number of #pragma lod. A pass with #pragma compute 8 8 1 is a compute shader with work
/// groups of that size.
class Shader final : public Object {
public:
    /// Throws `FormatError`.
    Shader(std::string name, std::string_view text);

    struct Property {
        PropertyId Id;
        PropertyType Type;
        Vector4 Default;
        std::string DefaultTexture;  ///< white, black, grey or bump
    };
    const std::vector<Property>& Properties() const { return _properties; }
    const Property* FindProperty(PropertyId id) const;
    const std::vector<ShaderPass>& Passes() const { return _passes; }
    /// Returns the pass whose tag has that value, or null if there is none.
    const ShaderPass* FindPass(PropertyId tag, std::string_view value) const;
    /// The keywords that the shader's text checks with #ifdef, at most 64.
    const std::vector<PropertyId>& Keywords() const { return _keywords; }
    int RenderQueue() const { return _renderQueue; }

private:
    std::vector<Property> _properties;
    std::vector<ShaderPass> _passes;
    std::vector<PropertyId> _keywords;
    int _renderQueue = 2000;
};

/// The text that precedes every shader.
extern const char* const ShaderPrelude;

}  // namespace engine
