/*
 * Checks how cancellation travels from a source to the callbacks, linked sources and timeouts that
 * depend on it. Callbacks are registered through tokens and write to a local log or counter, which
 * shows what ran and in which order. The timeout test runs on a `TestClock`, while the last test
 * uses a real second thread to race `Cancel` against `End`.
 */
#include "base/Cancellation.h"

#include <gtest/gtest.h>

#include <atomic>
#include <string>
#include <thread>

#include "base/Clock.h"
#include "base/Exception.h"

namespace base {
namespace {

using namespace std::chrono_literals;

TEST(Cancellation, RunsCallbacksInOrderAndLateOnesImmediately) {
    CancellationSource source;
    std::string log;
    const auto first = source.Token().Register([&] { log += "a"; });
    Subscription ended = source.Token().Register([&] { log += "x"; });
    const auto failing = source.Token().Register([&] {
        log += "b";
        throw Exception("broken");
    });
    const auto last = source.Token().Register([&] { log += "c"; });
    ended.End();
    // A throwing callback doesn't stop the later ones: "c" is logged although "b" threw, and the
    // exception still reaches the caller of `Cancel`.
    EXPECT_THROW(source.Cancel(), Exception);
    EXPECT_EQ(log, "abc");
    // Cancelling again neither throws nor repeats callbacks, so the log only grows by the late
    // "d".
    source.Cancel();
    const auto late = source.Token().Register([&] { log += "d"; });
    EXPECT_EQ(log, "abcd");
    EXPECT_THROW(source.Token().ThrowIfCancelled(), CancelledError);
}

TEST(Cancellation, CancellingAParentCancelsItsChildrenButNotViceVersa) {
    CancellationSource first;
    CancellationSource second;
    CancellationSource linked{first.Token(), second.Token(), CancellationToken()};
    CancellationSource child{linked.Token()};
    second.Cancel();
    EXPECT_TRUE(child.IsCancelled());
    EXPECT_FALSE(first.IsCancelled());
    EXPECT_TRUE(CancellationSource{second.Token()}.IsCancelled());
}

TEST(Cancellation, CancelAfterReplacesTheEarlierTimeout) {
    TestClock clock;
    CancellationSource source;
    source.CancelAfter(1s);
    source.CancelAfter(3s);
    // At 2 s the replaced timeout of 1 s would have fired.
    clock.Advance(2s);
    EXPECT_FALSE(source.IsCancelled());
    clock.Advance(1s);
    EXPECT_TRUE(source.IsCancelled());
}

TEST(Cancellation, EndingARegistrationWaitsForItsRunningCallback) {
    for (int i = 0; i < 200; ++i) {
        CancellationSource source;
        auto alive = std::make_unique<std::atomic<int>>(0);
        Subscription registration = source.Token().Register([&alive] { ++*alive; });
        std::thread canceller([&] { source.Cancel(); });
        registration.End();
        // The callback dereferences `alive`, so `End` must not return while it runs. The loop
        // gives the race many chances to occur.
        alive = nullptr;
        canceller.join();
    }
}

}  // namespace
}  // namespace base
