#pragma once

#include <functional>
#include <utility>

namespace base {

/// Ends something, such as the calls of a callback, when `End` is called or the handle is
/// destroyed. Ending twice has no effect. A delivery that has begun on another thread may still
/// finish after `End` returns.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::function<void()> end) : _end(std::move(end)) {}
    Subscription(Subscription&& other) noexcept : _end(std::exchange(other._end, nullptr)) {}
    Subscription& operator=(Subscription&& other) noexcept;
    ~Subscription() { EndQuietly(); }

    /// Exceptions thrown while ending reach the caller. If the handle is destroyed instead, they
    /// are reported.
    void End();

    /// Releases the handle without ending the subscription, which then lasts as long as its source.
    void Keep() { _end = nullptr; }

    explicit operator bool() const { return _end != nullptr; }

private:
    void EndQuietly() noexcept;

    std::function<void()> _end;
};

}  // namespace base
