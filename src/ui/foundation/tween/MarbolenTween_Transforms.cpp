/*
 * Makes tweens for the position, scale, rotation and inline translation of an element, and shakes
 * it. Position, scale and rotation are written as whole vectors, so a function that moves one axis
 * reads the others when it is called and writes them back along with its own. Nearly everything
 * goes through Animate with a reader for the start and a writer for each new value. The two shakes
 * use the engine's shake tween directly and look after the element's lifetime themselves.
 */
#include <cmath>

#include "ui/foundation/tween/Animate.h"

namespace ui::MarbolenTween {

namespace {

// The functions below give the element's methods the form that Animate takes: a reader gets the
// element, a writer gets the element and the new value.
Vector3 Position(Element& element) { return element.TransformPosition(); }
void SetPosition(Element& element, Vector3 value) { element.SetTransformPosition(value); }
Vector3 ScaleNow(Element& element) { return element.TransformScale(); }
void SetScale(Element& element, Vector3 value) { element.SetTransformScale(value); }
void SetRotation(Element& element, Vector3 degrees) { element.SetTransformRotation(degrees); }

/// Returns the element's rotation, combined with those of its ancestors.
Vector3 RotationInPanel(Element& element) {
    engine::Quaternion rotation;
    for (const Element* e = &element; e; e = e->Parent()) {
        // The parent's rotation goes on the left because it turns the child that has already been
        // turned. Around one axis the angles simply add up: 30 degrees inside a parent at 20 give
        // 50.
        rotation = engine::Quaternion::Euler(e->TransformRotation()) * rotation;
    }
    return rotation.EulerAngles();
}

// The start is either a reader such as Position, or a fixed value wrapped in From.
template <class Get>
Tween Move(Element& element, Get from, Vector3 to, Run run) {
    return Animate<Vector3>(element, from, SetPosition, to, std::move(run));
}

// Does for the scale what Move does for the position.
template <class Get>
Tween Grow(Element& element, Get from, Vector3 to, Run run) {
    return Animate<Vector3>(element, from, SetScale, to, std::move(run));
}

/// Animates one axis of the inline translation, and resets the other to its present value.
Tween Translate(Element& element, bool vertical, std::optional<Length> from, Length to, Run run) {
    // Read once at the call, so changes made to the translation during the delay or the run are
    // overwritten.
    const toolkit::Translation kept = element.InlineStyle().Translate();
    // Only the number of the start counts, since values are written in the unit of the target. A
    // start of 10 pixels towards 50 percent would begin at 10 percent, so both should use the same
    // unit.
    const float start = from ? from->Value : vertical ? kept.y.Value : kept.x.Value;
    return Animate<float>(
        element, From(start),
        [kept, vertical, unit = to.In](Element& e, float value) {
            // Starts from the kept translation for each value, which carries the other axis and z
            // along.
            toolkit::Translation next = kept;
            (vertical ? next.y : next.x) = Length(value, unit);
            e.InlineStyle().SetTranslate(next);
        },
        to.Value, std::move(run));
}

}  // namespace

Tween PosX(Element& element, float to, float speed, Ease ease, float delay, Callback callback) {
    // The target takes y and z from this moment, not from the end of the delay. From (0, 5, 0) to
    // an x of 40, the target is (40, 5, 0), and y stays at 5.
    const Vector3 now = Position(element);
    return Move(element, Position, {to, now.y, now.z}, {speed, ease, delay, std::move(callback)});
}

Tween PosXFromTo(Element& element, float from, float to, float speed, Ease ease, float delay,
                 Callback callback) {
    const Vector3 now = Position(element);
    // Start and target share y and z, so x alone changes even though whole vectors are written.
    return Move(element, From(Vector3(from, now.y, now.z)), {to, now.y, now.z},
                {speed, ease, delay, std::move(callback)});
}

Tween PosY(Element& element, float to, float speed, Ease ease, float delay, Callback callback) {
    // Here x and z are the ones held at their present values.
    const Vector3 now = Position(element);
    return Move(element, Position, {now.x, to, now.z}, {speed, ease, delay, std::move(callback)});
}

Tween PosYFromTo(Element& element, float from, float to, float speed, Ease ease, float delay,
                 Callback callback) {
    const Vector3 now = Position(element);
    return Move(element, From(Vector3(now.x, from, now.z)), {now.x, to, now.z},
                {speed, ease, delay, std::move(callback)});
}

Tween PosXY(Element& element, Vector2 to, float speed, Ease ease, float delay, Callback callback) {
    // Moves both axes in a single tween. PosX and PosY running side by side wouldn't do, as each
    // also writes the axis that the other one moves.
    return Move(element, Position, {to.x, to.y, Position(element).z},
                {speed, ease, delay, std::move(callback)});
}

Tween PosXYFromTo(Element& element, Vector2 from, Vector2 to, float speed, Ease ease, float delay,
                  Callback callback) {
    // One reading of z serves both ends, so the depth stays put.
    const float z = Position(element).z;
    return Move(element, From(Vector3(from.x, from.y, z)), {to.x, to.y, z},
                {speed, ease, delay, std::move(callback)});
}

Tween ScaleX(Element& element, float to, float speed, Ease ease, float delay, Callback callback) {
    // The height and depth factors are fixed at the call, just as PosX fixes the other
    // coordinates.
    const Vector3 now = ScaleNow(element);
    return Grow(element, ScaleNow, {to, now.y, now.z}, {speed, ease, delay, std::move(callback)});
}

Tween ScaleXFromTo(Element& element, float from, float to, float speed, Ease ease, float delay,
                   Callback callback) {
    const Vector3 now = ScaleNow(element);
    return Grow(element, From(Vector3(from, now.y, now.z)), {to, now.y, now.z},
                {speed, ease, delay, std::move(callback)});
}

Tween ScaleY(Element& element, float to, float speed, Ease ease, float delay, Callback callback) {
    const Vector3 now = ScaleNow(element);
    return Grow(element, ScaleNow, {now.x, to, now.z}, {speed, ease, delay, std::move(callback)});
}

Tween ScaleYFromTo(Element& element, float from, float to, float speed, Ease ease, float delay,
                   Callback callback) {
    const Vector3 now = ScaleNow(element);
    return Grow(element, From(Vector3(now.x, from, now.z)), {now.x, to, now.z},
                {speed, ease, delay, std::move(callback)});
}

Tween Scale(Element& element, float to, float speed, Ease ease, float delay, Callback callback) {
    // Aims x and y at the same factor and leaves z alone. If the two differ at the start, they
    // meet only at the end.
    return Grow(element, ScaleNow, {to, to, ScaleNow(element).z},
                {speed, ease, delay, std::move(callback)});
}

// The speed comes before the two factors here, unlike in the other FromTo functions. As all three
// are floats, a call in the wrong order still compiles.
Tween ScaleFromTo(Element& element, float speed, float from, float to, Ease ease, float delay,
                  Callback callback) {
    const float z = ScaleNow(element).z;
    return Grow(element, From(Vector3(from, from, z)), {to, to, z},
                {speed, ease, delay, std::move(callback)});
}

Tween ScaleIn(Element& element, float speed, Ease ease, float delay) {
    // Starts from nothing whatever the present scale is, and ends at the natural size.
    return Grow(element, From(Vector3(0, 0, 1)), {1, 1, 1}, {speed, ease, delay, {}});
}

Tween ScaleIn(Element& element, const ScaleConfiguration& c) {
    // The duration is passed on as the speed, which is a time in seconds throughout these
    // functions: a greater speed makes a slower tween.
    return ScaleIn(element, c.Duration, c.Ease, c.Delay);
}

Tween ScaleOut(Element& element, float speed, Ease ease, float delay, Callback callback) {
    // Starts from the present scale, so an element that is still growing shrinks from where it is.
    return Grow(element, ScaleNow, {0, 0, 1}, {speed, ease, delay, std::move(callback)});
}

Tween StyleScale(Element& element, float to, float speed, Ease ease, float delay,
                 Callback callback) {
    return Animate<float>(
        element, [](Element& e) { return e.InlineStyle().Scale().x; },
        [](Element& e, float value) {
            SetScale(e, {value, value, 0});
        },
        to, {speed, ease, delay, std::move(callback)});
}

Tween StyleScaleFromTo(Element& element, float from, float to, float speed, Ease ease, float delay,
                       Callback callback) {
    return Animate<float>(element, From(from),
                          [](Element& e, float value) {
                              SetScale(e, {value, value, 0});
                          },
                          to, {speed, ease, delay, std::move(callback)});
}

Tween TranslateX(Element& element, Length to, float speed, Ease ease, float delay,
                 Callback callback) {
    // Without a start, Translate goes on from the number that is set inline for this axis.
    return Translate(element, false, {}, to, {speed, ease, delay, std::move(callback)});
}

Tween TranslateXFromTo(Element& element, Length from, Length to, float speed, Ease ease,
                       float delay, Callback callback) {
    return Translate(element, false, from, to, {speed, ease, delay, std::move(callback)});
}

Tween TranslateY(Element& element, Length to, float speed, Ease ease, float delay,
                 Callback callback) {
    return Translate(element, true, {}, to, {speed, ease, delay, std::move(callback)});
}

Tween TranslateYFromTo(Element& element, Length from, Length to, float speed, Ease ease,
                       float delay, Callback callback) {
    return Translate(element, true, from, to, {speed, ease, delay, std::move(callback)});
}

Tween TranslateXY(Element& element, Vector2 to, float speed, Ease ease, float delay,
                  Callback callback) {
    // The start consists of the bare numbers of the inline translation, whatever their units,
    // while z is passed through unchanged.
    const toolkit::Translation kept = element.InlineStyle().Translate();
    return Animate<Vector2>(
        element, From(Vector2(kept.x.Value, kept.y.Value)),
        [z = kept.z](Element& e, Vector2 value) {
            e.InlineStyle().SetTranslate(toolkit::Translation{value.x, value.y, z});
        },
        to, {speed, ease, delay, std::move(callback)});
}

Tween Rotate(Element& element, float rotateAmount, float speed, Ease ease, float delay,
             Callback callback, bool isLooping) {
    // The amount is the angle to end at, not a turn to add: an element at 30 degrees with an
    // amount of 90 ends at 90. The target also brings x and y to 0.
    Tween tween = Animate<Vector3>(element, RotationInPanel, SetRotation, {0, 0, rotateAmount},
                                   {speed, ease, delay, std::move(callback)});
    if (isLooping) tween->Loops = -1;
    return tween;
}

Tween Rotation(Element& element, float from, float to, float speed, Ease ease, float delay,
               Callback callback) {
    // Applied at once, so the element already stands at the start angle while a delay runs.
    SetRotation(element, {0, 0, from});
    // Gives the shortest signed way, between -180 and 180. From 350 to 10 the difference of -340
    // becomes 20, so the turn ends at 370, which looks like 10. A difference of exactly 360
    // becomes 0 and doesn't turn at all.
    const float way = std::remainder(to - from, 360.f);
    // Animates the share of the way from 0 to 1 instead of the angle, so the ease applies to the
    // shortened way. Half way from 0 to 270 this gives 0 + -90 * 0.5 = -45.
    return Animate<float>(element, From(0.f),
                          [from, way](Element& e, float share) {
                              SetRotation(e, {0, 0, from + way * share});
                          },
                          1, {speed, ease, delay, std::move(callback)});
}

Tween Shake(Element& element, Callback callback, float duration, Vector3 strengths, int vibrato,
            float randomness, bool fade, float delay) {
    // The engine's tween knows nothing of the element, so the weak pointer lets values go unused
    // once it is gone.
    const std::weak_ptr<Element> weak = element.weak_from_this();
    // Shakes around the zero position and not around the present one, so an offset set by PosX is
    // replaced.
    Tween tween = engine::TweenShake([] { return Vector3(); },
                                     [weak](Vector3 value) {
                                         if (const auto e = weak.lock()) SetPosition(*e, value);
                                     },
                                     duration,
                                     {.Strength = strengths,
                                      .Vibrato = vibrato,
                                      .Randomness = randomness,
                                      .FadeOut = fade,
                                      .IgnoreZ = false});
    // Set by hand, as this tween isn't built through Animate, which takes them in a Run.
    tween->Delay = delay;
    tween->OnComplete = std::move(callback);
    return tween;
}

Tween ShakeRotation(Element& element, Callback callback, float duration) {
    const std::weak_ptr<Element> weak = element.weak_from_this();
    Tween tween = engine::TweenShake(
        [weak] {
            // The start is read from the element if it still exists and is zero otherwise, so a
            // late start doesn't touch a destroyed element.
            const auto e = weak.lock();
            return e ? RotationInPanel(*e) : Vector3();
        },
        [weak](Vector3 value) {
            if (const auto e = weak.lock()) SetRotation(*e, value);
        },
        duration, {.Strength = {4, 4, 4}, .Vibrato = 2, .Randomness = 10});
    tween->OnComplete = std::move(callback);
    return tween;
}

}  // namespace ui::MarbolenTween
