#pragma once

#include <memory>

#include "base/Cancellation.h"
#include "base/Task.h"

namespace base {

/// Lets a limited number of operations through at a time, the others in the order in which they
/// came. It may be held across `co_await`, unlike a mutex. Any thread.
///
///     const auto permit = co_await _oneAtATime.Acquire();
class AsyncSemaphore {
    struct State;

public:
    /// The right to go on; given back when it is dropped.
    class [[nodiscard]] Permit {
    public:
        Permit() = default;
        Permit(Permit&&) noexcept = default;
        Permit& operator=(Permit other) noexcept {
            std::swap(_state, other._state);
            return *this;
        }
        ~Permit() { Release(); }

        explicit operator bool() const { return _state != nullptr; }
        void Release();

    private:
        friend class AsyncSemaphore;
        explicit Permit(std::shared_ptr<State> state) : _state(std::move(state)) {}

        std::shared_ptr<State> _state;
    };

    explicit AsyncSemaphore(int permits = 1);

    /// Fails with a `CancelledError` when the token is cancelled first.
    Task<Permit> Acquire(CancellationToken token = {});
    /// An empty permit when there is none left.
    Permit TryAcquire();

private:
    static Task<Permit> Acquire(std::shared_ptr<State> state, CancellationToken token);

    std::shared_ptr<State> _state;
};

}  // namespace base
