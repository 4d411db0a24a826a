/*
 * Supplies the time of day, uptimes and one-shot timers, either from the system or from an
 * installed test clock. Everything shares one `State` behind one mutex. `After` stores a timer in
 * the map of the current mode: a detached thread runs the system timers, and the thread that calls
 * `Advance` runs the test timers. Callbacks run with the mutex released, so they can read the
 * clock and set new timers. `Delay` combines such a timer with a cancellation token to complete a
 * task.
 */
#include "base/Clock.h"

#include <time.h>

#include <algorithm>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

#include "base/MainThread.h"
#include "base/OnceCallback.h"
#include "base/Unhandled.h"

namespace base {
namespace {

using Steady = std::chrono::steady_clock;

// Counts from the first call, not from the start of the device. `start` is initialized before the
// second reading, so the result can't be negative.
Ticks SystemUptime() {
    static const Steady::time_point start = Steady::now();
    return std::chrono::duration_cast<Ticks>(Steady::now() - start);
}

Ticks SystemUptimeWithSleep() {
    timespec now{};
    // Unlike the monotonic clock, `CLOCK_BOOTTIME` includes the time the device is suspended.
    clock_gettime(CLOCK_BOOTTIME, &now);
    return std::chrono::duration_cast<Ticks>(std::chrono::seconds(now.tv_sec) +
                                             std::chrono::nanoseconds(now.tv_nsec));
}

/// Timers sorted by due time. The second part of the key keeps simultaneous timers in order.
using Timers = std::map<std::pair<Ticks, uint64_t>, std::shared_ptr<OnceCallback>>;

struct State {
    std::mutex mutex;
    std::condition_variable changed;
    // Shared by both maps and incremented under the mutex, so no two timers have the same key and
    // erasing by key can't hit another timer.
    uint64_t lastTimer = 0;
    Timers systemTimers;
    bool threadRuns = false;

