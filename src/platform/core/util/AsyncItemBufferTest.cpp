/*
 * Each test subscribes a buffer to a Subject, lets items, time or cancellation reach it, and
 * compares what the returned tasks hold. Outcome turns a task's state into text, so one comparison
 * tells an error, a success and a pending task apart.
 */
#include "platform/core/util/AsyncItemBuffer.h"

#include <gtest/gtest.h>

#include <string>

#include "base/Clock.h"
#include "base/Unhandled.h"

namespace platform {
namespace {

using namespace std::chrono_literals;
using base::Subject;
using base::Task;

std::string Outcome(const base::AnyTask& task) {
    return task.Error() ? base::MessageOf(task.Error()) : task.IsDone() ? "done" : "waits";
}

TEST(AsyncItemBuffer, GivesEveryItemInOrderAndThenTheEnd) {
    const Subject<int> source;
    AsyncItemBuffer<int> buffer(source);
    // This pull waits before there is an item, so 1 goes straight to it and counts as consumed.
    const Task<int> first = buffer.PullNextAsync();
    source.OnNext(1);
    source.OnNext(2);
    source.OnNext(3);
    source.OnNext(4);
    EXPECT_EQ(first.Get(), 1);
    EXPECT_EQ(buffer.PullNextAsync().Get(), 2);
    // Two of four items are consumed here. The skip sets the count to 3, passing over the 3, and
    // returns the 4.
    EXPECT_EQ(buffer.SkipToLatestAsync().Get(), 4);
    EXPECT_FALSE(buffer.HasBufferedItems());
    const Task<int> waiting = buffer.SkipToLatestAsync();
    source.OnCompleted();
    EXPECT_EQ(Outcome(waiting), "Observable sequence completed");
    // EnsureNone swallows only a timeout, so the source's end comes through as an error.
    EXPECT_EQ(Outcome(buffer.EnsureNoItemsAsync(1s)), "Observable sequence completed");
}

TEST(AsyncItemBuffer, DistinguishesTimeoutsFromCancellations) {
    base::TestClock clock;
    const Subject<int> source;
    AsyncItemBuffer<int> buffer(source);
    base::CancellationSource caller;
    const Task<int> late = buffer.PullNextAsync(1500ms);
    const Task<int> cancelled = buffer.PullNextAsync(1h, caller.Token());
    const Task<int> disposed = buffer.PullNextAsync(1h);
    const Task<> none = buffer.EnsureNoItemsAsync(1s);
    clock.Advance(2s);
    caller.Cancel();
    // Disposing cancels whatever still waits, so it must follow the timeouts and the caller's
    // cancellation.
    buffer.Dispose();
    EXPECT_EQ(Outcome(late), "Timed out waiting for next value after 1.5 seconds");
    EXPECT_EQ(Outcome(cancelled), "The operation was cancelled");
    EXPECT_EQ(Outcome(disposed), "The operation was cancelled");
    EXPECT_EQ(Outcome(none), "done");
}

TEST(AsyncItemBuffer, EnsureNoItemsConsumesAnUnexpectedItem) {
    const Subject<int> source;
    AsyncItemBuffer<int> buffer(source);
    source.OnNext(7);
    EXPECT_EQ(Outcome(buffer.EnsureNoItemsAsync(1s)), "Received unexpected item: 7");
    EXPECT_FALSE(buffer.HasBufferedItems());
}

}  // namespace
}  // namespace platform
