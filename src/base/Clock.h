#pragma once

#include <functional>

#include "base/Cancellation.h"
#include "base/Subscription.h"
#include "base/Task.h"
#include "base/UtcTime.h"

namespace base {

/// The device's clocks and timers, all of which a `TestClock` can replace. Thread-safe.
namespace Clock {

/// Returns the device's current time, which the user can change at any time.
UtcTime Now();

/// Returns a monotonic time that isn't affected by changes of the device's time.
Ticks Uptime();

/// Like `Uptime`, but also advances while the device sleeps.
Ticks UptimeWithSleep();

/// Calls `callback` once after `span`, which may be arbitrarily long. The callback runs on the
/// timer thread, so it must be short. It no longer runs after the subscription has ended.
Subscription After(Ticks span, std::function<void()> callback);

}  // namespace Clock

/// Completes after `span`, or fails with a `CancelledError` as soon as the token is cancelled.
Task<> Delay(Ticks span, CancellationToken token = {});

/// Stops the clock for tests. Until the destructor runs, time only passes when the test advances
/// it. Timers that are still pending then are dropped. Only one may exist at a time.
class TestClock {
public:
    explicit TestClock(UtcTime now = UtcTime::FromDate(2024, 1, 1));
    TestClock(const TestClock&) = delete;
    TestClock& operator=(const TestClock&) = delete;
    ~TestClock();

    /// Advances the clocks by `span` and runs the timers that become due, on the calling thread and
    /// each at its own due time. On the main thread, queued jobs run, too: before the first timer
    /// and after each one.
    void Advance(Ticks span);

    /// Changes the time of day, as the user of the device could.
    void SetNow(UtcTime now);

    /// Blocks until at least `count` timers are pending, whichever thread has set them.
    void WaitForTimers(size_t count);
};

}  // namespace base
