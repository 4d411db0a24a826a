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

/// A given start value.
template <class T>
struct From {
    T Value;
};
template <class T>
From(T) -> From<T>;

/// Animates a property of an element. `from` is either a given start value or a function that
/// returns the value when the tween starts.
template <class T, class Start, class Write>
Tween Animate(Element& element, Start from, Write set, std::type_identity_t<T> to, Run run) {
    const std::weak_ptr<Element> weak = element.weak_from_this();
    const auto write = [weak, set](T value) {
        if (const auto target = weak.lock()) set(*target, value);
    };
    if constexpr (std::is_same_v<Start, From<T>>) {
        return Set(engine::TweenFromTo<T>(from.Value, write, to, run.Speed), std::move(run));
    } else {
        const auto get = [weak, from] {
            const auto target = weak.lock();
            return target ? T(from(*target)) : T();
        };
        return Set(engine::TweenTo<T>(get, write, to, run.Speed), std::move(run));
    }
}

}  // namespace ui::MarbolenTween
