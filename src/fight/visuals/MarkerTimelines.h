#pragma once

#include "fight/timelines/TimelineController.h"

/// Plays the timelines that are started by markers of other timelines.
namespace fight {

class VisualEntityBase;

/// Returns where to show the timeline that a marker starts. `time` is the marker's position in its
/// own timeline.
TimelinePlayerTransformParameters PlaceOf(const TimelineMarkerEventData& data,
                                          VisualEntityBase& entity, float time);

/// Starts the timeline that the marker names. `owner` is the entity whose timeline has the marker,
/// and `late` is the time since the marker was due, in seconds.
void PlayMarker(VisualEntityBase& owner, const VfxTimelineMarker& marker, float late);

}  // namespace fight
