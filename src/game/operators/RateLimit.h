#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>

#include "base/UtcTime.h"

namespace game {

/// Which messages of one class an operator takes. One that it refuses is dropped without a word to
/// its sender.
struct RateLimit {
    enum class Kinds {
        Dedupe,         ///< none while an earlier one waits or is being handled
        ThrottleFirst,  ///< none until `Span` has passed since the last one that was taken
        Debounce,       ///< the latest, once none has come for `Span`
    };
    Kinds Kind = Kinds::Dedupe;
    base::Ticks Span{};
};

/// Applies a limit to each key by itself. Lives by `std::make_shared`. Any thread.
class RateLimiter : public std::enable_shared_from_this<RateLimiter> {
public:
    explicit RateLimiter(RateLimit limit) : _limit(limit) {}

    /// Calls `take` now, later or never.
    void Admit(const std::string& key, std::function<void()> take);
    /// What was taken has been dealt with.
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
    std::map<std::string, base::Ticks> _taken;  // when
    std::map<std::string, Parked> _parked;
};

}  // namespace game
