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

// The words of #pragma state. Materials' properties hold their numbers.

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
/// Which faces of triangles aren't drawn.
enum class CullMode { Off, Front, Back };
ENUM_NAMES(CullMode, Off, Front, Back)
/// How the new depth or reference is compared with what is there.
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
/// What becomes of a stencil value. `Sat` stops at the ends, `Wrap` goes on at the other one.
enum class StencilOp { Keep, Zero, Replace, IncrSat, DecrSat, Invert, IncrWrap, DecrWrap };
ENUM_NAMES(StencilOp, Keep, Zero, Replace, IncrSat, DecrSat, Invert, IncrWrap, DecrWrap)

/// One setting of the fixed part of the pipeline: a number, or a material's property that holds it.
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
    StateValue ColorMask = 15;  ///< bits: red is the highest one, alpha the lowest
    StateValue StencilRef = 0, StencilReadMask = 255, StencilWriteMask = 255,
               StencilComp = CompareFunction::Always;
    StateValue StencilPass = StencilOp::Keep, StencilFail = StencilOp::Keep,
               StencilZFail = StencilOp::Keep;
};
/// The numbers that a draw really has, in the order of `PassState`.
using PassNumbers = std::array<float, 14>;

/// Stands in for a pass's own stencil state.
struct StencilState {
    int Reference = 0, ReadMask = 255, WriteMask = 255;
    CompareFunction Compare = CompareFunction::Always;
    StencilOp Pass = StencilOp::Keep, Fail = StencilOp::Keep, ZFail = StencilOp::Keep;
    bool operator==(const StencilState&) const = default;
};

struct ShaderPass {
    std::string Name;
    std::vector<std::pair<PropertyId, std::string>> Tags;
    PropertyId LightMode = -1;  ///< the value of the tag by which passes are chosen
    PassState State;
    int LeastLod = 0, MostLod = 1 << 30;  ///< drawn at these levels of detail
    std::array<int, 3> ComputeGroup{};    ///< zero for passes that draw
    std::string Source;  ///< GLSL, with the parts for VERTEX and FRAGMENT in #ifdef
    mutable DeviceObjectPtr OnDevice;

    std::string_view Tag(PropertyId name) const;
};

/// A program for the graphics device, read from one GLSL file in which #pragma lines say the rest:
///
///     #pragma property _BaseColor Color 1 1 1 1
///     #pragma property _BaseMap Texture white
///     #pragma keywords _ALPHATEST_ON
///     #pragma queue 3000
///     #pragma pass Forward LightMode=Forward
///     #pragma state SrcBlend=SrcAlpha DstBlend=OneMinusSrcAlpha ZWrite=[_ZWrite]
///     #pragma lod 600 999
///
/// What stands before the first pass belongs to all of them. Names of attributes and of what the
/// engine sets by itself are in `ShaderPrelude`. Passes are drawn from the first level of detail on
/// that #pragma lod names, up to the second. A pass that says #pragma compute 8 8 1 is no drawing
/// but a calculation in groups of that size.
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
    /// The pass whose tag has that value; none if there isn't one.
    const ShaderPass* FindPass(PropertyId tag, std::string_view value) const;
    /// The keywords that the shader's text asks for with #ifdef, at most 64.
    const std::vector<PropertyId>& Keywords() const { return _keywords; }
    int RenderQueue() const { return _renderQueue; }

private:
    std::vector<Property> _properties;
    std::vector<ShaderPass> _passes;
    std::vector<PropertyId> _keywords;
    int _renderQueue = 2000;
};

/// What stands before every shader's text.
extern const char* const ShaderPrelude;

}  // namespace engine
