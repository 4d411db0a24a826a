/*
 * Declares timeline clips that consist of data alone: none of them overrides a playback method or
 * creates a mixer. Some have no fields of their own, so their type and what they inherit from
 * `TimelineClip` say everything. Where a clip has fields, its `OBJECT_FIELDS` list names each of
 * them, and the two must be kept in step.
 */
#pragma once

#include "engine/core/FieldTypes.h"
#include "fight/timelines/TimelineClip.h"

/// Clips that only carry information for the authors of the simulation's data. They have no effect
/// on the timeline.
namespace fight {

// Mark the time spans in which a move changes the rules of the fight.
struct InvulnerabilityClip final : TimelineClip {
    OBJECT_FIELDS(InvulnerabilityClip, TimelineClip)
};
struct IndestructibleClip final : TimelineClip {
    OBJECT_FIELDS(IndestructibleClip, TimelineClip)
};
struct UnstoppableClip final : TimelineClip {
    OBJECT_FIELDS(UnstoppableClip, TimelineClip)
};
struct TechThrowWindowClip final : TimelineClip {
    OBJECT_FIELDS(TechThrowWindowClip, TimelineClip)
};
struct OpponentSpecialsLockClip final : TimelineClip {
    OBJECT_FIELDS(OpponentSpecialsLockClip, TimelineClip)
};
struct DisableGravityClip final : TimelineClip {
    OBJECT_FIELDS(DisableGravityClip, TimelineClip)
};
struct DisableCharacterToCharacterCollisionClip final : TimelineClip {
    OBJECT_FIELDS(DisableCharacterToCharacterCollisionClip, TimelineClip)
};
struct SlideControlClip final : TimelineClip {
    // Both values are plain numbers without a check here, so a negative distance is kept as it is.
    float Distance = 0, ClosestDistanceToTarget = 0;
    OBJECT_FIELDS(SlideControlClip, TimelineClip, Distance, ClosestDistanceToTarget)
};
struct AttackWindowClip final : TimelineClip {
    OBJECT_FIELDS(AttackWindowClip, TimelineClip)
};

struct ApplyAttributeClip final : TimelineClip {
    // Held as text and not resolved here, so a misspelled path goes unnoticed at this point.
    std::string Variable;  ///< path of the variable
    float Modifier = 1;
    OBJECT_FIELDS(ApplyAttributeClip, TimelineClip, Variable, Modifier)
};
struct AnimStateControlClip final : TimelineClip {
    // Refers to the state by name, which must be kept in step when a state is renamed.
    std::string AnimState;
    float BlendDuration = 0;
    bool IsLooping = false, MatchAnimClipDuration = false, EnableAnimTrackWorkflow = false;
    OBJECT_FIELDS(AnimStateControlClip, TimelineClip, AnimState, BlendDuration, IsLooping,
                  MatchAnimClipDuration, EnableAnimTrackWorkflow)
};
struct LinkAttachmentsClip final : TimelineClip {
    std::string FromAttachmentID, ToAttachmentID;
    // Scale needs its explicit default of one, because a scale of zero would shrink the attachment
    // to nothing.
    engine::Vector3 PositionOffset, RotationOffset, Scale = engine::Vector3::One;
    OBJECT_FIELDS(LinkAttachmentsClip, TimelineClip, FromAttachmentID, ToAttachmentID,
                  PositionOffset, RotationOffset, Scale)
};

}  // namespace fight
