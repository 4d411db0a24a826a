/*
 * Advances a coroutine to its next wait: `Step()` first drives a yielded inner routine to its end,
 * then polls the stored condition, and resumes the body once neither holds it back.
 */
#include "engine/core/Routine.h"

#include "engine/core/World.h"

namespace engine {

bool Routine::Step() {
    promise_type& promise = _handle.promise();
    if (promise.Inner) {
        if (!promise.Inner->Step()) return false;
        promise.Inner = nullptr;
    }
    if (promise.Ready) {
        if (!promise.Ready()) return false;
        promise.Ready = nullptr;
    }
    _handle.resume();
    if (promise.Error) std::rethrow_exception(promise.Error);
    return _handle.done();
}

std::suspend_always Routine::promise_type::yield_value(Seconds wait) {
    // The deadline is fixed when yielding: 2 seconds requested at time 10 end in the first step at
    // 12 or later.
    Ready = [until = Time().time + wait.Value] { return Time().time >= until; };
    return {};
}

std::suspend_always Routine::promise_type::yield_value(RealSeconds wait) {
    Ready = [until = Time().unscaledTime + wait.Value] { return Time().unscaledTime >= until; };
    return {};
}

}  // namespace engine
