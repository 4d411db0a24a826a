/*
 * Checks the permit limit under contention between worker threads, and what becomes of waiting
 * callers that are cancelled, dropped or left behind by a destroyed semaphore.
 */
#include "base/AsyncSemaphore.h"

#include <gtest/gtest.h>

#include <atomic>

#include "base/WorkerPool.h"

namespace base {
namespace {

Task<> CountInside(AsyncSemaphore* semaphore, std::atomic<int>* inside, std::atomic<int>* most) {
    co_await SwitchToWorker();
    const auto permit = co_await semaphore->Acquire();
    const int now = ++*inside;
    // A failed exchange reloads `seen`, so the loop ends once another task has stored an equal or
    // higher count.
    for (int seen = *most; seen < now && !most->compare_exchange_weak(seen, now);) {
    }
    co_await SwitchToWorker();
    // The count drops before `permit` is destroyed, so it never exceeds the number of permits
    // held.
    --*inside;
}

TEST(AsyncSemaphore, GrantsOnlyAsManyPermitsAsItHas) {
    AsyncSemaphore semaphore(2);
    std::atomic<int> inside = 0;
    std::atomic<int> most = 0;
    std::vector<Task<>> tasks;
    for (int i = 0; i < 200; ++i) {
        tasks.push_back(CountInside(&semaphore, &inside, &most));
    }
    WhenAll(std::move(tasks)).Get();
    EXPECT_LE(most, 2);
    EXPECT_TRUE(semaphore.TryAcquire());
}

TEST(AsyncSemaphore, SkipsCancelledAndDroppedWaiters) {
    AsyncSemaphore semaphore;
    CancellationSource source;
    auto held = semaphore.TryAcquire();
    EXPECT_FALSE(semaphore.TryAcquire());
    const auto cancelled = semaphore.Acquire(source.Token());
    auto dropped = semaphore.Acquire();
    const auto next = semaphore.Acquire();
    source.Cancel();
    EXPECT_THROW(static_cast<void>(cancelled.Get()), CancelledError);
    // This caller queued ahead of `next`, so the permit must get past its abandoned entry for
    // `next` to finish.
    dropped = {};
    held.Release();
    EXPECT_TRUE(next.Get());
}

TEST(AsyncSemaphore, FailsWaitersWhenDestroyed) {
    Task<AsyncSemaphore::Permit> waiting;
    {
        AsyncSemaphore semaphore(0);
        waiting = semaphore.Acquire();
    }
    EXPECT_THROW(static_cast<void>(waiting.Get()), CancelledError);
}

}  // namespace
}  // namespace base
