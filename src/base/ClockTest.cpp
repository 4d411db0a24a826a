/*
 * Checks timers and delays, mostly on a `TestClock`, so that hours and even a year pass without
 * waiting. Timers append to a log, which shows their order and the time they saw. The last test
 * uses the real clock and its timer thread.
 */
#include "base/Clock.h"

#include <gtest/gtest.h>

#include <string>

#include "base/MainThread.h"
#include "base/WorkerPool.h"

namespace base {
namespace {

using namespace std::chrono_literals;

TEST(TestClock, RunsTimersInOrderAtTheirDueTimes) {
    const UtcTime start = UtcTime::FromDate(2025, 3, 1);
    TestClock clock(start);
    std::string log;
    const auto note = [&](char name) {
        return [&log, start, name] {
            // Logs the whole seconds since the start, so "c3" proves that the callback saw its own
            // due time and not the end of the advance.
            log += name + std::to_string((Clock::Now() - start) / Ticks(1s)) + " ";
        };
    };
    const Subscription late = Clock::After(3s, note('c'));
    const Subscription early = Clock::After(1s, note('a'));
    // Due at the same time as "a" but set later, so it runs second.
    const Subscription same = Clock::After(1s, note('b'));
    const Subscription never = Clock::After(Ticks::max(), note('x'));
    Subscription ended = Clock::After(2s, note('y'));
    ended.End();
    clock.Advance(2s);
    EXPECT_EQ(log, "a1 b1 ");
    EXPECT_EQ(Clock::Now(), start + 2s);
    clock.Advance(365 * 24h);
    EXPECT_EQ(log, "a1 b1 c3 ");
}

Task<> DelayTwice(std::string* log) {
    co_await Delay(1s);
    *log += "a";
    co_await Delay(1s);
    *log += "b";
}

TEST(Delay, OneAdvanceRunsConsecutiveDelays) {
    TestClock clock;
    std::string log;
    const Task<> task = DelayTwice(&log);
    // The second delay starts at 1000 ms, when the first one ends, and is due at 2000 ms, 1 ms
    // after this advance.
    clock.Advance(1999ms);
    EXPECT_EQ(log, "a");
    clock.Advance(1ms);
    EXPECT_EQ(log, "ab");
}

TEST(Delay, EndsWhenCancelledOrWithItsClock) {
    CancellationSource source;
    Task<> dropped;
    {
        TestClock clock;
        const Task<> cancelled = Delay(1h, source.Token());
        source.Cancel();
        EXPECT_THROW(cancelled.Get(), CancelledError);
        EXPECT_THROW(Delay(1h, source.Token()).Get(), CancelledError);
        EXPECT_TRUE(Delay(0s).IsDone());
        // This task outlives its clock, whose destructor drops the timer.
        dropped = Delay(1h);
    }
    EXPECT_THROW(dropped.Get(), CancelledError);
}

TEST(Clock, AcceptsTheLongestDelay) {
    const Subscription never = Clock::After(Ticks::max(), [] { ADD_FAILURE(); });
    const Ticks before = Clock::Uptime();
    // This short delay shares the queue with the longest one and must still complete.
    Delay(Ticks(1)).Wait();
    EXPECT_GT(Clock::Uptime(), before);
}

}  // namespace
}  // namespace base
