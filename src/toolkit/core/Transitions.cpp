/*
 * Moves style values gradually from old to new. When an element gets a new style, `Hold` compares
 * it with the current one, records a `Way` for each property that should move, and puts the
 * current value back into the new style. `Step` then writes the values in between straight into
 * the element's style until the time is up. Both share `_ways` and the clock `_now`, which `Step`
 * alone advances.
 */
#include "toolkit/core/Transitions.h"

#include <algorithm>

namespace toolkit {

namespace {

/// Interpolates between two values. Returns no value if that isn't possible.
std::optional<StyleValue> Mix(const StyleValue& from, const StyleValue& to, float t) {
    const auto number = [t](float a, float b) { return a + (b - a) * t; };
    const auto length = [&](const Length& a, const Length& b) -> std::optional<Length> {
        if (a.IsAuto() || b.IsAuto()) return std::nullopt;
        // Zero is the same in any unit, so it mixes with all of them, and the result takes the
        // unit of the other side: from 40px to 0%, a quarter of the way is 30px.
        if (a.In != b.In && a.Value != 0 && b.Value != 0) return std::nullopt;
        return Length(number(a.Value, b.Value), b.Value != 0 ? b.In : a.In);
    };
    return std::visit(
        [&]<class T>(const T& a) -> std::optional<StyleValue> {
            const T* end = std::get_if<T>(&to);
            if (!end) return std::nullopt;
            const T& b = *end;
            if constexpr (std::is_same_v<T, float>) {
                return number(a, b);
            } else if constexpr (std::is_same_v<T, Length>) {
                return length(a, b);
            } else if constexpr (std::is_same_v<T, Color> || std::is_same_v<T, Vector3>) {
                return a + (b - a) * t;
            } else if constexpr (std::is_same_v<T, Translation>) {
                const auto x = length(a.x, b.x), y = length(a.y, b.y);
                if (!x || !y) return std::nullopt;
                return Translation{*x, *y, number(a.z, b.z)};
            } else {
                return std::nullopt;
            }
        },
        from);
}

}  // namespace

void Transitions::Hold(Element& e, Resolved& next, const std::vector<Transition>* transitions) {
    const auto mine = [&](const Way& way) { return way.Of.lock().get() == &e; };
    std::vector<Way> before;
    std::copy_if(_ways.begin(), _ways.end(), std::back_inserter(before), mine);
    // Takes out all ways of this element. Only those that still apply are put back below, so an
    // element without transitions drops its running ones.
    std::erase_if(_ways, mine);
    e._inTransition = false;
    if (!transitions) return;

    for (int i = 0; i < static_cast<int>(StyleProperty::Count); ++i) {
        const auto property = static_cast<StyleProperty>(i);
        // Searches from the end, so a later entry overrides an earlier one, including one for all
        // properties.
        const auto transition =
            std::find_if(transitions->rbegin(), transitions->rend(), [&](const Transition& t) {
                return t.Property == property || t.Property == StyleProperty::Count;
            });
        if (transition == transitions->rend() || e._inline.IsSet(property)) continue;
        const StyleValue now = ValueOf(e._style, property), to = ValueOf(next, property);
        const auto way = std::find_if(before.begin(), before.end(),
                                      [&](const Way& w) { return w.Property == property; });
        // With an unchanged target, the way keeps its start time. Otherwise any restyling halfway
        // would begin it again.
        if (way != before.end() && way->To == to) {
            _ways.push_back(*way);
        } else if (now != to && transition->Duration > 0 && Mix(now, to, 0.5f)) {
            // `Mix` fails or succeeds regardless of `t`, so the trial with 0.5 lets `Step` use its
            // result unchecked. The positive duration keeps `Step` from dividing by zero. Starting
            // from `now` avoids a jump when a running way is redirected.
            _ways.push_back({e.weak_from_this(), property, now, to, _now + transition->Delay,
                             transition->Duration, transition->Ease});
        } else {
            continue;
        }
        e._inTransition = true;
        Apply({property, now}, next);
    }
}

void Transitions::Step(double now) {
    _now = now;
    for (size_t i = 0; i < _ways.size(); ++i) {
        const Way& way = _ways[i];
        const ElementPtr element = way.Of.lock();
        if (!element || !element->GetPanel() || now < way.Begin) continue;
        // With a begin of 0.5 and a duration of 1, the time 1.25 gives 0.75. The limit matters
        // when a long frame passes the end.
        const float t = std::min(1.f, static_cast<float>((now - way.Begin) / way.Duration));
        Apply({way.Property, *Mix(way.From, way.To, engine::Evaluate(way.Ease, t))},
              element->_style);
        element->StyleChanged(way.Property);
    }
    // Runs after the loop, so that a way that has ended still applies its last value.
    std::erase_if(_ways, [&](const Way& way) {
        const ElementPtr element = way.Of.lock();
        return !element || !element->GetPanel() || now >= way.Begin + way.Duration;
    });
}

}  // namespace toolkit
