/*
 * Hands out a fixed number of permits, and passes a released one straight to the caller that has
 * waited longest. Permits and waiting coroutines refer to the shared state rather than to the
 * semaphore object, so a permit may outlive the semaphore. Whoever extracts a waiting entry under
 * the mutex, be it a release or a cancellation, is the one who completes it.
 */
#include "base/AsyncSemaphore.h"

#include <cstdint>
#include <map>
#include <mutex>
#include <optional>

namespace base {

struct AsyncSemaphore::State {
    /// Removes a waiting caller and returns its task, which must then be completed. Returns no
    /// value if the caller has already been removed.
    std::optional<TaskCompletionSource<Permit>> TakeWaiting(uint64_t id) {
        const std::lock_guard lock(mutex);
        auto node = waiting.extract(id);
        return node ? std::optional(std::move(node.mapped())) : std::nullopt;
    }

    std::mutex mutex;
    int free = 0;
    // Ids only grow, so the first entry of the map is the oldest caller.
    uint64_t lastWaiting = 0;
    std::map<uint64_t, TaskCompletionSource<Permit>> waiting;
};

AsyncSemaphore::AsyncSemaphore(int permits) : _state(std::make_shared<State>()) {
    _state->free = permits;
}

AsyncSemaphore::Permit AsyncSemaphore::TryAcquire() {
    const std::lock_guard lock(_state->mutex);
    if (_state->free == 0) {
        return {};
    }
    --_state->free;
    return Permit(_state);
}

Task<AsyncSemaphore::Permit> AsyncSemaphore::Acquire(CancellationToken token) {
    return Acquire(_state, std::move(token));
}

Task<AsyncSemaphore::Permit> AsyncSemaphore::Acquire(std::shared_ptr<State> state,
                                                     CancellationToken token) {
    token.ThrowIfCancelled();
    Task<Permit> permit;
    uint64_t id = 0;
    {
        const std::lock_guard lock(state->mutex);
        if (state->free > 0) {
            --state->free;
            co_return Permit(state);
        }
        id = ++state->lastWaiting;
        permit = state->waiting[id].Task();
    }
    // If the token was cancelled after the check above, the callback runs right here. The mutex
    // must be free by then, because `TakeWaiting` locks it.
    const auto cancellation = token.Register([weak = std::weak_ptr(state), id] {
        const auto state = weak.lock();
        if (const auto waiting = state ? state->TakeWaiting(id) : std::nullopt) {
            waiting->TrySetCancelled();
        }
    });
    state = nullptr;  // otherwise waiting callers would keep an abandoned semaphore alive
    co_return co_await std::move(permit).Inline();
}

void AsyncSemaphore::Permit::Release() {
    // Emptying the permit first makes a second release, such as the destructor's, do nothing.
    const auto state = std::exchange(_state, nullptr);
    if (!state) {
        return;
    }
    std::unique_lock lock(state->mutex);
    if (state->waiting.empty()) {
        ++state->free;
        return;
    }
    // `free` stays 0 here, so a newcomer can't overtake the queue. Unlocking before the result is
    // set lets code that resumes from it use the semaphore.
    const auto next = state->waiting.extract(state->waiting.begin());
    lock.unlock();
    next.mapped().SetResult(Permit(state));
}

}  // namespace base
