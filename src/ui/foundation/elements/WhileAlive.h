#pragma once

#include "base/Task.h"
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

/// For what leads away from the element: ends once that has left its panel, or with the failure of
/// the task, if there is one. A button that rests so long isn't pressed again meanwhile.
base::Task<> LeadingAway(toolkit::Element& element, base::Task<> task = {});

/// What is asked for again and again, while only the last answer counts. A member of whoever asks.
class LatestRequest {
public:
    /// Nobody waits for an answer any more.
    void Drop() { ++_last; }

private:
    template <class T, class F>
    friend auto WhileLatest(T& owner, LatestRequest& request, F f);
    int _last = 0;
};

/// `WhileAlive` for such a request: the function does nothing either once there is a later one.
template <class T, class F>
auto WhileLatest(T& owner, LatestRequest& request, F f) {
    request.Drop();
    return WhileAlive(owner,
                      [&request, own = request._last, f = std::move(f)](const auto&... answer) {
                          if (request._last == own) Tell(f, answer...);
                      });
}

}  // namespace ui
