/*
 * Turns a marker that was reached in one timeline into the start of another. `PlayMarker` chooses
 * the entity at which the new timeline is shown, has `PlaceOf` work out the parent node and
 * offsets there, and adds the bindings and start time. The owner's controller then plays it, with
 * the chosen entity's controller as the target.
 */
#include "fight/visuals/MarkerTimelines.h"

#include <cmath>

#include "fight/figures/AttachmentTransforms.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualMap.h"

namespace fight {

TimelinePlayerTransformParameters PlaceOf(const TimelineMarkerEventData& data,
                                          VisualEntityBase& entity, float time) {
    TimelinePlayerTransformParameters place{.PositionOffset = data.PositionOffset,
                                            .RotationOffset = data.RotationOffset};
    AttachmentTransforms* const points = entity.AttachmentTransforms();
    if (!points) {
        // Show the timeline at the entity itself.
        place.Parent = place.OffsetRelativeTransform = entity.SceneNode();
        return place;
    }
    engine::Node& root = points->GetRootTransform();
    engine::Node* const point =
        data.AttachmentID.empty() ? &root : points->GetTransform(data.AttachmentID);
    // An attachment point that isn't found falls back to the root, so the timeline is still shown.
    place.Parent = point ? point : &root;
    place.OffsetRelativeTransform =
        data.OffsetSpace == OffsetSpace::Local ? place.Parent : engine::Ref(root);
    const auto* const fighter = dynamic_cast<const VisualFighter*>(&entity);
    // `time` belongs to the owner's timeline, so it's only matched with the owner's animation. It
    // is converted to the nearest frame at 60 per second: 0.25 s is frame 15, and 0.24 s, or 14.4,
    // is frame 14.
    if (fighter && data.AttachRelativeTo == TimelineSourceType::Owner) {
        place.ParentPositionOffsetOverride =
            fighter->TryGetBoneOffset(fighter->CurrentAnimStateName(), data.AttachmentID,
                                      static_cast<int>(std::nearbyint(time * 60)));
    }
    return place;
}

void PlayMarker(VisualEntityBase& owner, const VfxTimelineMarker& marker, float late) {
    constexpr float OneFrame = 1 / 60.f;
    const TimelineMarkerEventData& data = marker.Data;
    const bool isOwner = data.AttachRelativeTo == TimelineSourceType::Owner;
    // Only a fighter has an opponent. For other owners, the timeline is shown at the owner even if
    // the marker asks for the opponent.
    VisualEntityBase* const entity =
        isOwner || !dynamic_cast<VisualFighter*>(&owner)
            ? &owner
            : static_cast<VisualEntityBase*>(GameBehaviour::GetOpponent(owner.EntityRef()));
    if (!entity || !entity->TimelineController()) return;
    TimelineController::PlayOptions options;
    options.Transform = PlaceOf(data, *entity, marker.Time);
    // The main actor is the owner, even if the timeline is shown at the opponent.
    options.Bindings.Set("MainActor", &owner.SceneNode());
    if (VisualMap* const map = GameBehaviour::GetCurrentMap()) {
        options.Bindings.Set("Environment_Root", &map->SceneNode());
    }
    // Skips what should have been played since the marker was due, plus one frame: 0.02 s late
    // starts at about 0.037 s.
    options.StartTime = late + OneFrame;
    options.IsMirrored = entity->IsMirrored();
    options.UpdateImmediately = true;
    owner.TimelineController()->Play(*entity->TimelineController(), data.EventName, options);
}

}  // namespace fight
