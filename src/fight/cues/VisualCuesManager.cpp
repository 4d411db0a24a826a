/*
 * Connects the simulation's requests to the timelines and cues on screen. One-shot events pass
 * through `PendingEvents`, which calls `Play` when their tick is displayed, while lasting cues are
 * handled by a list of players that are updated in turn. Both find their entities through the same
 * entity manager.
 */
#include "fight/cues/VisualCuesManager.h"

#include "fight/cues/CuePlayers.h"
#include "fight/cues/TimelineVCPlayer.h"
#include "fight/timelines/TimelineController.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualMap.h"
#include "simulation/model/Strings.h"

namespace fight {
namespace {

// Gives the constructors of the different players one common function type, so that they fit in a
// table.
template <class T>
std::unique_ptr<IVisualCuesPlayer> Make(VisualEntityManager& entities) {
    return std::make_unique<T>(entities);
}

// A player must be listed here to be created. The order is also that of the updates and the debug
// text.
constexpr std::unique_ptr<IVisualCuesPlayer> (*PlayerTypes[])(VisualEntityManager&) = {
    &Make<AttachBoneToPositionPlayer>,
    &Make<CharacterPortraitPlayer>,
    &Make<FighterRenderPriorityVCPlayer>,
    &Make<StickyChargeVCPlayer>,
    &Make<TimelineVCPlayer>,
    &Make<UIGaugePlayer>,
    &Make<UIIconPlayer>,
};

}  // namespace

VisualCuesManager::VisualCuesManager(VisualEntityManager& entities) : _entities(entities) {
    for (const auto make : PlayerTypes) _players.push_back(make(entities));
    _oneShots.Follow<simulation::EventPlayTimeline>(
        [this](const simulation::EventPlayTimeline& event, const Frames& frames, float elapsed,
               PendingEvents::Shown& shown) { Play(event, frames, elapsed, shown); });
}

void VisualCuesManager::UpdateDurationalEffects(const Frames& frames) {
    // Players interpolate from the earlier frame, and some code, such as `EffectTime`, reads it
    // without a check.
    if (!frames.Prev) return;
    for (const auto& player : _players) player->Update(frames);
}

std::string VisualCuesManager::GetDebugString() const {
    std::string text;
    for (const auto& player : _players) text += player->GetDebugString() + "\n";
    return text;
}

// Returning early leaves `shown` empty, and the event isn't tried again because `PendingEvents`
// already counts it as started.
void VisualCuesManager::Play(const simulation::EventPlayTimeline& event, const Frames& frames,
                             float elapsed, PendingEvents::Shown& shown) {
    VisualEntityBase* const source = _entities.GetVisualEntity(event.Source);
    VisualEntityBase* const target = _entities.GetVisualEntity(event.Target);
    const auto* const name =
        frames.Curr->FindAsset(simulation::AssetRef<simulation::SimString>(event.EventName));
    if (!source || !target || !name || !source->TimelineController() ||
        !target->TimelineController()) {
        return;
    }
    if (event.LocalOnly && target->Side() != PlayerSide::Left) return;

    TimelineController::PlayOptions options;
    if (event.Offset) {
        engine::Vector3 position{event.Offset->X.ToFloat(), event.Offset->Y.ToFloat(), 0};
        engine::Quaternion rotation;
        source->ConvertSimToVisualTransform(position, rotation);
        // Only the position comes from the conversion above; the rotation is that of the source's
        // scene node.
        options.Transform = {.PositionOffset = position,
                             .RotationOffset = source->SceneNode().Rotation().EulerAngles()};
    }
    // An event noticed late skips what should already have been seen: 0.05 seconds elapsed and a
    // start time of 0.2 begin the timeline at 0.25.
    options.StartTime = elapsed + event.StartTime.ToFloat();
    options.IsMirrored = source->IsMirrored();
    if (auto* const map = _entities.GetSingletonVisualEntity<VisualMap>()) {
        options.Bindings.Set("Environment_Root", &map->SceneNode());
    }
    options.Bindings.Set("MainActor", &target->SceneNode());
    options.UpdateImmediately = true;
    options.EvenIfHidden = true;  // for example for a missile that vanished when it was blocked
    options.IgnoreSpeedModifier = event.IgnoreTimeModifier;
    // The recorded run lets `PendingEvents` stop the timeline if the event is cancelled.
    shown.Add(
        source->TimelineController()->Play(*target->TimelineController(), name->Value, options));
}

}  // namespace fight
