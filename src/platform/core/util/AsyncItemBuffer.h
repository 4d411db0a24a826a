#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>
#include <vector>

#include "base/Cancellation.h"
#include "base/CompositeFormat.h"
#include "base/Observable.h"
#include "base/Task.h"
#include "platform/core/Errors.h"

namespace platform {

/// Records all items of an observable from construction on, so that one consumer can await them one
/// by one without missing any. Items are never discarded. The source may publish on any thread.
///
/// After the source has ended, the remaining items can still be pulled. Further pulls fail with the
/// source's error, or with an `InvalidOperationError` if it completed.
template <class T>
class AsyncItemBuffer {
public:
    explicit AsyncItemBuffer(const base::Observable<T>& source)
        : _subscription(source.Subscribe(
              [state = _state](const T& item) { state->Add(item); },
              [state = _state](const std::exception_ptr& error) { state->End(error); },
              [state = _state] {
                  state->End(std::make_exception_ptr(
                      base::InvalidOperationError("Observable sequence completed")));
              })) {}
    AsyncItemBuffer(const AsyncItemBuffer&) = delete;
    AsyncItemBuffer& operator=(const AsyncItemBuffer&) = delete;
    ~AsyncItemBuffer() { Dispose(); }

    bool HasBufferedItems() const {
        const std::lock_guard lock(_state->mutex);
        return _state->consumed < _state->items.size();
    }

    /// Returns the next item. Fails with a `TimeoutError` if none arrives in time.
    base::Task<T> PullNextAsync(std::optional<base::Ticks> timeout = {},
                                base::CancellationToken token = {}) {
        return Pull(_state, timeout, std::move(token));
    }

    /// Returns the newest buffered item and discards older ones. Waits for the next item if none is
    /// buffered.
    base::Task<T> SkipToLatestAsync(std::optional<base::Ticks> timeout = {},
                                    base::CancellationToken token = {}) {
        {
            const std::lock_guard lock(_state->mutex);
            if (_state->consumed < _state->items.size()) {
                _state->consumed = _state->items.size() - 1;
            }
        }
        return Pull(_state, timeout, std::move(token));
    }

    /// Fails with an `UnexpectedItemException` if an item is buffered or arrives within `timeout`.
    base::Task<> EnsureNoItemsAsync(base::Ticks timeout, base::CancellationToken token = {}) {
        return EnsureNone(Pull(_state, timeout, std::move(token)));
    }

    /// Stops recording and cancels pending pulls.
    void Dispose() {
        _subscription.End();
        for (const auto& [id, waiter] : _state->TakeWaiters()) {
            waiter.SetError(std::make_exception_ptr(base::CancelledError()));
        }
    }

private:
    using Source = base::TaskCompletionSource<T>;

    struct State {
        void Add(const T& item) {
            std::unique_lock lock(mutex);
            items.push_back(item);
            if (!waiters.empty()) {
                const auto waiter = waiters.extract(waiters.begin());
                ++consumed;
                lock.unlock();
                waiter.mapped().SetResult(item);
            }
        }

        void End(const std::exception_ptr& error) {
            {
                const std::lock_guard lock(mutex);
                end = error;
            }
            for (const auto& [id, waiter] : TakeWaiters()) {
                waiter.SetError(error);
            }
        }

        std::optional<Source> TakeWaiter(uint64_t id) {
            const std::lock_guard lock(mutex);
            const auto node = waiters.extract(id);
            return node ? std::optional(node.mapped()) : std::nullopt;
        }

        std::map<uint64_t, Source> TakeWaiters() {
            const std::lock_guard lock(mutex);
            return std::exchange(waiters, {});
        }

        std::mutex mutex;
        std::vector<T> items;
        size_t consumed = 0;
        std::exception_ptr end;
        /// Pending pulls. The code that removes a waiter must also complete it.
        std::map<uint64_t, Source> waiters;
        uint64_t lastWaiter = 0;
    };

    static base::Task<T> Pull(std::shared_ptr<State> state, std::optional<base::Ticks> timeout,
                              base::CancellationToken token) {
        base::Task<T> next;
        uint64_t id = 0;
        {
            const std::lock_guard lock(state->mutex);
            if (state->consumed < state->items.size()) {
                co_return state->items[state->consumed++];
            }
            if (state->end) {
                std::rethrow_exception(state->end);
            }
            id = ++state->lastWaiter;
            next = state->waiters[id].Task();
        }
        base::CancellationSource limit{token};
        if (timeout) {
            limit.CancelAfter(*timeout);
        }
        const auto cancellation = limit.Token().Register([weak = std::weak_ptr(state), id] {
            const auto state = weak.lock();
            if (const auto waiter = state ? state->TakeWaiter(id) : std::nullopt) {
                waiter->SetError(std::make_exception_ptr(base::CancelledError()));
            }
        });
        state = nullptr;  // a pending pull must not keep an abandoned buffer alive
        try {
            co_return co_await next.Inline();
        } catch (const base::CancelledError&) {
            if (limit.IsCancelled() && !token.IsCancelled()) {
                throw base::TimeoutError(
                    base::CompositeFormat("Timed out waiting for next value after {0} seconds",
                                          std::chrono::duration<double>(*timeout).count()));
            }
            throw;
        }
    }

    static base::Task<> EnsureNone(base::Task<T> next) {
        try {
            co_await next.Inline();
        } catch (const base::TimeoutError&) {
            co_return;
        }
        throw UnexpectedItemException<T>(next.Get());
    }

    std::shared_ptr<State> _state = std::make_shared<State>();
    base::Subscription _subscription;
};

}  // namespace platform
