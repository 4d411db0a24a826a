#pragma once

#include <deque>
#include <functional>
#include <random>

#include "simulation/session/Relay.h"

namespace simulation {

/// Calculates when a message that is sent now arrives over a simulated network. The random delays
/// and losses are the same in every run.
class SimulatedArrivals {
public:
    SimulatedNetwork Network;

    /// Returns the time of arrival, or nothing if the message is lost.
    std::optional<base::Ticks> Next(bool isReliable);
    /// Returns null if the network is perfect.
    const SimulatedNetwork* Simulated() const;

private:
    std::mt19937 _random{1};
};

/// The callbacks of one client, and the deliveries that are scheduled for them. Must be used on the
/// main thread.
class RelayCallbacks {
public:
    using Delivery = std::function<void(IRelayCallbacks&)>;

    void Add(IRelayCallbacks& callbacks) { _callbacks.push_back(&callbacks); }
    void Remove(IRelayCallbacks& callbacks);

    /// Schedules a delivery and returns the time at which it is due. That may be later than `at`,
    /// because reliable messages stay in order.
    base::Ticks Expect(base::Ticks at, bool isReliable, Delivery deliver);
    void Clear() { _expected.clear(); }
    /// Makes all deliveries that are due.
    void Deliver();

private:
    struct Expected {
        base::Ticks At;
        Delivery Deliver;
    };
    std::vector<IRelayCallbacks*> _callbacks;  // null if removed since the last `Deliver`
    std::deque<Expected> _expected;
    base::Ticks _lastReliable{0};
};

}  // namespace simulation
