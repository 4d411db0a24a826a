#pragma once

#include <optional>
#include <variant>
#include <vector>

#include "toolkit/look/StyleProperties.h"
#include "toolkit/look/StyleTypes.h"

namespace toolkit {

class Element;

#define TOOLKIT_FIELD(type, name, sheetName, initial) type name = initial;
struct TextStyle {
    TOOLKIT_TEXT_STYLES(TOOLKIT_FIELD)
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};
struct InkStyle {
    TOOLKIT_INK_STYLES(TOOLKIT_FIELD)
    friend bool operator==(const InkStyle&, const InkStyle&) = default;
};
struct BoxStyle {
    TOOLKIT_BOX_STYLES(TOOLKIT_FIELD)
    friend bool operator==(const BoxStyle&, const BoxStyle&) = default;
};
struct PaintStyle {
    TOOLKIT_PAINT_STYLES(TOOLKIT_FIELD)
    friend bool operator==(const PaintStyle&, const PaintStyle&) = default;
};
struct PlaceStyle {
    TOOLKIT_PLACE_STYLES(TOOLKIT_FIELD)
    friend bool operator==(const PlaceStyle&, const PlaceStyle&) = default;
};
#undef TOOLKIT_FIELD

/// The style that applies to an element. In increasing order of precedence, it combines initial
/// values, inherited values of the parent, matching rules, and inline values. Lengths are as
/// specified; `Element::Layout` contains sizes in panel units.
struct Resolved : TextStyle, InkStyle, BoxStyle, PaintStyle, PlaceStyle {};

enum class StyleProperty : uint8_t {
#define TOOLKIT_VALUE(type, name, sheetName, initial) name,
    TOOLKIT_ALL_STYLES(TOOLKIT_VALUE)
#undef TOOLKIT_VALUE
        Count
};

/// Enumerations are stored as numbers.
using StyleValue = std::variant<float, int, Length, Color, Vector3, Translation, Origin, Atom,
                                ImagePtr, MaterialPtr>;

/// A property and its value, from a rule or an inline style.
struct Declaration {
    StyleProperty Property;
    StyleValue Value;
};

/// Sets the property in `style`. If a property is declared several times, the last one wins.
void Apply(const Declaration& declaration, Resolved& style);
StyleValue ValueOf(const Resolved& style, StyleProperty property);

/// An element's inline style, which code (or a "style" attribute) sets on the element itself. It
/// overrides all style sheets and takes effect immediately. Setting a property to `std::nullopt`
/// removes the inline value. Properties that aren't set return their initial value, or 0 for
/// lengths.
class Style {
public:
    explicit Style(Element& element) : _element(&element) {}
    Style(const Style&) = delete;
    Style& operator=(const Style&) = delete;

#define TOOLKIT_PROPERTY(type, name, sheetName, initial)                                     \
    type name() const {                                                                      \
        const StyleValue* value = Find(StyleProperty::name);                                 \
        return value ? From<type>(*value) : Unset<type>(initial);                            \
    }                                                                                        \
    void Set##name(std::optional<type> value) {                                              \
        value ? Set(StyleProperty::name, To(std::move(*value))) : Drop(StyleProperty::name); \
    }
    TOOLKIT_ALL_STYLES(TOOLKIT_PROPERTY)
#undef TOOLKIT_PROPERTY

    bool IsSet(StyleProperty property) const { return Find(property) != nullptr; }
    void Set(StyleProperty property, StyleValue value);
    void Drop(StyleProperty property);
    const std::vector<Declaration>& All() const { return _set; }

    // Shortcuts that set several properties at once.
    void SetMargin(std::optional<Length> all);
    void SetPadding(std::optional<Length> all);
    void SetInset(std::optional<Length> all);
    void SetBorderWidth(std::optional<float> all);
    void SetBorderColor(std::optional<toolkit::Color> all);
    void SetBorderRadius(std::optional<Length> all);

    template <class T>
    static T From(const StyleValue& value) {
        if constexpr (std::is_enum_v<T>) {
            return static_cast<T>(std::get<int>(value));
        } else {
            return std::get<T>(value);
        }
    }
    template <class T>
    static StyleValue To(T value) {
        if constexpr (std::is_enum_v<T>) {
            return static_cast<int>(value);
        } else {
            return value;
        }
    }

private:
    template <class T>
    static T Unset(T initial) {
        if constexpr (std::is_same_v<T, Length>) {
            return {};
        } else {
            return initial;
        }
    }
    const StyleValue* Find(StyleProperty property) const;

    Element* _element;
    std::vector<Declaration> _set;
};

}  // namespace toolkit
