#pragma once

#include <functional>
#include <vector>

#include "fight/core/Frames.h"
#include "fight/timelines/TimelineBindings.h"
#include "simulation/session/Runners.h"

namespace fight {

/// Shows events of the fight's simulation as soon as the displayed frame reaches their tick. If an
/// event was predicted but never happened, its effects are removed again.
class PendingEvents {
public:
    /// The effects that were started for one event.
    struct Shown {
        std::vector<TimelineInstanceID> Timelines;
        std::vector<std::uint32_t> Shakes;

        void Add(TimelineInstanceID run) {
            if (run) Timelines.push_back(run);
        }
    };

    /// Calls `show` for each event of class `E`. Its third argument is the time from the event to
    /// the displayed frame, in seconds.
    template <class E>
    void Follow(std::function<void(const E&, const Frames&, float, Shown&)> show) {
        _show = [show = std::move(show)](const simulation::EventBase& event, const Frames& frames,
                                         float elapsed, Shown& shown) {
            show(static_cast<const E&>(event), frames, elapsed, shown);
        };
        _raised = simulation::Runners::Instance().OnNotice<E>(
            [this](const Notice& notice) { Add(*notice.Event); }, simulation::FIGHT_RUNNER);
        FollowEnds();
    }

    void Update(const Frames& frames);

private:
    using Notice = simulation::Runners::Notice;
    struct Pending {
        simulation::EventKey Key;
        std::shared_ptr<const simulation::EventBase> Event;
        fight::PendingEvents::Shown Shown;
        bool IsStarted = false;
        bool IsConfirmed = false;
    };

    void FollowEnds();
    void Add(const simulation::EventNotice& notice);
    void Resolve(const simulation::EventNotice& notice);
    void TakeBack(const Shown& shown);
    void Remove(size_t index);

    std::function<void(const simulation::EventBase&, const Frames&, float, Shown&)> _show;
    std::vector<Pending> _pending, _spare;
    base::Subscription _raised, _resolved, _ended;
};

}  // namespace fight
