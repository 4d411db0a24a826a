#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/FieldTypes.h"
#include "fight/effects/GameplayCameraShake.h"

namespace fight {

/// Whose: that of the fighter whose timeline it is, or his opponent's.
enum class TimelineSourceType { Owner, Opponent };
ENUM_NAMES(TimelineSourceType, Owner, Opponent)

/// What offsets are relative to: the fighter's root or the point that something hangs on.
enum class OffsetSpace { Root, Local };
ENUM_NAMES(OffsetSpace, Root, Local)

/// A timeline that another one starts.
struct TimelineMarkerEventData {
    using SourceType = TimelineSourceType;

    std::string EventName = "hit_react_left";
    SourceType TimelineSource = SourceType::Owner;  ///< who has the timeline
    SourceType AttachRelativeTo = SourceType::Owner;
    std::string AttachmentID;  ///< the point at which it is shown
    engine::Vector3 PositionOffset;
    engine::Vector3 RotationOffset;  ///< in degrees
    engine::Vector3 Scale = engine::Vector3::One;
    fight::OffsetSpace OffsetSpace = fight::OffsetSpace::Root;
    std::optional<GameplayCameraShakeSettings> CameraShakeSettings;
    FIELDS(TimelineMarkerEventData, EventName, TimelineSource, AttachRelativeTo, AttachmentID,
           PositionOffset, RotationOffset, Scale, OffsetSpace, CameraShakeSettings)
};

/// Says what is shown when a hit of the move lands, or is blocked. The simulation names it.
struct HitMarker {
    std::string Name;
    float Time = 0;  ///< when the blow is out, in seconds
    std::vector<TimelineMarkerEventData> OnHitTimelines, OnBlockTimelines;
    FIELDS(HitMarker, Name, Time, OnHitTimelines, OnBlockTimelines)
};

/// Starts another timeline when its own one comes to it.
struct VfxTimelineMarker {
    float Time = 0;
    TimelineMarkerEventData Data;
    FIELDS(VfxTimelineMarker, Time, Data)
};

}  // namespace fight
