#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "toolkit/look/Atom.h"
#include "toolkit/look/Geometry.h"

namespace toolkit {

class Image;
using ImagePtr = std::shared_ptr<Image>;

enum class Unit : uint8_t { Pixel, Percent, Auto };

/// A length in panel units, a percentage, or "auto". Limits such as `max-width` can be "none",
/// which is the same as "auto".
struct Length {
    float Value = 0;
    Unit In = Unit::Pixel;

    constexpr Length() = default;
    constexpr Length(float pixels) : Value(pixels) {}
    constexpr Length(float value, Unit unit) : Value(value), In(unit) {}
    static constexpr Length Percent(float value) { return {value, Unit::Percent}; }
    static constexpr Length Auto() { return {0, Unit::Auto}; }

    friend bool operator==(const Length&, const Length&) = default;
    bool IsAuto() const { return In == Unit::Auto; }
    /// Returns the length in panel units. Percentages refer to `whole`; "auto" returns `none`.
    float Of(float whole, float none = 0) const {
        return In == Unit::Pixel ? Value : In == Unit::Percent ? Value * whole / 100 : none;
    }
};

struct Translation {
    Length x, y;
    float z = 0;

    friend bool operator==(const Translation&, const Translation&) = default;
};

struct Origin {
    Length x = Length::Percent(50), y = Length::Percent(50);

    friend bool operator==(const Origin&, const Origin&) = default;
};

enum class Display : uint8_t { Flex, None };
enum class Visibility : uint8_t { Visible, Hidden };
enum class Overflow : uint8_t { Visible, Hidden };
enum class Position : uint8_t { Relative, Absolute };
enum class FlexDirection : uint8_t { Column, ColumnReverse, Row, RowReverse };
enum class FlexWrap : uint8_t { NoWrap, Wrap, WrapReverse };
enum class Justify : uint8_t { FlexStart, Center, FlexEnd, SpaceBetween, SpaceAround, SpaceEvenly };
enum class Align : uint8_t { Auto, FlexStart, Center, FlexEnd, Stretch };
enum class WhiteSpace : uint8_t { Normal, NoWrap, Pre, PreWrap };
enum class FontWeight : uint8_t { Normal, Bold };
enum class FontStyle : uint8_t { Normal, Italic };
enum class TextTransform : uint8_t { None, Uppercase };
enum class ImageFit : uint8_t { Stretch, Contain, Cover };
enum class TextAlign : uint8_t {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};

/// Replaces the usual appearance of an element by an effect with named numbers and colors. Elements
/// share materials. To change one, pass a modified copy to `Element::InlineStyle().SetMaterial`.
struct Material {
    std::string Name;
    std::map<std::string, float> Floats;
    std::map<std::string, Color> Colors;
};
using MaterialPtr = std::shared_ptr<const Material>;

/// The names of an enumeration's values in style sheets and markup, in the order of the values.
template <class E>
struct EnumNames;

#define TOOLKIT_ENUM_NAMES(E, ...)                               \
    template <>                                                  \
    struct EnumNames<E> {                                        \
        static constexpr std::string_view All[] = {__VA_ARGS__}; \
    }

TOOLKIT_ENUM_NAMES(Display, "flex", "none");
TOOLKIT_ENUM_NAMES(Visibility, "visible", "hidden");
TOOLKIT_ENUM_NAMES(Overflow, "visible", "hidden");
TOOLKIT_ENUM_NAMES(Position, "relative", "absolute");
TOOLKIT_ENUM_NAMES(FlexDirection, "column", "column-reverse", "row", "row-reverse");
TOOLKIT_ENUM_NAMES(FlexWrap, "nowrap", "wrap", "wrap-reverse");
TOOLKIT_ENUM_NAMES(Justify, "flex-start", "center", "flex-end", "space-between", "space-around",
                   "space-evenly");
TOOLKIT_ENUM_NAMES(Align, "auto", "flex-start", "center", "flex-end", "stretch");
TOOLKIT_ENUM_NAMES(WhiteSpace, "normal", "nowrap", "pre", "pre-wrap");
TOOLKIT_ENUM_NAMES(FontWeight, "normal", "bold");
TOOLKIT_ENUM_NAMES(FontStyle, "normal", "italic");
TOOLKIT_ENUM_NAMES(TextTransform, "none", "uppercase");
TOOLKIT_ENUM_NAMES(ImageFit, "stretch", "contain", "cover");
TOOLKIT_ENUM_NAMES(TextAlign, "upper-left", "upper-center", "upper-right", "middle-left",
                   "middle-center", "middle-right", "lower-left", "lower-center", "lower-right");

}  // namespace toolkit
