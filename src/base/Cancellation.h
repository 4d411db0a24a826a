#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <vector>

#include "base/Subscription.h"
#include "base/UtcTime.h"

namespace base {

class CancellationState;

/// Tells an operation that its caller no longer needs the result. A default-constructed token is
/// never cancelled. Thread-safe.
class CancellationToken {
public:
    CancellationToken() = default;

    bool CanBeCancelled() const { return _state != nullptr; }
    bool IsCancelled() const;
    void ThrowIfCancelled() const;

    /// Calls `callback` once, on the thread that cancels the token, or immediately if the token is
    /// already cancelled. The callback no longer runs after the subscription has ended.
    Subscription Register(std::function<void()> callback) const;

private:
    friend class CancellationSource;
    explicit CancellationToken(std::shared_ptr<CancellationState> state)
        : _state(std::move(state)) {}

    std::shared_ptr<CancellationState> _state;
};

/// Creates tokens and cancels them. After the source is destroyed, its tokens keep their state. Any
/// thread may call `Cancel`.
class CancellationSource {
public:
    CancellationSource();
    /// The source is also cancelled as soon as one of `parents` is.
    CancellationSource(std::initializer_list<CancellationToken> parents);
    CancellationSource(CancellationSource&&) noexcept = default;
    CancellationSource& operator=(CancellationSource&& other) noexcept;
    ~CancellationSource();

    CancellationToken Token() const { return CancellationToken(_state); }
    bool IsCancelled() const { return Token().IsCancelled(); }

    /// Calls the registered callbacks in the order of registration. If some of them throw, the
    /// others still run, and then the first exception is rethrown.
    void Cancel();

    /// Cancels after `span`. Replaces a delay set before.
    void CancelAfter(Ticks span);

private:
    std::shared_ptr<CancellationState> _state;
    Subscription _timer;
    std::vector<Subscription> _links;
};

}  // namespace base
