/*
 * Tests tasks from the outside: a completion source or a worker ends a task, and the test looks at
 * what its awaiters, blocking waits, combinators and callbacks then see. The test thread plays the
 * main thread, so continuations queued for it run only while the test pumps or blocks in a wait.
 * Many checks rely on that gap between completing a task and running its awaiters. Data shared
 * with workers has no lock; the tests read it only after a wait, a join or an idle pool has
 * ordered the accesses.
 */
#include "base/Task.h"

#include <gtest/gtest.h>

#include <atomic>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "base/Clock.h"
#include "base/MainThread.h"
#include "base/Unhandled.h"
#include "base/WorkerPool.h"

namespace base {
namespace {

using namespace std::chrono_literals;

// Turns either outcome into text, so that one comparison covers results and errors. The coroutine
// starts at once and runs up to its `co_await` within the call, so the caller knows that it is
// already waiting if the task is still pending.
Task<std::string> Describe(Task<int> task) {
    try {
        co_return std::to_string(co_await task);
    } catch (const Exception& e) {
        co_return e.what();
    }
}

TEST(Task, GivesItsResultOrErrorToEveryAwaiter) {
    const TaskCompletionSource<int> answered;
    const TaskCompletionSource<int> failed;
    const Task<std::string> before = Describe(answered.Task());
    const Task<std::string> beforeFailure = Describe(failed.Task());
    // Both coroutines above are suspended by now, so these two calls have to wake them.
    answered.SetResult(7);
    failed.SetError(std::make_exception_ptr(TimeoutError("too late")));
    EXPECT_EQ(before.Get(), "7");
    EXPECT_EQ(beforeFailure.Get(), "too late");
    // These awaiters come after the end: the task is done, so they go on without suspending and
    // must see the same outcome.
    EXPECT_EQ(Describe(answered.Task()).Get(), "7");
    EXPECT_EQ(Describe(failed.Task()).Get(), "too late");
    // A second completion is refused in two ways: the `Try` form returns false, the plain form
    // throws.
    EXPECT_FALSE(answered.TrySetResult(8));
    EXPECT_THROW(failed.SetResult(8), InvalidOperationError);
}

TEST(Task, FailsWhenItsLastCompletionSourceIsDestroyed) {
    auto source = std::make_unique<TaskCompletionSource<int>>();
    auto copy = std::make_unique<TaskCompletionSource<int>>(*source);
    const Task<int> task = source->Task();
    // The copy is still a writer of the same task, so losing the first source must not end it.
    // Only the second reset leaves no writer and cancels the task.
    source = nullptr;
    EXPECT_FALSE(task.IsDone());
    copy = nullptr;
    EXPECT_THROW(task.Get(), CancelledError);
}

TEST(Task, MovesAResultThatCannotBeCopied) {
    const TaskCompletionSource<std::unique_ptr<int>> source;
    const auto pass = [](Task<std::unique_ptr<int>> task) -> Task<std::unique_ptr<int>> {
        // The result can't be copied, so the task is awaited as an rvalue to let the pointer move
        // on into the coroutine's own result.
        co_return co_await std::move(task);
    };
    const auto passed = pass(source.Task());
    source.SetResult(std::make_unique<int>(3));
    EXPECT_EQ(*passed.Get(), 3);
}

// Records the thread on which the coroutine continues after `task`. The vector must outlive the
// coroutine and isn't locked, so callers wait for the returned task before they read an entry that
// another thread may have written.
Task<> NoteThread(Task<> task, std::vector<std::thread::id>* threads, bool anywhere) {
    if (anywhere) {
        co_await task.Anywhere();
    } else {
        co_await task;
    }
    threads->push_back(std::this_thread::get_id());
}

TEST(Task, AwaitersResumeOnTheirOwnThreadAndNotInsideSetResult) {
    const auto main = std::this_thread::get_id();
    std::vector<std::thread::id> threads;
    {
        const TaskCompletionSource<> source;
        const Task<> noted = NoteThread(source.Task(), &threads, false);
        // After the join, `SetResult` has surely returned. An awaiter run inside it would have
        // left an entry, but the list is still empty because the awaiter is queued for the main
        // thread, which runs it in `Wait`.
        std::thread([source] { source.SetResult(); }).join();
        EXPECT_TRUE(threads.empty());
        noted.Wait();
        EXPECT_EQ(threads.back(), main);
    }
    {
        const TaskCompletionSource<> source;
        const Task<> noted = NoteThread(source.Task(), &threads, false);
        source.SetResult();
        // Completing on the awaiter's own thread doesn't run it inline either: the one entry is
        // from the block above, and the second appears only after pumping.
        EXPECT_EQ(threads.size(), 1u);
        MainThread::Pump();
        EXPECT_EQ(threads.size(), 2u);
    }
    {
        const TaskCompletionSource<> source;
        // `Anywhere` gives up the return to the main thread, so the continuation runs elsewhere
        // although it was started here.
        const Task<> noted = NoteThread(source.Task(), &threads, true);
        source.SetResult();
        noted.Wait();
        EXPECT_NE(threads.back(), main);
    }
    {
        const TaskCompletionSource<> source;
        // The coroutine starts on a worker. Whether it reaches its `co_await` before or after
        // `SetResult`, it must go on off the main thread, so the race doesn't affect the check.
        const Task<> noted =
            RunOnWorker([&] { return NoteThread(source.Task(), &threads, false); });
        source.SetResult();
        noted.Wait();
        EXPECT_NE(threads.back(), main);
    }
}

TEST(Task, EndsOnlyAfterItsParametersAreDestroyed) {
    const auto hold = [](std::shared_ptr<int> held) -> Task<> {
        co_await SwitchToWorker();
        static_cast<void>(held);
    };
    // The coroutine ends on a worker while this thread waits, so a completion signalled before the
    // frame is destroyed would only fail now and then. Repeating makes that likely to show.
    for (int i = 0; i < 200; ++i) {
        auto held = std::make_shared<int>();
        const std::weak_ptr<int> watched = held;
        // The move leaves the coroutine as the only owner, so the weak pointer expires exactly
        // when its parameter is destroyed.
        hold(std::move(held)).Wait();
        ASSERT_TRUE(watched.expired());
    }
}

// The coroutine needs the main thread for its second half while that thread is blocked in `Get`.
// Without running queued jobs there, the two would wait for each other forever.
TEST(Task, BlockingTheMainThreadStillRunsItsJobs) {
    const auto comeBack = []() -> Task<bool> {
        co_await SwitchToWorker();
        co_await SwitchToMainThread();
        co_return MainThread::IsCurrent();
    };
    EXPECT_TRUE(comeBack().Get());
}

TEST(Task, BlockingWaitTimesOut) {
    TestClock clock;
    const TaskCompletionSource<> never;
    // This job gets its turn only while the main thread waits below. It advances the clock by
    // exactly the timeout, so reaching the limit already counts as timed out.
    MainThread::Post([&] { clock.Advance(5s); });
    EXPECT_FALSE(never.Task().Wait(5s));

    const Task<bool> onWorker = RunOnWorker([task = never.Task()] { return task.Wait(5s); });
    // The worker's wait must have begun before the clock moves. Otherwise its five seconds would
    // start after the advance and never pass.
    clock.WaitForTimers(1);
    clock.Advance(5s);
    EXPECT_FALSE(onWorker.Get());
}

TEST(WhenAll, WaitsForAllAndRaisesTheFirstErrorOfTheList) {
    const TaskCompletionSource<int> first;
    const TaskCompletionSource<int> second;
    const TaskCompletionSource<int> third;
    const Task<std::vector<int>> all =
        WhenAll(std::vector{first.Task(), second.Task(), third.Task()});
    // The errors arrive in reverse order, third before second, so that order in time and order in
    // the list give different answers. The expected `ArgumentError` belongs to the second task.
    third.SetError(std::make_exception_ptr(TimeoutError()));
    second.SetError(std::make_exception_ptr(ArgumentError("second")));
    // Runs what is queued, so that a combined task ending early on an error would be noticed.
    MainThread::Pump();
    EXPECT_FALSE(all.IsDone());
    first.SetResult(1);
    EXPECT_THROW(all.Get(), ArgumentError);

    EXPECT_EQ(WhenAll(std::vector{Task<int>::FromResult(4), Task<int>::FromResult(5)}).Get(),
              (std::vector{4, 5}));
    EXPECT_TRUE(WhenAll(std::vector<AnyTask>()).IsDone());
}

// An error counts as an ending too: the failed task's index, 1, is returned and its error isn't
// thrown. The slower task stays usable, and an empty list is an error because nothing in it could
// ever end.
TEST(WhenAny, ReturnsTheFirstToEndWithoutCancellingTheOthers) {
    const TaskCompletionSource<int> slow;
    const TaskCompletionSource<> fast;
    const Task<size_t> any = WhenAny(slow.Task(), fast.Task());
    EXPECT_FALSE(any.IsDone());
    fast.SetError(std::make_exception_ptr(TimeoutError()));
    EXPECT_EQ(any.Get(), 1u);
    slow.SetResult(2);
    EXPECT_EQ(slow.Task().Get(), 2);
    EXPECT_THROW(WhenAny(std::vector<AnyTask>()).Get(), ArgumentError);
}

TEST(FireAndForget, ReportsEachErrorExactlyOnce) {
    const auto failed = Task<int>::FromError(std::make_exception_ptr(TimeoutError("failed")));
    const auto cancelled = Task<int>::FromError(std::make_exception_ptr(CancelledError("left")));
    const auto good = Task<int>::FromResult(1);
    // Each row gives the exact log, so a missing, repeated or misplaced report fails. A throwing
    // continuation reaches the error callback, `rethrow` adds the unhandled handler after the
    // callback, and a cancellation without a callback is silent.
    const struct {
        Task<int> task;
        bool hasCallback;
        bool continuationThrows;
        bool rethrow;
        std::string expected;
    } cases[] = {
        {good, true, false, false, "went on with 1;"},
        {good, true, true, false, "error: broken;"},
        {failed, true, false, false, "error: failed;"},
        {failed, true, false, true, "error: failed;unhandled: failed;"},
        {failed, false, false, false, "unhandled: failed;"},
        {cancelled, true, false, false, "error: left;"},
        {cancelled, false, false, false, ""},
        {Task<int>(), true, false, false, "error: The task is empty and can't be awaited;"},
    };
    for (const auto& each : cases) {
        std::string log;
        // The handler writes to this iteration's `log`, so the previous one is put back before
        // `log` goes out of scope.
        const auto handler =
            SetUnhandledHandler([&](const std::exception_ptr& error, std::string_view) {
                log += "unhandled: " + MessageOf(error) + ";";
            });
        std::function<void(std::exception_ptr)> onError;
        if (each.hasCallback) {
            onError = [&](std::exception_ptr error) { log += "error: " + MessageOf(error) + ";"; };
        }
        FireAndForget<int>(
            each.task, onError,
            [&](const int& result) {
                if (each.continuationThrows) {
                    throw Exception("broken");
                }
                log += "went on with " + std::to_string(result) + ";";
            },
            each.rethrow);
        // Lets the workers finish before the log is compared and its handler removed.
        WorkerPool::WaitIdle();
        SetUnhandledHandler(handler);
        EXPECT_EQ(log, each.expected);
    }
}

TEST(FireAndForget, RunsCallbacksOnTheMainThreadIfStartedThere) {
    const TaskCompletionSource<> good, bad;
    std::vector<bool> onMain;
    // Accepts any arguments, so it serves both as error callback and as continuation.
    const auto note = [&](auto&&...) { onMain.push_back(MainThread::IsCurrent()); };
    FireAndForget(good.Task(), note, note);
    FireAndForget(bad.Task(), note, note);
    // The tasks end on a worker, yet both callbacks must come back to the main thread. Only that
    // thread then touches `onMain`, which is why it needs no lock.
    WorkerPool::Post([good, bad] {
        good.SetResult();
        bad.TrySetCancelled();
    });
    MainThread::PumpUntil([&] { return onMain.size() == 2; });
    EXPECT_EQ(onMain, std::vector(2, true));
}

}  // namespace
}  // namespace base
