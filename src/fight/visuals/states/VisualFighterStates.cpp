/*
 * Implements the visual states of a fighter, which apart from idle and bench play a timeline named
 * after the animation. Entering such a state gathers the bindings and the placement and keeps the
 * id of the started timeline, with which the exit ends it. All these timelines carry the same tag,
 * so that other states can stop them without knowing their ids.
 */
#include "fight/visuals/states/VisualFighterStates.h"

#include "engine/core/Node.h"
#include "fight/figures/AttachmentTransforms.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualMap.h"

namespace fight {

// The machine looks states up by their exact class, so a subclass needs its own entry even if its
// base class is listed.
std::span<const VisualFighterStateMachine::Factory> VisualFighterStates() {
    using Machine = VisualFighterStateMachine;
    // The returned span points to this array, which therefore has to be static.
    static constexpr Machine::Factory states[] = {
        &Machine::Create<VisualEntityStateAttack>, &Machine::Create<VisualEntityStateAttackIntro>,
        &Machine::Create<VisualEntityStateBench>,  &Machine::Create<VisualEntityStateGenericAnim>,
        &Machine::Create<VisualEntityStateIdle>,   &Machine::Create<VisualEntityStateReact>,
        &Machine::Create<VisualEntityStateRun>,    &Machine::Create<VisualEntityStateThrowMiss>,
    };
    return states;
}

void VisualEntityStateGenericAnim::OnEnter(const GenericAnimContext& context) {
    PlayTimeline(context);
}

void VisualEntityStateGenericAnim::PlayTimeline(const GenericAnimContext& context) {
    VisualFighter& fighter = GetOwner();
    TimelineController* const timelines = fighter.TimelineController();
    AttachmentTransforms* const points = fighter.AttachmentTransforms();
    // The state is entered even so, just without a timeline. `StopTimeline` then finds no id and
    // does nothing.
    if (!timelines || !points) return;
    TimelineController::PlayOptions options;
    options.Bindings.Set("MainActor", &fighter.SceneNode());
    if (VisualFighter* const opponent = GameBehaviour::GetOpponent(fighter.EntityRef())) {
        options.Bindings.Set("Opponent", &opponent->SceneNode());
    }
    if (VisualMap* const map = GameBehaviour::GetCurrentMap()) {
        options.Bindings.Set("Environment_Root", &map->SceneNode());
    }
    engine::Vector3 position = context.StartPosition;
    engine::Quaternion rotation;
    fighter.ConvertSimToVisualTransform(position, rotation);
    engine::Node& root = points->GetRootTransform();
    // The offset is the start position in the root's local space. If the root is at x = 3, neither
    // rotated nor scaled, a start at x = 5 gives an offset of 2.
    options.Transform = {.Parent = root,
                         .PositionOffset = root.InverseTransformPoint(position),
                         .OffsetRelativeTransform = root};
    options.StartTime = context.StartTime;
    options.IsMirrored = fighter.IsMirrored();
    options.Tag = MainTimelineTag;
    options.WrapModeOverride = WrapModeOverride();
    _timeline = timelines->Play(context.AnimName, options);
}

void VisualEntityStateGenericAnim::StopTimeline(bool interrupt) {
    // Clearing the id first means that a second call has nothing left to stop.
    const TimelineInstanceID timeline = std::exchange(_timeline, {});
    TimelineController* const timelines = GetOwner().TimelineController();
    if (!timeline || !timelines) return;
    interrupt ? timelines->Interrupt(timeline) : timelines->Stop(timeline);
}

void VisualEntityStateReact::OnEnter(const GenericAnimContext& context) {
    // This has to come before the new timeline starts, which has the same tag and would be stopped
    // as well.
    if (TimelineController* const timelines = GetOwner().TimelineController()) {
        timelines->StopAll(MainTimelineTag);
    }
    VisualEntityStateGenericAnim::OnEnter(context);
}

void VisualEntityStateAttack::OnEnter(const GenericAnimContext& context) {
    VisualEntityStateGenericAnim::OnEnter(context);
    if (GameBehaviour* const fight = GameBehaviour::Instance()) {
        fight->RenderingPriority().SetTeamPriority(GetOwner().Side());
    }
}

void VisualEntityStateBench::OnEnter(const GenericAnimContext&) {
    GetOwner().EnableSceneNode(false);
}

// The machine calls this whichever state follows, so the next state needn't show the fighter
// itself.
void VisualEntityStateBench::OnExit() { GetOwner().EnableSceneNode(true); }

}  // namespace fight