    bool isTest = false;
    UtcTime testNow;
    Ticks testUptime{0};
    Timers testTimers;
};

/// Never destroyed, because the timer thread may run until the process ends.
State& TheState() {
    static State& state = *new State;
    return state;
}

/// Removes and returns the first timer that is due at `uptime`. Returns null if there is none.
std::shared_ptr<OnceCallback> TakeDue(Timers& timers, Ticks uptime) {
    if (timers.empty() || timers.begin()->first.first > uptime) {
        return nullptr;
    }
    // The pointer is moved out first because `erase` destroys the map's entry.
    auto callback = std::move(timers.begin()->second);
    timers.erase(timers.begin());
    return callback;
}

void Call(OnceCallback& callback) {
    try {
        callback.Run();
    } catch (...) {
        // An exception that left the detached thread would end the process. Caught here, it also
        // doesn't keep later timers from running.
        ReportUnhandled(std::current_exception(), "a timer");
    }
}

/// The time for which the device sleeps counts, because many timers wait for a time of day, for
/// example for the end of a mission.
void RunSystemTimers() {
    State& state = TheState();
    std::unique_lock lock(state.mutex);
    for (;;) {
        const Ticks uptime = SystemUptimeWithSleep();
        if (auto callback = TakeDue(state.systemTimers, uptime)) {
            // The mutex isn't recursive: a callback that calls `After` or `Now` would deadlock if
            // it were still held.
            lock.unlock();
            Call(*callback);
            // Releasing the callback may destroy objects it captured, whose destructors may use
            // the clock, so this comes before locking again.
            callback.reset();
            lock.lock();
        } else {
            // `wait_for` doesn't count sleep. With this limit, overdue timers run soon after the
            // device has woken up.
            Ticks wait = std::chrono::seconds(5);
            if (!state.systemTimers.empty()) {
                // A timer due in 2 s gives a wait of 2 s, one due in an hour a wait of 5 s.
                wait = std::min(wait, state.systemTimers.begin()->first.first - uptime);
            }
            state.changed.wait_for(lock, wait);
        }
    }
}

}  // namespace

UtcTime Clock::Now() {
    State& state = TheState();
    const std::lock_guard lock(state.mutex);
    if (state.isTest) {
        return state.testNow;
    }
    const auto sinceUnix = std::chrono::system_clock::now().time_since_epoch();
    return UtcTime::FromUnix(0) + std::chrono::duration_cast<Ticks>(sinceUnix);
}

Ticks Clock::Uptime() {
    State& state = TheState();
    const std::lock_guard lock(state.mutex);
    return state.isTest ? state.testUptime : SystemUptime();
}

Ticks Clock::UptimeWithSleep() {
    State& state = TheState();
    const std::lock_guard lock(state.mutex);
    return state.isTest ? state.testUptime : SystemUptimeWithSleep();
}

Subscription Clock::After(Ticks span, std::function<void()> callback) {
    State& state = TheState();
    auto once = std::make_shared<OnceCallback>(std::move(callback));
    const std::lock_guard lock(state.mutex);
    // The subscription keeps this reference, so it erases from the right map even if the mode has
    // changed since. The map stays valid because the state is never destroyed.
    Timers& timers = state.isTest ? state.testTimers : state.systemTimers;
    const Ticks uptime = state.isTest ? state.testUptime : SystemUptimeWithSleep();
    // Negative spans count as zero. The sum must not wrap around, or a span of `Ticks::max()`
    // would be due in the past and run at once.
    const std::pair key(AddSaturated(uptime, std::max(span, Ticks(0))), ++state.lastTimer);
    timers.emplace(key, once);
    if (state.isTest) {
        MainThread::Post([] {});  // wakes `WaitForTimers` on the main thread
    } else if (!state.threadRuns) {
        state.threadRuns = true;
        std::thread(RunSystemTimers).detach();
    }
    state.changed.notify_all();
    return Subscription([&timers, key, once = std::move(once)] {
        {
            const std::lock_guard lock(TheState().mutex);
            timers.erase(key);
        }
        // Erasing has no effect once the timer has been taken from the map, so the callback itself
        // must be ended, too. This happens without the mutex, which a running callback may need.
        once->End();
    });
}

Task<> Delay(Ticks span, CancellationToken token) {
    token.ThrowIfCancelled();
    if (span <= Ticks(0)) {
        co_return;
    }
    // Both subscriptions live in the coroutine's frame until the wait is over. Leaving the
    // coroutine then ends whichever one hasn't fired.
    Subscription timer;
    Subscription cancellation;
    Task<> end;
    {
        // After this block, only the callbacks hold the source. If a `TestClock` drops the timer
        // of a delay without a token, the source goes with it and the task ends as cancelled
        // instead of waiting forever.
        const TaskCompletionSource<> source;
        end = source.Task();
        timer = Clock::After(span, [source] { source.TrySetResult(); });
        // Timer and token may fire at nearly the same time, so both use the `Try` form and the
        // first one decides.
        cancellation = token.Register([source] { source.TrySetCancelled(); });
    }
    co_await end.Inline();
}

TestClock::TestClock(UtcTime now) {
    State& state = TheState();
    const std::lock_guard lock(state.mutex);
    state.isTest = true;
    state.testNow = now;
    state.testUptime = Ticks(0);
}

TestClock::~TestClock() {
    State& state = TheState();
    Timers dropped;
    {
        const std::lock_guard lock(state.mutex);
        state.isTest = false;
        // The timers are only moved out under the mutex. Ending them can run other code, which may
        // need the clock.
        dropped.swap(state.testTimers);
    }
    for (const auto& [key, callback] : dropped) {
        callback->End();
    }
}

void TestClock::Advance(Ticks span) {
    State& state = TheState();
    const bool onMain = MainThread::IsCurrent();
    if (onMain) {
        // Queued jobs may set timers that fall due within `span`, so they run before the first
        // lookup.
        MainThread::Pump();
    }
    std::unique_lock lock(state.mutex);
    const Ticks end = AddSaturated(state.testUptime, span);
    const auto passUntil = [&](Ticks uptime) {
        // The time of day moves by the same step as the uptime, which preserves any offset made by
        // `SetNow`.
        state.testNow += uptime - state.testUptime;
        state.testUptime = uptime;
    };
    // The map is read afresh in each round because callbacks can add timers. With `Advance(2s)`, a
    // timer set by a callback at 1 s for another second still runs in this call.
    while (!state.testTimers.empty() && state.testTimers.begin()->first.first <= end) {
        passUntil(std::max(state.testUptime, state.testTimers.begin()->first.first));
        auto callback = TakeDue(state.testTimers, end);
        lock.unlock();
        Call(*callback);
        callback.reset();
        if (onMain) {
            MainThread::Pump();
        }
        lock.lock();
    }
    passUntil(end);
}

void TestClock::SetNow(UtcTime now) {
    const std::lock_guard lock(TheState().mutex);
    // The uptime stays as it is, so pending timers neither fire nor move.
    TheState().testNow = now;
}

void TestClock::WaitForTimers(size_t count) {
    State& state = TheState();
    if (MainThread::IsCurrent()) {
        // The main thread keeps running its jobs while it waits, since one of them may be what
        // sets the awaited timer.
        MainThread::PumpUntil([&] {
            const std::lock_guard lock(state.mutex);
            return state.testTimers.size() >= count;
        });
    } else {
        std::unique_lock lock(state.mutex);
        state.changed.wait(lock, [&] { return state.testTimers.size() >= count; });
    }
}

}  // namespace base
