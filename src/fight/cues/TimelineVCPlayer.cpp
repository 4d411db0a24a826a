/*
 * Plays a timeline on a target while a component asks for it, and keeps the ID of each run under
 * the component's key. `Play` records the run, and `Follow` and `Stop` look it up by the same key.
 * The base class decides when each is called, and stops the old run before playing for a newer
 * request.
 */
#include "fight/cues/TimelineVCPlayer.h"

#include "fight/timelines/TimelineController.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualMap.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/Strings.h"

namespace fight {
namespace {

using simulation::ActiveTimelineComponent;

// Interpolates the timeline's time, for example from 0.50 and 0.52 to 0.51 at T = 0.5. While the
// target is frozen, the earlier time is held. `frames.Prev` must not be null, which
// `VisualCuesManager::UpdateDurationalEffects` ensures.
float EffectTime(const Frames& frames, const ActiveTimelineComponent& prev,
                 const ActiveTimelineComponent& curr) {
    const float time = prev.TimeElapsed.ToFloat();
    if (frames.Prev->Has<simulation::FreezeComponent>(prev.Target)) return time;
    return engine::Lerp(time, curr.TimeElapsed.ToFloat(), frames.T);
}

}  // namespace

void TimelineVCPlayer::Play(const Frames& frames, const Now& now) {
    const Component& component = now.Prev;
    const auto* const name = frames.Curr->FindAsset(component.TimelineName);
    VisualEntityBase* const source = EntityManager().GetVisualEntity(component.Source);
    VisualEntityBase* const target = EntityManager().GetVisualEntity(component.Target);
    if (!name || !source || !target || !source->TimelineController() ||
        !target->TimelineController()) {
        return;
    }
    TimelineController::PlayOptions options;
    // The component may already have been running for a while, so the timeline starts at that
    // point instead of at zero.
    options.StartTime = EffectTime(frames, now.Prev, now.Curr);
    options.IsMirrored = target->IsMirrored();
    if (auto* const map = EntityManager().GetSingletonVisualEntity<VisualMap>()) {
        options.Bindings.Set("Environment_Root", &map->SceneNode());
    }
    options.Bindings.Set("MainActor", &target->SceneNode());
    options.UpdateImmediately = true;
    options.IgnoreSpeedModifier = component.IgnoreTimeModifier;
    const TimelineInstanceID run =
        source->TimelineController()->Play(*target->TimelineController(), name->Value, options);
    // Without a recorded run, later calls of `Follow` and `Stop` for this key do nothing.
    if (!run) return;
    _runs.push_back({GetKey(component), run});
    if (component.ManualUpdateMode) target->TimelineController()->SetManualUpdateMode(run, true);
}

void TimelineVCPlayer::Follow(const Frames& frames, const Now& now) {
    if (!now.Prev.ManualUpdateMode) return;
    const auto run = std::ranges::find(_runs, GetKey(now.Prev), &Run::What);
    VisualEntityBase* const target = EntityManager().GetVisualEntity(now.Prev.Target);
    if (run == _runs.end() || !target || !target->TimelineController()) return;
    const float duration = now.Prev.Duration.ToFloat();
    // The position is a fraction of the duration: 0.5 of 2 seconds gives 0.25. A duration of zero
    // gives 0 instead of a division by zero.
    target->TimelineController()->SetNormalizedTimeAndEvaluate(
        run->Id, duration > 0 ? EffectTime(frames, now.Prev, now.Curr) / duration : 0);
}

void TimelineVCPlayer::Stop(const Frames&, const Component& component) {
    const auto run = std::ranges::find(_runs, GetKey(component), &Run::What);
    if (run == _runs.end()) return;
    const TimelineInstanceID id = run->Id;
    // Forget the run before looking for the target, so that no entry is left behind if the target
    // has gone. The ID is copied first because erasing invalidates `run`.
    _runs.erase(run);
    VisualEntityBase* const target = EntityManager().GetVisualEntity(component.Target);
    if (!target || !target->TimelineController()) return;
    if (component.RemoveAction == simulation::ActiveTimelineRemoveAction::Interrupt) {
        target->TimelineController()->Interrupt(id);
    } else {
        target->TimelineController()->Stop(id);
    }
}

}  // namespace fight
