/*
 * Computes arrival times for a simulated network, and queues deliveries until `Deliver` hands the
 * due ones, earliest first, to the registered callbacks.
 */
#include "simulation/session/RelayCallbacks.h"

#include <algorithm>

#include "base/Clock.h"

namespace simulation {

std::optional<base::Ticks> SimulatedArrivals::Next(bool isReliable) {
    const double chance = static_cast<double>(_random()) / std::mt19937::max();
    if (!isReliable && chance < Network.Loss) return std::nullopt;
    const double share = static_cast<double>(_random()) / std::mt19937::max();
    const auto jitter = static_cast<int64_t>(share * static_cast<double>(Network.Jitter.count()));
    return base::Clock::Uptime() + Network.Delay + base::Ticks(jitter);
}

const SimulatedNetwork* SimulatedArrivals::Simulated() const {
    const bool isPerfect =
        Network.Delay.count() == 0 && Network.Jitter.count() == 0 && Network.Loss == 0;
    return isPerfect ? nullptr : &Network;
}

void RelayCallbacks::Remove(IRelayCallbacks& callbacks) {
    std::ranges::replace(_callbacks, &callbacks, static_cast<IRelayCallbacks*>(nullptr));
}

base::Ticks RelayCallbacks::Expect(base::Ticks at, bool isReliable, Delivery deliver) {
    // A reliable message due at 100 after one due at 120 moves to 120. Equal times keep their
    // order, because `min_element` returns the first of them.
    if (isReliable) at = _lastReliable = std::max(at, _lastReliable);
    _expected.push_back({at, std::move(deliver)});
    return at;
}

void RelayCallbacks::Deliver() {
    const base::Ticks now = base::Clock::Uptime();
    for (;;) {
        const auto due = std::ranges::min_element(_expected, {}, &Expected::At);
        if (due == _expected.end() || due->At > now) break;
        // Taken out of the queue before the calls, because a callback may schedule or clear
        // deliveries, which would invalidate `due`.
        const auto deliver = std::move(due->Deliver);
        _expected.erase(due);
        // Goes by index, because a callback may add others. `Remove` only sets entries to null, so
        // the positions stay valid until the cleanup below.
        for (size_t i = 0; i < _callbacks.size(); ++i) {
            if (_callbacks[i]) deliver(*_callbacks[i]);
        }
    }
    std::erase(_callbacks, nullptr);
}

}  // namespace simulation
