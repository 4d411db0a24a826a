/*
 * Decides for each key whether a callback runs at once, later or not at all. Admit parks it for a
 * debounce and otherwise asks TryEnter, whose record Release erases for a dedupe. One mutex guards
 * both maps, and callbacks run after it is unlocked.
 */
#include "game/operators/RateLimit.h"

#include "base/Clock.h"

namespace game {

void RateLimiter::Admit(const std::string& key, std::function<void()> take) {
    if (_limit.Kind == RateLimit::Kinds::Debounce) {
        Park(key, std::move(take));
    } else if (TryEnter(key)) {
        take();
    }
}

bool RateLimiter::TryEnter(const std::string& key) {
    const base::Ticks now = base::Clock::Uptime();
    const std::lock_guard lock(_mutex);
    const auto [last, isFirst] = _taken.try_emplace(key, now);
    if (isFirst) return true;
    if (_limit.Kind == RateLimit::Kinds::Dedupe || now - last->second < _limit.Span) return false;
    // Only accepted calls move the time, so dropped ones don't prolong the span.
    last->second = now;
    return true;
}

void RateLimiter::Release(const std::string& key) {
    if (_limit.Kind != RateLimit::Kinds::Dedupe) return;
    const std::lock_guard lock(_mutex);
    _taken.erase(key);
}

void RateLimiter::Park(const std::string& key, std::function<void()> take) {
    const std::lock_guard lock(_mutex);
    Parked& parked = _parked[key];
    parked.Take = std::move(take);
    base::Clock::After(_limit.Span, [self = shared_from_this(), key,
                                     generation = ++parked.Generation] {
        std::unique_lock lock(self->_mutex);
        Parked& parked = self->_parked[key];
        // A later Park has raised the generation: with calls at 0 and 3 and a span of 5, the timer
        // at 5 gives up and the one at 8 runs.
        if (parked.Generation != generation) return;
        const auto take = std::exchange(parked.Take, nullptr);
        lock.unlock();
        take();
    }).Keep();
}

}  // namespace game
