#pragma once

#include <functional>
#include <utility>

namespace base {

/// Something that goes on until it is ended: by `End` or by dropping the handle. Ending it twice
/// does nothing. A delivery that another thread has begun may still finish after `End` returns.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::function<void()> end) : _end(std::move(end)) {}
    Subscription(Subscription&& other) noexcept : _end(std::exchange(other._end, nullptr)) {}
    Subscription& operator=(Subscription&& other) noexcept;
    ~Subscription() { EndQuietly(); }

    /// Errors of the ending reach the caller here; where the handle is dropped, they are reported.
    void End();

    /// Lets it go on for as long as its source lives.
    void Keep() { _end = nullptr; }

    explicit operator bool() const { return _end != nullptr; }

private:
    void EndQuietly() noexcept;

    std::function<void()> _end;
};

}  // namespace base
