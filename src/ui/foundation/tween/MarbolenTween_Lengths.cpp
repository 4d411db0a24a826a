/*
 * Makes tweens for the inline lengths of an element, such as its place, size, margins and
 * paddings, and for its font size and letter spacing. Two macros write a pair of functions for
 * each property: one starts from the number that is set inline, the other from a number given by
 * the caller. Both hand a reader, a writer and a target to Animate by way of AnimateLength or
 * AnimateNumber. Size differs in that it starts from the current layout, so it also works where no
 * inline size was set.
 */
#include "toolkit/look/Style.h"
#include "ui/foundation/tween/Animate.h"

using toolkit::StyleProperty;

namespace ui::MarbolenTween {

namespace {

/// Reads the number of the inline value, whatever its unit; 0 if it isn't set.
auto NumberOf(StyleProperty property) {
    return [property](Element& element) {
        for (const toolkit::Declaration& set : element.InlineStyle().All()) {
            if (set.Property != property) continue;
            const auto* length = std::get_if<Length>(&set.Value);
            // The value must hold a Length or a float, as std::get throws std::bad_variant_access
            // for any other type.
            return length ? length->Value : std::get<float>(set.Value);
        }
        return 0.f;
    };
}

template <class Get>
Tween AnimateLength(Element& element, StyleProperty property, Get from, float to, Run run,
                    bool isPercentage = false) {
    // The unit applies to the whole run and nothing is converted: the start number is taken to be
    // in this unit too. A property set in percent therefore needs isPercentage to go on from where
    // it is.
    const auto unit = isPercentage ? toolkit::Unit::Percent : toolkit::Unit::Pixel;
    return Animate<float>(
        element, from,
        [property, unit](Element& e, float value) {
            e.InlineStyle().Set(property, Length(value, unit));
        },
        to, std::move(run));
}

// Writes a bare float instead of a Length, which NumberOf reads back through its std::get branch.
template <class Get>
Tween AnimateNumber(Element& element, StyleProperty property, Get from, float to, Run run) {
    return Animate<float>(
        element, from,
        [property](Element& e, float value) { e.InlineStyle().Set(property, value); }, to,
        std::move(run));
}

/// Reads the width or height in the current layout.
auto SideOf(bool height) {
    return [height](Element& element) {
        const toolkit::Rect& place = element.Layout();
        // An element without a place counts as 0, so its size grows from nothing.
        return !toolkit::IsPlaced(place) ? 0.f : height ? place.height : place.width;
    };
}

}  // namespace

// Name becomes both the function and the StyleProperty, so it must be spelled like the enumerator:
// Left yields Left and LeftFromTo, which both write StyleProperty::Left.
#define UI_LENGTH_TWEEN(Name)                                                                      \
    Tween Name(Element& element, float to, float speed, Ease ease, float delay, Callback callback, \
               bool isPercentage) {                                                                \
        return AnimateLength(element, StyleProperty::Name, NumberOf(StyleProperty::Name), to,      \
                             {speed, ease, delay, std::move(callback)}, isPercentage);             \
    }                                                                                              \
    Tween Name##FromTo(Element& element, float from, float to, float speed, Ease ease,             \
                       float delay, Callback callback, bool isPercentage) {                        \
        return AnimateLength(element, StyleProperty::Name, From(from), to,                         \
                             {speed, ease, delay, std::move(callback)}, isPercentage);             \
    }
// Yields the same pair without a choice of unit. AnimateIt decides what is written: AnimateLength
// keeps its default of pixels, AnimateNumber sets a plain number.
#define UI_PIXELS_TWEEN(Name, AnimateIt)                                                  \
    Tween Name(Element& element, float to, float speed, Ease ease, float delay,           \
               Callback callback) {                                                       \
        return AnimateIt(element, StyleProperty::Name, NumberOf(StyleProperty::Name), to, \
                         {speed, ease, delay, std::move(callback)});                      \
    }                                                                                     \
    Tween Name##FromTo(Element& element, float from, float to, float speed, Ease ease,    \
                       float delay, Callback callback) {                                  \
        return AnimateIt(element, StyleProperty::Name, From(from), to,                    \
                         {speed, ease, delay, std::move(callback)});                      \
    }
UI_LENGTH_TWEEN(Left)
UI_LENGTH_TWEEN(Right)
UI_LENGTH_TWEEN(Top)
UI_LENGTH_TWEEN(Bottom)
UI_LENGTH_TWEEN(Width)
UI_LENGTH_TWEEN(Height)
UI_PIXELS_TWEEN(MarginTop, AnimateLength)
UI_PIXELS_TWEEN(MarginRight, AnimateLength)
UI_PIXELS_TWEEN(MarginBottom, AnimateLength)
UI_PIXELS_TWEEN(MarginLeft, AnimateLength)
UI_PIXELS_TWEEN(PaddingLeft, AnimateLength)
UI_PIXELS_TWEEN(PaddingRight, AnimateLength)
UI_PIXELS_TWEEN(FontSize, AnimateNumber)
UI_PIXELS_TWEEN(LetterSpacing, AnimateNumber)

Tween Left(Element& element, const PositionConfiguration& c, Callback callback) {
    return LeftFromTo(element, c.From, c.To, c.Speed, c.Ease, c.Delay, std::move(callback),
                      c.IsPercentage);
}

// Ignores c.From: the movement starts at the inline top value, while Left above does use its From.
Tween TopTo(Element& element, const PositionConfiguration& c, Callback callback) {
    return Top(element, c.To, c.Speed, c.Ease, c.Delay, std::move(callback), c.IsPercentage);
}

Sequence Size(Element& element, Vector2 size, float speed, Ease ease, float delay,
              Callback callback) {
    Sequence sequence = MarbolenTweenSequence();
    // The tween's own delay is 0 because Insert already places it at the delay; giving it in both
    // places would wait twice.
    sequence->Insert(delay, AnimateLength(element, StyleProperty::Width, SideOf(false), size.x,
                                          {speed, ease, 0, {}}));
    // Only the height tween carries the callback, so it runs once. Both sides take equally long,
    // so the width is done by then too: a delay of 0.5 and a speed of 1 end both at 1.5 seconds.
    sequence->Insert(delay, AnimateLength(element, StyleProperty::Height, SideOf(true), size.y,
                                          {speed, ease, 0, std::move(callback)}));
    return sequence;
}

Sequence SizeFromTo(Element& element, Vector2 from, Vector2 to, float speed, Ease ease, float delay,
                    Callback callback) {
    Sequence sequence = MarbolenTweenSequence();
    sequence->Insert(delay, WidthFromTo(element, from.x, to.x, speed, ease));
    // As in Size, the 0 keeps the delay from being applied twice, and the callback hangs on one
    // side only.
    sequence->Insert(delay,
                     HeightFromTo(element, from.y, to.y, speed, ease, 0, std::move(callback)));
    return sequence;
}

}  // namespace ui::MarbolenTween
