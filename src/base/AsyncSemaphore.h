#pragma once

#include <memory>

#include "base/Cancellation.h"
#include "base/Task.h"

namespace base {

/// Limits how many operations run at the same time. Waiting callers are admitted in the order in
/// which they arrived. Unlike a mutex, a permit may be held across `co_await`. Thread-safe.
///
///     const auto permit = co_await _oneAtATime.Acquire();
class AsyncSemaphore {
    struct State;

public:
    /// A permit, which is returned to the semaphore on destruction.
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

    /// Fails with a `CancelledError` if the token is cancelled first.
    Task<Permit> Acquire(CancellationToken token = {});
    /// Returns an empty permit if none is available.
    Permit TryAcquire();

private:
    static Task<Permit> Acquire(std::shared_ptr<State> state, CancellationToken token);

    std::shared_ptr<State> _state;
};

}  // namespace base
