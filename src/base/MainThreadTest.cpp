/*
 * Checks the order in which the main thread runs jobs, frames and suspended coroutines, and what
 * happens to coroutines that are cancelled or dropped. The tests drive the static MainThread queue
 * by hand: Pump runs posted jobs, RunFrame also resumes coroutines that wait for a frame, and
 * Clear discards what is left.
 */
#include "base/MainThread.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "base/Unhandled.h"
#include "base/WorkerPool.h"

namespace base {
namespace {

TEST(MainThread, PumpAlsoRunsJobsPostedMeanwhileAndSurvivesErrors) {
    std::string log;
    const auto handler = SetUnhandledHandler(
        [&](const std::exception_ptr& error, std::string_view) { log += MessageOf(error); });
    MainThread::Post([&] {
        log += "a";
        MainThread::Post([&] { log += "d"; });
        throw Exception("b");
    });
    MainThread::Post([&] { log += "c"; });
    MainThread::Pump();
    // The handler refers to the local `log`, so the previous one has to be back before the test
    // returns.
    SetUnhandledHandler(handler);
    EXPECT_EQ(log, "abcd");
}

Task<> CountFrames(int* frames, int until) {
    while (*frames < until) {
        co_await NextFrame();
        ++*frames;
    }
}

TEST(MainThread, NextFrameResumesOncePerFrame) {
    int frames = 0;
    const Task<> counting = CountFrames(&frames, 2);
    const Task<> waiting = WaitUntil([&] { return frames == 2; });
    MainThread::Pump();
    // Pump alone doesn't count as a frame, so the coroutine is still at its first NextFrame.
    EXPECT_EQ(frames, 0);
    MainThread::RunFrame();
    EXPECT_EQ(frames, 1);
    EXPECT_FALSE(waiting.IsDone());
    MainThread::RunFrame();
    EXPECT_TRUE(counting.IsDone());
    EXPECT_TRUE(waiting.IsDone());
}

TEST(MainThread, WaitUntilEndsWhenCancelled) {
    CancellationSource source;
    const Task<> waiting = WaitUntil([] { return false; }, source.Token());
    source.Cancel();
    MainThread::RunFrame();
    EXPECT_THROW(waiting.Get(), CancelledError);
}

Task<> HoldUntil(Task<> task, std::shared_ptr<int> held) {
    co_await task;
    co_await NextFrame();
    *held = 1;
}

TEST(MainThread, ClearDestroysSuspendedCoroutinesAndFailsTheirAwaiters) {
    for (const bool waitsForFrame : {false, true}) {
        auto held = std::make_shared<int>();
        // The coroutine gets the only strong reference, so `watched` expires only if its frame is
        // destroyed.
        const std::weak_ptr<int> watched = held;
        const TaskCompletionSource<> source;
        const Task<> inner = HoldUntil(source.Task(), std::move(held));
        const Task<> outer = HoldUntil(inner, std::make_shared<int>());
        const Task<> onWorker = RunOnWorker([inner] { return inner; });
        source.SetResult();
        // Without Pump, Clear meets `inner` before it has gone past its first await; with Pump, it
        // waits in NextFrame.
        if (waitsForFrame) {
            MainThread::Pump();
        }
        MainThread::Clear();
        EXPECT_TRUE(watched.expired());
        EXPECT_THROW(outer.Get(), CancelledError);
        EXPECT_THROW(onWorker.Get(), CancelledError);
    }
}

}  // namespace
}  // namespace base
