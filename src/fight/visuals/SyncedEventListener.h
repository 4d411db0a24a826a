#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "fight/core/Frames.h"
#include "simulation/session/Runners.h"

namespace fight {

class ISyncedEventListener {
public:
    virtual ~ISyncedEventListener() = default;
    virtual void Update(const Frames& frames) = 0;
};

/// Passes the fight's events of class `E` to a handler once the displayed frame has reached their
/// tick, in the order in which they were raised.
template <class E>
class SyncedEventListener final : public ISyncedEventListener {
public:
    explicit SyncedEventListener(std::function<void(const E&)> handler)
        : _handler(std::move(handler)),
          _subscription(simulation::Runners::Instance().OnNotice<E>(
              [this](const auto& notice) { _waiting.push_back(notice.Event->Event); },
              simulation::FIGHT_RUNNER)) {}

    void Update(const Frames& frames) override {
        const int shown = frames.Shown().Number();
        // Handlers may raise more events or end the fight, so they aren't called while `_waiting`
        // is iterated.
        _due.clear();
        for (auto& event : _waiting) {
            if (event->Tick <= shown) _due.push_back(std::move(event));
        }
        std::erase(_waiting, nullptr);
        for (const auto& event : _due) _handler(static_cast<const E&>(*event));
        _due.clear();
    }

private:
    const std::function<void(const E&)> _handler;
    std::vector<std::shared_ptr<const simulation::EventBase>> _waiting, _due;
    base::Subscription _subscription;
};

}  // namespace fight
