#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>

#include "base/UtcTime.h"

namespace game {

/// Limits how many messages of a class an operator accepts. Others are dropped without notifying
/// the sender.
struct RateLimit {
    enum class Kinds {
        Dedupe,         ///< drops messages while an earlier one is queued or being handled
        ThrottleFirst,  ///< drops messages for `Span` after each accepted one
        Debounce,       ///< accepts only the latest message, after `Span` without another one
    };
    Kinds Kind = Kinds::Dedupe;
    base::Ticks Span{};
};

/// Applies a limit separately to each key. Must be created with `std::make_shared`. Thread-safe.
class RateLimiter : public std::enable_shared_from_this<RateLimiter> {
public:
    explicit RateLimiter(RateLimit limit) : _limit(limit) {}

    /// Calls `take` now, later or never, depending on the limit.
    void Admit(const std::string& key, std::function<void()> take);
    /// Must be called when an accepted message has been handled.
    void Release(const std::string& key);

private:
    struct Parked {
        int Generation = 0;
        std::function<void()> Take;
    };

    bool TryEnter(const std::string& key);
    void Park(const std::string& key, std::function<void()> take);

    const RateLimit _limit;
    std::mutex _mutex;
    std::map<std::string, base::Ticks> _taken;  // time of the last accepted message
    std::map<std::string, Parked> _parked;
};

}  // namespace game
