/*
 * Keeps the ends still to be reported sorted by time and runs a single timer for the earliest.
 * `Set` and `Clear` change that queue, `Wait` arms the timer, and `Tell` reports what is due and
 * arms it again.
 */
#include "platform/core/EndsWatch.h"

#include "base/Operators.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"

namespace platform {

EndsWatch::EndsWatch(Root& root, std::function<void(const std::vector<std::string>&)> ended,
                     base::Ticks delay)
    : _root(root), _ended(std::move(ended)), _delay(delay) {}

base::UtcTime EndsWatch::ServerNow() const {
    return _root.MustGetManagerOfType<ClockManager>().ServerNow();
}

void EndsWatch::Set(const std::string& id, std::optional<base::UtcTime> end) {
    const auto known = _ends.find(id);
    if (known != _ends.end()) {
        // An unchanged end isn't queued again, which is what keeps an end already reported from
        // being reported twice.
        if (end == known->second) return;
        _waiting.erase({known->second, id});
        _ends.erase(known);
    }
    if (end) {
        _ends.emplace(id, *end);
        _waiting.emplace(*end, id);
    }
    Wait();
}

void EndsWatch::Clear() {
    _ends.clear();
    _waiting.clear();
    _timer.End();
}

void EndsWatch::Wait() {
    _timer.End();
    if (_waiting.empty()) return;
    const base::Ticks span = _waiting.begin()->first + _delay - ServerNow();
    // An end at 10:00:00 with a delay of 2s, seen at 09:59:59, waits 3s. Ends already past would
    // give a negative span, so they wait zero.
    _timer = base::Timer(std::max(span, base::Ticks(0))).Subscribe([this] { Tell(); });
}

void EndsWatch::Tell() {
    std::vector<std::string> ended;
    const base::UtcTime now = ServerNow();
    // If server time hasn't reached the due time yet, nothing is taken and `Wait` simply arms a
    // new timer.
    while (!_waiting.empty() && _waiting.begin()->first + _delay <= now) {
        ended.push_back(_waiting.begin()->second);
        _waiting.erase(_waiting.begin());
    }
    // Rearm before the callback, so that a `Set` or `Clear` made inside it acts on a finished
    // state and isn't overridden afterwards.
    Wait();
    if (!ended.empty()) _ended(ended);
}

}  // namespace platform
