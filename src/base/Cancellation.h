#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <vector>

#include "base/Subscription.h"
#include "base/UtcTime.h"

namespace base {

class CancellationState;

/// Tells an operation that its caller has lost interest. A token made by default never does. Any
/// thread.
class CancellationToken {
public:
    CancellationToken() = default;

    bool CanBeCancelled() const { return _state != nullptr; }
    bool IsCancelled() const;
    void ThrowIfCancelled() const;

    /// Calls `callback` once, on the thread that cancels: at once when that has happened already.
    /// After the subscription has ended the callback doesn't run any more.
    Subscription Register(std::function<void()> callback) const;

private:
    friend class CancellationSource;
    explicit CancellationToken(std::shared_ptr<CancellationState> state)
        : _state(std::move(state)) {}

    std::shared_ptr<CancellationState> _state;
};

/// Cancels the tokens that it hands out; once it is gone they stay as they are. Any thread may
/// cancel.
class CancellationSource {
public:
    CancellationSource();
    /// Is also cancelled as soon as one of `parents` is.
    CancellationSource(std::initializer_list<CancellationToken> parents);
    CancellationSource(CancellationSource&&) noexcept = default;
    CancellationSource& operator=(CancellationSource&& other) noexcept;
    ~CancellationSource();

    CancellationToken Token() const { return CancellationToken(_state); }
    bool IsCancelled() const { return Token().IsCancelled(); }

    /// Calls what is registered, in order of registration. If some of it fails, the rest is called
    /// all the same, and then the first error is raised.
    void Cancel();

    /// Cancels after `span`, in place of an earlier such span.
    void CancelAfter(Ticks span);

private:
    std::shared_ptr<CancellationState> _state;
    Subscription _timer;
    std::vector<Subscription> _links;
};

}  // namespace base
