#pragma once

#include "toolkit/core/Element.h"

namespace ui {

/// Calls a function with all that it is told, or with nothing where it takes nothing.
template <class F, class... Told>
void Tell(const F& f, const Told&... told) {
    if constexpr (std::is_invocable_v<const F&, const Told&...>) {
        f(told...);
    } else {
        f();
    }
}

/// The function for an answer that may come late: it does nothing once its owner is gone. It takes
/// the answer, or nothing.
template <class T, class F>
auto WhileAlive(T& owner, F f) {
    return [weak = owner.weak_from_this(), f = std::move(f)](const auto&... answer) {
        if (const auto hold = weak.lock()) Tell(f, answer...);
    };
}

/// The same once an element has left its panel.
template <class F>
auto WhileShown(toolkit::Element& element, F f) {
    return WhileAlive(element, [&element, f = std::move(f)](const auto&... answer) {
        if (element.GetPanel()) Tell(f, answer...);
    });
}

}  // namespace ui
