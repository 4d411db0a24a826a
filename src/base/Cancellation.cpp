/*
 * Implements cancellation around one state that a source shares with its tokens. Registering
 * stores a callback under a growing key, cancelling takes the callbacks out one by one and runs
 * them unlocked, and closing discards those that are left. The mutex guards the map and the closed
 * flag, while the cancelled flag can also be read without it. Parent tokens and delays are
 * subscriptions whose callbacks cancel this same state.
 */
#include "base/Cancellation.h"

#include <atomic>
#include <map>
#include <mutex>

#include "base/Clock.h"
#include "base/Exception.h"
#include "base/OnceCallback.h"

namespace base {

class CancellationState : public std::enable_shared_from_this<CancellationState> {
public:
    bool IsCancelled() const { return _cancelled; }

    Subscription Register(std::function<void()> callback) {
        {
            const std::lock_guard lock(_mutex);
            // `Cancel` sets the flag under the same mutex, so a callback is either stored in time
            // for its loop or run below; none is missed.
            if (!_cancelled) {
                if (_closed) {
                    return {};
                }
                const uint64_t key = ++_last;
                auto once = std::make_shared<OnceCallback>(std::move(callback));
                _callbacks.emplace(key, once);
                // The weak reference keeps a leftover subscription from holding the state alive.
                // `End` is called even if the entry is gone, since `Cancel` may have just taken
                // the callback out to run it.
                return Subscription([self = weak_from_this(), key, once = std::move(once)] {
                    if (const auto state = self.lock()) {
                        const std::lock_guard lock(state->_mutex);
                        state->_callbacks.erase(key);
                    }
                    once->End();
                });
            }
        }
        // Only a cancelled state gets here, even one that was closed later. The mutex is free
        // again, so the callback may use the token.
        callback();
        return {};
    }

    void Cancel() {
        const auto self = shared_from_this();  // a callback may destroy the source
        std::exception_ptr firstError;
        std::unique_lock lock(_mutex);
        _cancelled = true;
        // Each round looks at the map afresh, because callbacks can change it while the lock is
        // released. If the first of three callbacks ends the second's subscription, only the third
        // still runs. A repeated `Cancel` finds the map empty.
        while (!_callbacks.empty()) {
            const auto callback = std::move(_callbacks.begin()->second);
            _callbacks.erase(_callbacks.begin());
            lock.unlock();
            try {
                callback->Run();
            } catch (...) {
                if (!firstError) {
                    firstError = std::current_exception();
                }
            }
            lock.lock();
        }
        lock.unlock();
        if (firstError) {
            std::rethrow_exception(firstError);
        }
    }

    /// Called when the source is destroyed. Drops the callbacks, which can't be called any more.
    void Close() {
        // Outlives the lock below, so that whatever the callbacks captured isn't destroyed while
        // the mutex is held.
        std::map<uint64_t, std::shared_ptr<OnceCallback>> dropped;
        {
            const std::lock_guard lock(_mutex);
            _closed = true;
            dropped.swap(_callbacks);
        }
        for (const auto& [key, callback] : dropped) {
            callback->End();
        }
    }

private:
    std::mutex _mutex;
    std::atomic<bool> _cancelled = false;
    bool _closed = false;
    uint64_t _last = 0;
    std::map<uint64_t, std::shared_ptr<OnceCallback>> _callbacks;
};

bool CancellationToken::IsCancelled() const { return _state && _state->IsCancelled(); }

void CancellationToken::ThrowIfCancelled() const {
    if (IsCancelled()) {
        throw CancelledError();
    }
}

Subscription CancellationToken::Register(std::function<void()> callback) const {
    return _state ? _state->Register(std::move(callback)) : Subscription();
}

CancellationSource::CancellationSource() : _state(std::make_shared<CancellationState>()) {}

CancellationSource::CancellationSource(std::initializer_list<CancellationToken> parents)
    : CancellationSource() {
    for (const CancellationToken& parent : parents) {
        // An already cancelled parent runs this at once, so the new source starts out cancelled.
        // Capturing the state instead of `this` keeps the callback valid after the source is
        // moved.
        _links.push_back(parent.Register([state = _state] { state->Cancel(); }));
    }
}

CancellationSource& CancellationSource::operator=(CancellationSource&& other) noexcept {
    // The previous state, timer and links go to `other`, whose destructor then closes them.
    std::swap(_state, other._state);
    std::swap(_timer, other._timer);
    std::swap(_links, other._links);
    return *this;
}

CancellationSource::~CancellationSource() {
    // A moved-from source has no state left to close.
    if (_state) {
        _links.clear();
        _timer = {};
        _state->Close();
    }
}

void CancellationSource::Cancel() { _state->Cancel(); }

void CancellationSource::CancelAfter(Ticks span) {
    _timer = Clock::After(span, [state = _state] { state->Cancel(); });
}

}  // namespace base
