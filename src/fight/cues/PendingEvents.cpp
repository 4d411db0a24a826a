/*
 * Tracks predicted events from the moment they are raised until they have been both shown and
 * confirmed, or cancelled. Notices from the simulation add and resolve entries, while `Update`
 * starts the effects once the displayed time reaches an event's tick. Showing and confirmation can
 * come in either order, so whichever is second removes the entry.
 */
#include "fight/cues/PendingEvents.h"

#include "fight/camera/CameraController.h"
#include "fight/timelines/TimelineRuntimeManager.h"

namespace fight {

void PendingEvents::FollowEnds() {
    simulation::Runners& runners = simulation::Runners::Instance();
    _resolved = runners.EventNotices().Subscribe([this](const Notice& notice) {
        if (notice.Of->Id() == simulation::FIGHT_RUNNER) Resolve(*notice.Event);
    });
    _ended = runners.GameDestroyed().Subscribe([this](const simulation::Runners::Ended& ended) {
        if (ended.Of->Id() == simulation::FIGHT_RUNNER) _pending.clear();
    });
}

void PendingEvents::Add(const simulation::EventNotice& notice) {
    if (_spare.empty()) _spare.emplace_back();
    Pending& pending = _pending.emplace_back(std::move(_spare.back()));
    _spare.pop_back();
    pending.Key = notice.Key;
    pending.Event = notice.Event;
    // A reused entry still has the flags of its last event, whereas `Remove` has already emptied
    // its other state.
    pending.IsStarted = pending.IsConfirmed = false;
}

void PendingEvents::Resolve(const simulation::EventNotice& notice) {
    using enum simulation::EventNotice::Kinds;
    if (notice.Kind == Raised) return;
    for (size_t i = 0; i < _pending.size(); ++i) {
        Pending& pending = _pending[i];
        // Skipping confirmed entries lets a second event with the same key receive its own
        // outcome.
        if (pending.Key != notice.Key || pending.IsConfirmed) continue;
        if (notice.Kind == Cancelled) TakeBack(pending.Shown);
        pending.IsConfirmed = true;
        // A confirmed event that hasn't been shown yet stays, and `Update` removes it after
        // starting it.
        if (pending.IsStarted || notice.Kind == Cancelled) Remove(i);
        return;
    }
}

void PendingEvents::TakeBack(const Shown& shown) {
    if (auto* const timelines = TimelineRuntimeManager::Instance()) {
        for (const TimelineInstanceID run : shown.Timelines) {
            timelines->StopTimelinePlayerInstance(run);
        }
    }
    if (CameraController* const camera = CameraController::Instance()) {
        for (const std::uint32_t shake : shown.Shakes) camera->Shakes.StopShake(shake);
    }
}

void PendingEvents::Update(const Frames& frames) {
    auto shownTick = static_cast<float>(frames.Curr->Number());
    if (frames.Prev) {
        // Between ticks 100 and 101 with T = 0.5 this gives 100.5. At 60 ticks per second, an
        // event of tick 100 then has an elapsed time of 0.5 / 60, about 0.008 seconds.
        shownTick = engine::Lerp(static_cast<float>(frames.Prev->Number()), shownTick, frames.T);
    }
    for (size_t i = 0; i < _pending.size();) {
        Pending& pending = _pending[i];
        const float elapsed = (shownTick - static_cast<float>(pending.Event->Tick)) /
                              static_cast<float>(frames.Curr->UpdateRate());
        if (!pending.IsStarted && elapsed >= 0) {
            pending.IsStarted = true;
            _show(*pending.Event, frames, elapsed, pending.Shown);
        }
        if (pending.IsStarted && pending.IsConfirmed) {
            // The next entry moves to index `i`, so the index must not advance here.
            Remove(i);
        } else {
            ++i;
        }
    }
}

void PendingEvents::Remove(size_t index) {
    const auto removed = _pending.begin() + static_cast<std::ptrdiff_t>(index);
    removed->Event = nullptr;
    removed->Shown.Timelines.clear();
    removed->Shown.Shakes.clear();
    // Keep the entry so that a later event can reuse its memory.
    _spare.push_back(std::move(*removed));
    _pending.erase(removed);
}

}  // namespace fight
