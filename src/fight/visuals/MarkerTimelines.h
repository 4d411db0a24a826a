#pragma once

#include "fight/timelines/TimelineController.h"

/// What markers of timelines start.
namespace fight {

class VisualEntityBase;

/// Where a marker at that time of its timeline wants to have what it starts.
TimelinePlayerTransformParameters PlaceOf(const TimelineMarkerEventData& data,
                                          VisualEntityBase& entity, float time);

/// Starts what the marker names, `late` seconds after its time. `owner` is whose timeline it is.
void PlayMarker(VisualEntityBase& owner, const VfxTimelineMarker& marker, float late);

}  // namespace fight
