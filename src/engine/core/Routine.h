#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace engine {

using RoutineId = std::uint64_t;

/// What a routine can wait for: seconds of game time, seconds of real time, or a condition that is
/// checked once per frame.
struct Seconds {
    float Value;
};
struct RealSeconds {
    float Value;
};
struct Until {
    std::function<bool()> Condition;
};

/// Work that is spread over several frames: a coroutine that waits for the next frame with
/// `co_yield nullptr`, or yields a longer wait or another routine. Start it with
/// `Component::StartRoutine`.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(_handle, other._handle);
        return *this;
    }
    ~Routine() {
        if (_handle) _handle.destroy();
    }

    /// Runs the routine up to its next wait. Returns true once it has ended, and rethrows its
    /// exceptions.
    bool Step();

private:
    explicit Routine(Handle handle) : _handle(handle) {}
    Handle _handle;
};

struct Routine::promise_type {
    std::function<bool()> Ready;     // must return true before the routine continues; may be empty
    std::unique_ptr<Routine> Inner;  // a yielded routine, which has to end first
    std::exception_ptr Error;

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { Error = std::current_exception(); }

    std::suspend_always yield_value(std::nullptr_t) { return {}; }
    std::suspend_always yield_value(Seconds wait);
    std::suspend_always yield_value(RealSeconds wait);
    std::suspend_always yield_value(Until wait) {
        Ready = std::move(wait.Condition);
        return {};
    }
    /// Runs the first step of the inner routine immediately. The outer routine continues in the
    /// frame in which the inner one ends.
    auto yield_value(Routine inner) {
        struct Awaiter {
            bool Done;
            bool await_ready() const noexcept { return Done; }
            void await_suspend(std::coroutine_handle<>) const noexcept {}
            void await_resume() const noexcept {}
        };
        const bool done = inner.Step();
        if (!done) Inner = std::make_unique<Routine>(std::move(inner));
        return Awaiter{done};
    }
    void await_transform() = delete;
};

}  // namespace engine
