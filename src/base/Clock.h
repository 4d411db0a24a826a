#pragma once

#include <functional>

#include "base/Cancellation.h"
#include "base/Subscription.h"
#include "base/Task.h"
#include "base/UtcTime.h"

namespace base {

/// The device's time and its timers, all of which a `TestClock` can take over. Any thread.
namespace Clock {

/// What the device takes for the time of day; its user can set it at will.
UtcTime Now();

/// Rises steadily, whatever the user does to the time of day.
Ticks Uptime();

/// As `Uptime`, but it goes on while the device sleeps.
Ticks UptimeWithSleep();

/// Calls `callback` once after `span`, however long that is, on the timers' own thread: it must be
/// short. After the subscription has ended the callback doesn't run any more.
Subscription After(Ticks span, std::function<void()> callback);

}  // namespace Clock

/// Ends after `span`, or with a `CancelledError` as soon as the token is cancelled.
Task<> Delay(Ticks span, CancellationToken token = {});

/// For tests: from its making to its end time stands still, save for what the test does to it.
/// Timers set meanwhile are dropped at its end. One at a time.
class TestClock {
public:
    explicit TestClock(UtcTime now = UtcTime::FromDate(2024, 1, 1));
    TestClock(const TestClock&) = delete;
    TestClock& operator=(const TestClock&) = delete;
    ~TestClock();

    /// Passes the span and calls the timers that fall due on this thread, each at its own moment.
    /// On the main thread it also runs the main thread's jobs, before the first timer and after
    /// each.
    void Advance(Ticks span);

    /// Sets the time of day, as the device's user may.
    void SetNow(UtcTime now);

    /// Blocks until at least `count` timers are set, by whatever thread.
    void WaitForTimers(size_t count);
};

}  // namespace base
