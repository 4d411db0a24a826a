#pragma once

#include "toolkit/core/Element.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui::MarbolenTween {

/// The timing of a tween, and its completion callback.
struct Run {
    float Speed;
    engine::Ease Ease;
    float Delay;
    Callback Done;
};

inline Tween Set(Tween tween, Run run) {
    tween->Ease = run.Ease;
    tween->Delay = run.Delay;
    tween->OnComplete = std::move(run.Done);
    return tween;
}

/// Animates a property of an element, from the value that `get` returns when the tween starts.
template <class T, class Get, class Write>
Tween Animate(Element& element, Get get, Write set, std::type_identity_t<T> to, Run run) {
    const std::weak_ptr<Element> weak = element.weak_from_this();
    Tween tween = engine::TweenTo<T>(
        [weak, get] {
            const auto target = weak.lock();
            return target ? T(get(*target)) : T();
        },
        [weak, set](T value) {
            if (const auto target = weak.lock()) set(*target, value);
        },
        to, run.Speed);
    return Set(std::move(tween), std::move(run));
}

/// Returns a getter for tweens that start at a given value.
template <class T>
auto From(T value) {
    return [value](Element&) { return value; };
}

}  // namespace ui::MarbolenTween
