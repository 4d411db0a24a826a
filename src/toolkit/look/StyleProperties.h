/*
 * Defines the style properties once, as lists that Style.h expands with different macros into the
 * fields of the style structs, the values of StyleProperty and the accessors of Style. A new line
 * in a group thus adds the property in these places together. Its type must be an enumeration or
 * one of the alternatives of StyleValue, because Style converts values with From and To. Types are
 * written with their namespace where the property has the same name, since the field would
 * otherwise hide the type. An initial value with commas needs parentheses, or the preprocessor
 * would split it into several arguments.
 */
#pragma once

// All style properties: X(type, Name, "name in style sheets", initial value), grouped by what has
// to be updated after a change.

/// Inherited. A change requires a new layout of texts.
#define TOOLKIT_TEXT_STYLES(X)                                     \
    X(Atom, FontFamily, "font-family", Atom())                     \
    X(float, FontSize, "font-size", 12)                            \
    X(Length, LineHeight, "line-height", Length::Auto())           \
    X(float, LetterSpacing, "letter-spacing", 0)                   \
    X(toolkit::FontWeight, FontWeight, "font-weight", {})          \
    X(toolkit::FontStyle, FontStyle, "font-style", {})             \
    X(toolkit::TextTransform, TextTransform, "text-transform", {}) \
    X(toolkit::WhiteSpace, WhiteSpace, "white-space", {})

/// Inherited. A change requires repainting.
#define TOOLKIT_INK_STYLES(X)                                                    \
    X(toolkit::Color, Color, "color", toolkit::Color::Black)                     \
    X(toolkit::Color, OutlineColor, "text-outline-color", toolkit::Color::Clear) \
    X(float, OutlineWidth, "text-outline-width", 0)                              \
    X(toolkit::TextAlign, TextAlign, "text-align", {})                           \
    X(toolkit::Visibility, Visibility, "visibility", {})

/// A change requires a new layout.
#define TOOLKIT_BOX_STYLES(X)                                      \
    X(Length, Left, "left", Length::Auto())                        \
    X(Length, Top, "top", Length::Auto())                          \
    X(Length, Right, "right", Length::Auto())                      \
    X(Length, Bottom, "bottom", Length::Auto())                    \
    X(Length, Width, "width", Length::Auto())                      \
    X(Length, Height, "height", Length::Auto())                    \
    X(Length, MinWidth, "min-width", Length::Auto())               \
    X(Length, MinHeight, "min-height", Length::Auto())             \
    X(Length, MaxWidth, "max-width", Length::Auto())               \
    X(Length, MaxHeight, "max-height", Length::Auto())             \
    X(Length, MarginLeft, "margin-left", {})                       \
    X(Length, MarginTop, "margin-top", {})                         \
    X(Length, MarginRight, "margin-right", {})                     \
    X(Length, MarginBottom, "margin-bottom", {})                   \
    X(Length, PaddingLeft, "padding-left", {})                     \
    X(Length, PaddingTop, "padding-top", {})                       \
    X(Length, PaddingRight, "padding-right", {})                   \
    X(Length, PaddingBottom, "padding-bottom", {})                 \
    X(float, BorderLeftWidth, "border-left-width", 0)              \
    X(float, BorderTopWidth, "border-top-width", 0)                \
    X(float, BorderRightWidth, "border-right-width", 0)            \
    X(float, BorderBottomWidth, "border-bottom-width", 0)          \
    X(float, FlexGrow, "flex-grow", 0)                             \
    X(float, FlexShrink, "flex-shrink", 1)                         \
    X(Length, FlexBasis, "flex-basis", Length::Auto())             \
    X(toolkit::Display, Display, "display", {})                    \
    X(toolkit::Position, Position, "position", {})                 \
    X(toolkit::FlexDirection, FlexDirection, "flex-direction", {}) \
    X(toolkit::FlexWrap, FlexWrap, "flex-wrap", {})                \
    X(Justify, JustifyContent, "justify-content", {})              \
    X(Align, AlignItems, "align-items", Align::Stretch)            \
    X(Align, AlignSelf, "align-self", {})                          \
    X(Align, AlignContent, "align-content", Align::FlexStart)      \
    X(toolkit::Overflow, Overflow, "overflow", {})

/// A change requires repainting the element.
#define TOOLKIT_PAINT_STYLES(X)                                                        \
    X(toolkit::Color, BackgroundColor, "background-color", toolkit::Color::Clear)      \
    X(Atom, BackgroundShape, "background-shape", Atom())                               \
    X(ImagePtr, BackgroundImage, "background-image", {})                               \
    X(toolkit::Color, BackgroundTint, "background-tint", toolkit::Color::White)        \
    X(ImageFit, BackgroundFit, "background-fit", {})                                   \
    X(toolkit::Color, BorderLeftColor, "border-left-color", toolkit::Color::Clear)     \
    X(toolkit::Color, BorderTopColor, "border-top-color", toolkit::Color::Clear)       \
    X(toolkit::Color, BorderRightColor, "border-right-color", toolkit::Color::Clear)   \
    X(toolkit::Color, BorderBottomColor, "border-bottom-color", toolkit::Color::Clear) \
    X(Length, TopLeftRadius, "border-top-left-radius", {})                             \
    X(Length, TopRightRadius, "border-top-right-radius", {})                           \
    X(Length, BottomRightRadius, "border-bottom-right-radius", {})                     \
    X(Length, BottomLeftRadius, "border-bottom-left-radius", {})

/// A change only affects how the painted element is placed.
#define TOOLKIT_PLACE_STYLES(X)                        \
    X(float, Opacity, "opacity", 1)                    \
    X(Translation, Translate, "translate", {})         \
    X(Vector3, Rotate, "rotate", {})                   \
    X(Vector3, Scale, "scale", (Vector3{1, 1, 1}))     \
    X(Origin, TransformOrigin, "transform-origin", {}) \
    X(float, Blur, "blur", 0)                          \
    X(float, Grayscale, "grayscale", 0)                \
    X(MaterialPtr, Material, "material", {})

// The order of the groups and of their lines determines the numbers in StyleProperty: the text
// styles get 0 to 7, the ink styles 8 to 12, and the box styles start with Left at 13. Inserting a
// line shifts the numbers after it. A name may occur in one group only, because it becomes an
// enumerator, and Resolved inherits the fields of all five structs. The lists put nothing between
// their items, so the macro passed as X has to supply its own comma or semicolon. StyleProperty is
// stored in 8 bits, which leaves room for at most 255 properties besides Count.
#define TOOLKIT_ALL_STYLES(X) \
    TOOLKIT_TEXT_STYLES(X)    \
    TOOLKIT_INK_STYLES(X)     \
    TOOLKIT_BOX_STYLES(X)     \
    TOOLKIT_PAINT_STYLES(X)   \
    TOOLKIT_PLACE_STYLES(X)
