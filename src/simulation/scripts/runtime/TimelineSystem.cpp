/*
 * Runs timelines as entities that carry an ActiveTimelineComponent, so the frame holds all of
 * their state. PlayTimeline creates such an entity, Update advances its time and destroys it when
 * it is over, and the finders scan these entities to answer queries or to stop one by name.
 * One-shot timelines bypass this: they leave no entity behind, so they can't be found or stopped
 * here.
 */
#include "simulation/scripts/runtime/TimelineSystem.h"

#include "simulation/model/EntityUtils.h"
#include "simulation/model/Events.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

void TimelineSystem::Update(Frame& f, EntityRef entity, ActiveTimelineComponent& timeline) {
    // This check comes before the one for manual and frozen timelines, so those also end when
    // their source or target is gone.
    if (!f.Exists(timeline.Source) || !f.Exists(timeline.Target)) return f.Destroy(entity);
    // Returning before time is added makes a freeze a pause: the timeline later continues from the
    // same TimeElapsed.
    if (timeline.ManualUpdateMode || f.Has<FreezeComponent>(timeline.Source)) return;
    timeline.TimeElapsed += timeline.IgnoreTimeModifier ? f.Context().OriginalDT : f.DeltaTime();
    // The comparison is strict, so a timeline lasts through the tick in which it reaches its
    // duration. With 3/60 and ticks of 1/60, the third update reaches 3/60 and the fourth destroys
    // it. A negative duration never ends it here.
    if (timeline.Duration >= 0 && timeline.TimeElapsed > timeline.Duration) f.Destroy(entity);
}

void TimelineSystem::PlayTimelineOneShot(Frame& f, EntityRef source, EntityRef target, Name name,
                                         std::optional<FPVector2> position, FP startTime,
                                         bool ignoreTimeModifier, bool localOnly) {
    auto* event = f.Event<EventPlayTimeline>();
    event->Source = source;
    event->Target = target;
    event->EventName = name.Id;
    event->Offset = position;
    event->StartTime = startTime;
    event->IgnoreTimeModifier = ignoreTimeModifier;
    event->LocalOnly = localOnly;
}

EntityRef TimelineSystem::PlayTimeline(Frame& f, EntityRef source, EntityRef target, Name name,
                                       const TimelineOptions& options) {
    // Update would destroy such a timeline on its first pass, so none is created.
    if (!f.Exists(source) || !f.Exists(target)) return {};
    const EntityRef entity = EntityUtils::Create(f);
    f.Set(entity, ActiveTimelineComponent{.Duration = options.Duration,
                                          .Source = source,
                                          .Target = target,
                                          .TimelineName = name,
                                          .IgnoreTimeModifier = options.IgnoreTimeModifier,
                                          .RemoveAction = options.RemoveAction,
                                          .ManualUpdateMode = options.ManualUpdateMode});
    return entity;
}

EntityRef TimelineSystem::PlayTimelineIfStopped(Frame& f, EntityRef source, EntityRef target,
                                                Name name, const TimelineOptions& options) {
    // If one is already playing, `options` are ignored: it keeps its own duration and flags, and
    // its time isn't reset.
    const EntityRef playing = FindTimelineEntity(f, source, target, name);
    return playing ? playing : PlayTimeline(f, source, target, name, options);
}

EntityRef TimelineSystem::FindTimelineEntity(const Frame& f, EntityRef source, EntityRef target,
                                             Name name) {
    // PlayTimeline doesn't check for duplicates, so several entities may match. The first in
    // filter order is returned.
    for (auto [entity, timeline] : f.Filter<ActiveTimelineComponent>()) {
        if (timeline.Source == source && timeline.Target == target &&
            timeline.TimelineName == name) {
            return entity;
        }
    }
    return {};
}

EntityRef TimelineSystem::FindTimelineEntity(const Frame& f, EntityRef target, Name name) {
    for (auto [entity, timeline] : f.Filter<ActiveTimelineComponent>()) {
        if (timeline.Target == target && timeline.TimelineName == name) return entity;
    }
    return {};
}

bool TimelineSystem::StopTimeline(Frame& f, EntityRef target, Name name) {
    const EntityRef entity = FindTimelineEntity(f, target, name);
    f.Destroy(entity);
    // This tests whether the search found an entity, not whether the entity still exists, so it is
    // valid after the destruction.
    return static_cast<bool>(entity);
}

void TimelineSystem::StopAllTimelines(Frame& f) {
    for (auto [entity, timeline] : f.Filter<ActiveTimelineComponent>()) f.Destroy(entity);
}

}  // namespace simulation
