#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/FieldTypes.h"
#include "fight/effects/GameplayCameraShake.h"

namespace fight {

/// Selects the fighter whose timeline it is, or his opponent.
enum class TimelineSourceType { Owner, Opponent };
ENUM_NAMES(TimelineSourceType, Owner, Opponent)

/// What offsets are relative to: the fighter's root or the attachment point.
enum class OffsetSpace { Root, Local };
ENUM_NAMES(OffsetSpace, Root, Local)

/// Describes a timeline that is started by a marker in another one.
struct TimelineMarkerEventData {
    using SourceType = TimelineSourceType;

    std::string EventName = "hit_react_left";
    SourceType TimelineSource = SourceType::Owner;  ///< whose controller has the timeline
    SourceType AttachRelativeTo = SourceType::Owner;
    std::string AttachmentID;  ///< the point where the timeline is shown
    engine::Vector3 PositionOffset;
    engine::Vector3 RotationOffset;  ///< in degrees
    engine::Vector3 Scale = engine::Vector3::One;
    fight::OffsetSpace OffsetSpace = fight::OffsetSpace::Root;
    std::optional<GameplayCameraShakeSettings> CameraShakeSettings;
    FIELDS(TimelineMarkerEventData, EventName, TimelineSource, AttachRelativeTo, AttachmentID,
           PositionOffset, RotationOffset, Scale, OffsetSpace, CameraShakeSettings)
};

/// Defines the timelines that are shown when a hit of the move lands or is blocked. The simulation
/// refers to the marker by its name.
struct HitMarker {
    std::string Name;
    float Time = 0;  ///< when the attack is fully extended, in seconds
    std::vector<TimelineMarkerEventData> OnHitTimelines, OnBlockTimelines;
    FIELDS(HitMarker, Name, Time, OnHitTimelines, OnBlockTimelines)
};

/// Starts another timeline when its own timeline reaches `Time`.
struct VfxTimelineMarker {
    float Time = 0;
    TimelineMarkerEventData Data;
    FIELDS(VfxTimelineMarker, Time, Data)
};

}  // namespace fight
