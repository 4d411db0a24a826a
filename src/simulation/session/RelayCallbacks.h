#pragma once

#include <deque>
#include <functional>
#include <random>

#include "simulation/session/Relay.h"

namespace simulation {

/// Says when a message arrives that is sent now, over a network as bad as wanted, always in the
/// same way.
class SimulatedArrivals {
public:
    SimulatedNetwork Network;

    /// None for one that gets lost.
    std::optional<base::Ticks> Next(bool isReliable);
    /// Null for a perfect one.
    const SimulatedNetwork* Simulated() const;

private:
    std::mt19937 _random{1};
};

/// The callbacks of one client, and what they are to be told in time. Main thread.
class RelayCallbacks {
public:
    using Delivery = std::function<void(IRelayCallbacks&)>;

    void Add(IRelayCallbacks& callbacks) { _callbacks.push_back(&callbacks); }
    void Remove(IRelayCallbacks& callbacks);

    /// Reliable messages don't overtake each other. Gives back when it will come.
    base::Ticks Expect(base::Ticks at, bool isReliable, Delivery deliver);
    void Clear() { _expected.clear(); }
    /// Tells what is due.
    void Deliver();

private:
    struct Expected {
        base::Ticks At;
        Delivery Deliver;
    };
    std::vector<IRelayCallbacks*> _callbacks;  // null for one removed during a delivery
    std::deque<Expected> _expected;
    base::Ticks _lastReliable{0};
};

}  // namespace simulation
