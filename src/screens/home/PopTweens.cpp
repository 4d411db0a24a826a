/*
 * Adds the tweens that pop one element in or out to the caller's sequence. They start together at
 * `at`, except for the shake, which waits until the scaling ends.
 */
#include "screens/home/PopTweens.h"

#include <random>

#include "toolkit/core/Element.h"

namespace ui::PopTweens {

using engine::Ease;

namespace {

// The parity of a second draw picks the sign, so the tilt is between 2 and 5 either way and never
// close to 0.
float RandomAngle() {
    static std::minstd_rand generator{std::random_device()()};
    const float angle = std::uniform_real_distribution(2.f, 5.f)(generator);
    return generator() % 2 ? angle : -angle;
}

}  // namespace

void Show(engine::Sequence& sequence, float at, toolkit::Element& element, float fromScale) {
    using namespace MarbolenTween;
    // Applies at once, not at `at`, so the element stays invisible until its tweens begin.
    element.InlineStyle().SetOpacity(0);
    sequence.Insert(at, ScaleFromTo(element, 0.15f, fromScale, 1, Ease::OutBack));
    sequence.Insert(at, Rotation(element, RandomAngle(), 0, 0.25f, Ease::OutBack));
    sequence.Insert(at, FadeFromTo(element, 0, 1, 0.05f));
    sequence.Insert(at + 0.15f, Shake(element, {}, 0.15f, {2, 2, 0}));
}

void Hide(engine::Sequence& sequence, float at, toolkit::Element& element, float toScale) {
    using namespace MarbolenTween;
    sequence.Insert(at, Scale(element, toScale, 0.15f, Ease::InBack));
    sequence.Insert(at, Rotation(element, 0, RandomAngle(), 0.15f, Ease::InBack));
    sequence.Insert(at, Fade(element, 0, 0.15f, Ease::InCirc));
}

}  // namespace ui::PopTweens
