/*
 * Reacts to hit events of the simulation by starting timelines, sounds and camera shakes.
 * `PendingEvents` calls `Show` for a hit result; `Show` brings the attacker's side forward, starts
 * the common block reaction, looks up the marker of the attacker's move and hands its timelines to
 * `Play` one by one. Timelines and shakes are entered in `shown`, which belongs to the event, so
 * that they can be undone when a rollback takes the hit back.
 */
#include "fight/cues/HitResultTimelinesManager.h"

#include "fight/audio/AudioController.h"
#include "fight/camera/CameraController.h"
#include "fight/figures/AttachmentTransforms.h"
#include "fight/timelines/TimelineController.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/MarkerTimelines.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"
#include "simulation/fight/effects/HitEventEffectData.h"

namespace fight {
namespace {

using simulation::HitResult, simulation::HitResultFlags;

/// Plays one of the entity's own timelines for the entity itself.
TimelineInstanceID PlayOwn(VisualEntityBase* entity, engine::Node& mainActor,
                           std::string_view event, float startTime, bool atOnce,
                           std::optional<TimelinePlayerTransformParameters> place = {}) {
    // An empty ID stands for nothing played; callers pass it on to `Shown::Add` without a check.
    if (!entity || !entity->TimelineController()) return {};
    TimelineController::PlayOptions options;
    options.StartTime = startTime;
    options.IsMirrored = entity->IsMirrored();
    options.Transform = std::move(place);
    options.Bindings.Set("MainActor", &mainActor);
    options.UpdateImmediately = atOnce;
    return entity->TimelineController()->Play(event, options);
}

}  // namespace

HitResultTimelinesManager::HitResultTimelinesManager(VisualEntityManager& entities)
    : _entities(entities) {
    _hits.Follow<simulation::EventHitResult>(
        [this](const simulation::EventHitResult& event, const Frames& frames, float elapsed,
               Shown& shown) { Show(event.Result, frames, elapsed, shown); });
}

void HitResultTimelinesManager::Show(const HitResult& result, const Frames& frames, float elapsed,
                                     Shown& shown) {
    VisualEntityBase* const attacker = _entities.GetVisualEntity(result.Attacker);
    VisualEntityBase* const defender = _entities.GetVisualEntity(result.Defender);
    // Misses and hits on invulnerable defenders end here, before anything is shown. A blocked hit
    // must carry `Hit` as well to get past.
    if (!result.Has(HitResultFlags::Hit) || result.Has(HitResultFlags::Invulnerable)) return;
    if (const auto* const fighter = dynamic_cast<const VisualFighter*>(attacker)) {
        GameBehaviour::Instance()->RenderingPriority().SetTeamPriority(fighter->Side());
    }
    const bool isBlocked = result.Has(HitResultFlags::Blocked);
    // Timelines start later than `elapsed` by the frame's `OriginalDT`: with 1/60 and an `elapsed`
    // of 0.1, they start at about 0.117.
    const float startTime = elapsed + ForQuery(*frames.Curr).Context().OriginalDT.ToFloat();
    // Comes before the lookups below, so a block is visible even when the attacker is gone or the
    // move has no marker.
    if (isBlocked && defender && defender->AttachmentTransforms()) {
        engine::Node& root = defender->AttachmentTransforms()->GetRootTransform();
        shown.Add(PlayOwn(
            defender, defender->SceneNode(), VFX_Block_React, startTime, false,
            TimelinePlayerTransformParameters{.Parent = root, .OffsetRelativeTransform = root}));
    }

    const auto* const hit = frames.Curr->FindAsset(result.HitData.OriginalStaticData);
    // The attacker may no longer exist, for example a pet that bites only once.
    if (!attacker || !hit || hit->HitMarkerID.empty()) return;
    // The audio is notified before the marker lookup, so a hit without a marker reaches it too. If
    // the attack's source has no visual entity, the node passed is null.
    if (AudioController* const audio = attacker->AudioController(); audio && !isBlocked) {
        VisualEntityBase* const source = _entities.GetVisualEntity(result.AttackSource);
        audio->NotifyHitMarker(result.AttackType, source ? &source->SceneNode() : nullptr);
    }
    const HitMarker* const marker =
        attacker->TimelineController()
            ? attacker->TimelineController()->GetMarker(hit->AbilityName, hit->HitMarkerID)
            : nullptr;
    if (!marker) return;
    CameraController* const camera = CameraController::Instance();
    const ShakeDirection direction =
        GameplayCameraShakeDirections::HitReactionToDirection(hit->ReactionAnimName);
    for (const auto& data : isBlocked ? marker->OnBlockTimelines : marker->OnHitTimelines) {
        const bool isOwners = data.TimelineSource == TimelineSourceType::Owner;
        VisualEntityBase* const source = isOwners ? attacker : defender;
        // `Play` dereferences the source without a check and relies on this one, which picks the
        // entity in the same way.
        if (!source || !source->TimelineController()) continue;
        Play(data, result, marker->Time, startTime, shown);
        if (data.CameraShakeSettings && camera) {
            shown.Shakes.push_back(
                camera->Shakes.PlayShake(*data.CameraShakeSettings, direction,
                                         source->TeamID() == GameBehaviour::GetRightTeamId()));
        }
        // The timeline belongs to the defender but has the source of the current timeline as its
        // main actor. A blocked critical hit doesn't get it.
        if (!isBlocked && result.Has(HitResultFlags::Crit)) {
            shown.Add(PlayOwn(defender, source->SceneNode(), VFX_Status_Crit, startTime, true));
        }
    }
}

void HitResultTimelinesManager::Play(const TimelineMarkerEventData& data, const HitResult& result,
                                     float markerTime, float startTime, Shown& shown) {
    const auto entity = [&](TimelineSourceType whose) {
        return _entities.GetVisualEntity(whose == TimelineSourceType::Owner ? result.Attacker
                                                                            : result.Defender);
    };
    VisualEntityBase* const source = entity(data.TimelineSource);
    VisualEntityBase* const anchor = entity(data.AttachRelativeTo);
    if (!anchor || !anchor->TimelineController()) return;
    TimelineController::PlayOptions options;
    options.StartTime = startTime;
    options.IsMirrored = anchor->IsMirrored();
    options.Transform = PlaceOf(data, *anchor, markerTime);
    // Has to follow `PlaceOf`, whose result replaces the whole transform.
    options.Transform->LocalScaleOverride = data.Scale;
    options.Bindings.Set("MainActor", &source->SceneNode());
    options.UpdateImmediately = true;
    // The source's timeline runs on the anchor's controller: with the attacker as source and the
    // defender as anchor, the attacker's effect is placed relative to the defender and mirrored
    // like him.
    shown.Add(
        source->TimelineController()->Play(*anchor->TimelineController(), data.EventName, options));
}

}  // namespace fight
