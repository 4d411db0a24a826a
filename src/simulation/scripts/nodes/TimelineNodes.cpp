/*
 * Starts timelines through `TimelineSystem`, either as a one-shot or tied to a state entity. The
 * state node remembers the timeline entity it started: updates watch that entity and move its
 * time, and cleanup destroys it. The sticky charge node plays nothing itself, but records what to
 * show in its component.
 */
#include "simulation/scripts/nodes/TimelineNodes.h"

#include "simulation/scripts/runtime/TimelineSystem.h"

namespace simulation {

void PlayTimelineActionNode::Execute(ExecutionContext& ctx) const {
    if (!TimelineEvent) return;
    const EntityRef source = ctx.TryGetEntity(Source).value_or(ctx.ScriptOwner);
    const EntityRef target = ctx.TryGetEntity(Target).value_or(ctx.ScriptOwner);
    // Without a target nothing is played, yet the flow still continues below.
    if (target) {
        const auto x = ctx.TryGetFP(OffsetX), y = ctx.TryGetFP(OffsetY);
        std::optional<FPVector2> offset;
        // One connected axis is enough: `OffsetX` = 2 alone gives (2, 0). With neither, the
        // optional stays empty instead of becoming (0, 0).
        if (x || y) offset = FPVector2{x.value_or(FP(0)), y.value_or(FP(0))};
        TimelineSystem::PlayTimelineOneShot(ctx.F, source, target, TimelineEvent, offset, 0,
                                            IgnoreTimeModifier);
    }
    ctx.Flow(Out);
}

bool PlayTimelineStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    if (!TimelineEvent) return false;
    const EntityRef timeline =
        TimelineSystem::PlayTimeline(ctx.F, ctx.TryGetEntity(Source).value_or(ctx.ScriptOwner),
                                     ctx.GetEntity(Target), TimelineEvent,
                                     {.Duration = ctx.GetFP(Duration),
                                      .IgnoreTimeModifier = IgnoreTimeModifier,
                                      .RemoveAction = RemoveAction,
                                      .ManualUpdateMode = static_cast<bool>(NormalizedTime)});
    // Leave before `SetTime`, which needs the timeline's component.
    if (!timeline) return false;
    // Sets the position at once, so a manually driven timeline doesn't wait for the first update.
    SetTime(ctx, timeline);
    ctx.F.Set(stateEntity, ActivePlayTimelineComponent{.ActiveTimelineEntity = timeline});
    return true;
}

void PlayTimelineStateNode::SetTime(ExecutionContext& ctx, EntityRef timeline) const {
    if (const auto time = ctx.TryGetFP(NormalizedTime)) {
        // With a duration of 2, a time of 0.25 gives 0.5, and 1.5 is clamped to 1 and gives 2.
        ctx.F.Get<ActiveTimelineComponent>(timeline).TimeElapsed =
            Clamp01(*time) * ctx.GetFP(Duration);
    }
}

void PlayTimelineStateNode::HandleUpdate(ExecutionContext& ctx, EntityRef,
                                         ActivePlayTimelineComponent& state) const {
    // The node has no timer of its own: it ends once the timeline entity is gone.
    if (ctx.F.Exists(state.ActiveTimelineEntity)) return SetTime(ctx, state.ActiveTimelineEntity);
    ShutdownRecursive(ctx, StateShutdownReason::Ended);
}

void PlayTimelineStateNode::HandleCleanup(ExecutionContext& ctx, EntityRef,
                                          ActivePlayTimelineComponent& state) const {
    ctx.F.Destroy(state.ActiveTimelineEntity);
}

bool DisplayStickyChargeStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    if (!StickyTimeline) return false;
    // Both entities are resolved once here, and the node has no callback to follow later changes
    // of its ports.
    ctx.F.Set(stateEntity, ActiveDisplayStickyChargeStateNodeComponent{
                               .Source = ctx.TryGetEntity(Source).value_or(ctx.ScriptOwner),
                               .Target = ctx.TryGetEntity(Target).value_or(ctx.ScriptOwner),
                               .Timeline = StickyTimeline});
    return true;
}

}  // namespace simulation
