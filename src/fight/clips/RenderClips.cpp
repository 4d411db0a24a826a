/*
 * Lets timeline clips change the main camera's post-processing and the order in which teams and
 * fighters are drawn. The start of a clip makes the change and stores a volume or a handle, and
 * its end uses that to take the change back. The priority clips depend on the side and role of the
 * entity for which the timeline plays, and do nothing without it or without a running fight.
 */
#include "fight/clips/RenderClips.h"

#include "engine/device/Log.h"
#include "engine/graphics/Camera.h"
#include "fight/visuals/GameBehaviour.h"

namespace fight {
namespace {

/// Returns the entity for which the timeline plays. Logs a warning and returns null if there is
/// none.
const VisualEntityBase* GetVisualEntity(const TimelineRun& run) {
    const auto* const entity =
        run.Character ? run.Character->GetComponent<VisualEntityBase>() : nullptr;
    if (!entity) {
        engine::Log::Warning(std::string("RenderingPriorityBehaviour.OnBehaviourPlay: ") +
                             (run.Character ? "ve" : "mainCharacter") +
                             " == null; owner = " + (run.Owner ? run.Owner->Name() : ""));
    }
    return entity;
}

}  // namespace

void PostProcessClip::OnBehaviourPlay() {
    const engine::Camera* const camera = engine::Camera::Main();
    if (!camera) return;
    _volume = camera->SceneNode().GetComponent<render::PostProcessVolume>();
    if (_volume) _volume->Profile = Profile;
}

void PostProcessClip::ProcessFrame() {
    const float rest = Length() - Time();
    // The weight falls linearly to 0 over the last seconds of the clip. With a length of 0.2, a
    // time of 0.1 and a fade of 0.15, the rest is 0.1 and the weight 0.67. A fade of 0 is excluded
    // because it would be the divisor.
    if (_volume && rest <= BlendOutTime && BlendOutTime > 0) {
        _volume->Weight = engine::Clamp01(rest / BlendOutTime);
    }
}

void PostProcessClip::OnBehaviourPause() {
    if (!_volume) return;
    // Another clip may have set its own profile in the meantime.
    if (_volume->Profile == Profile) _volume->Profile = nullptr;
    // The fade leaves the volume with a low weight. Clips set a weight only during their own fade,
    // so without this the next profile would start out faint.
    _volume->Weight = 1;
    _volume = nullptr;
}

void TeamRenderingPriorityClip::OnBehaviourPlay() {
    const VisualEntityBase* const entity = GetVisualEntity(Run());
    GameBehaviour* const fight = GameBehaviour::Instance();
    if (!entity || !fight) return;
    // Equality handles both sides at once: a right entity with `EnemyTeam` on top gives false ==
    // false, hence the left team.
    const bool isLeft = (entity->Side() == PlayerSide::Left) == (OnTop == PriorityType::Team);
    _priorityHandle =
        fight->RenderingPriority().StackTeamPriority(isLeft ? PlayerSide::Left : PlayerSide::Right);
}

void TeamRenderingPriorityClip::OnBehaviourPause() {
    // The exchange makes sure that a handle is popped only once. If the start returned early, the
    // invalid handle is passed on, so the manager has to accept it.
    const int handle = std::exchange(_priorityHandle, RenderingPriorityManager::kInvalidHandle);
    if (GameBehaviour* const fight = GameBehaviour::Instance()) {
        fight->RenderingPriority().PopTeamPriority(handle);
    }
}

void FighterRenderingPriorityClip::OnBehaviourPlay() {
    const VisualEntityBase* const entity = GetVisualEntity(Run());
    GameBehaviour* const fight = GameBehaviour::Instance();
    if (!entity || !fight) return;
    // A secondary fighter with `Teammate` on top gives false == false, so the primary one is drawn
    // in front.
    const bool isPrimary = entity->IsPrimary() == (OnTop == PriorityType::Self);
    // Kept for the end of the clip, which needs the side to pop the handle and does not look up
    // the entity again.
    _side = entity->Side();
    _priorityHandle = fight->RenderingPriority().StackFighterPriority(
        _side, isPrimary ? FighterPriority::Primary : FighterPriority::Secondary);
}

void FighterRenderingPriorityClip::OnBehaviourPause() {
    const int handle = std::exchange(_priorityHandle, RenderingPriorityManager::kInvalidHandle);
    if (GameBehaviour* const fight = GameBehaviour::Instance()) {
        fight->RenderingPriority().PopFighterPriority(_side, handle);
    }
}

}  // namespace fight
