/*
 * Lets style sheets and layout attributes set the corners and colors of two stacked
 * quadrilaterals. Both ways go through the same two tables of setters, so a new entry there works
 * for both. The fill setters change the shape inherited from TrovShape, while the background
 * setters change _rim.
 */
#include "ui/widgets/base/ComicShape.h"

#include "toolkit/core/Attributes.h"

namespace ui {

namespace {

using toolkit::Color;
using toolkit::Vector2;

// Setters by attribute name. Style sheets use the same names with "--" in front.
constexpr std::pair<const char*, void (ComicShape::*)(Vector2)> Offsets[] = {
    {"fill-offset-top-left", &ComicShape::SetFillOffsetTopLeft},
    {"fill-offset-top-right", &ComicShape::SetFillOffsetTopRight},
    {"fill-offset-bottom-right", &ComicShape::SetFillOffsetBottomRight},
    {"fill-offset-bottom-left", &ComicShape::SetFillOffsetBottomLeft},
    {"background-offset-top-left", &ComicShape::SetBackgroundOffsetTopLeft},
    {"background-offset-top-right", &ComicShape::SetBackgroundOffsetTopRight},
    {"background-offset-bottom-right", &ComicShape::SetBackgroundOffsetBottomRight},
    {"background-offset-bottom-left", &ComicShape::SetBackgroundOffsetBottomLeft}};
constexpr std::pair<const char*, void (ComicShape::*)(ComicShape::AnyColor)> Colors[] = {
    {"fill-color", &ComicShape::SetFillColor},
    {"background-color", &ComicShape::SetBackgroundColor}};

}  // namespace

ComicShape::ComicShape() {
    HasOverlay = useBackgroundImageAsOverlay = false;
    On<toolkit::CustomStyleEvent>([this](auto&) { ReadQuadStyle(); }).Keep();
}

void ComicShape::ReadQuadStyle() {
    for (const auto& [name, set] : Offsets) {
        // A property that isn't set leaves the current offset alone, but text that can't be
        // converted resets it to zero.
        if (const auto text = CustomStyle<std::string>(std::string("--") + name)) {
            (this->*set)(toolkit::ConvertTo<Vector2>(*text).value_or(Vector2()));
        }
    }
    for (const auto& [name, set] : Colors) {
        if (const auto color = CustomStyle<Color>(std::string("--") + name)) (this->*set)(*color);
    }
}

void ComicShape::Draw(toolkit::DrawContext& context) {
    // The rim has to be painted first, because the inherited shape is drawn over it.
    _rim.Paint(context, ContentRect().Size(), nullptr);
    TrovShape::Draw(context);
}

void ComicShape::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovShape::DeclareAttributes(attributes);
    // The second argument carries no data; it just tells the lambda which value type to register.
    // Each setter is captured by value, as the loop variable is gone when an attribute is applied.
    const auto add = [&]<class T>(const auto& table, std::type_identity<T>) {
        for (const auto& [name, set] : table) {
            attributes.Add<T>(name, [set](Element& element, const T& value) {
                (static_cast<ComicShape&>(element).*set)(value);
            });
        }
    };
    add(Offsets, std::type_identity<Vector2>());
    add(Colors, std::type_identity<Color>());
}

}  // namespace ui
