/*
 * Implements the nodes that wait and tick. A wait stores its start tick and remaining frames when
 * it begins, counts down in `HandleUpdate`, and ends through `Finish`, which a true condition can
 * also trigger. The ticking node adds up elapsed time instead.
 */
#include "simulation/scripts/nodes/TimeNodes.h"

#include "simulation/model/FighterComponents.h"

namespace simulation {

namespace {

bool StandsStill(const ExecutionContext& ctx, bool ignoreFreeze, bool affectedByPauses) {
    return (!ignoreFreeze && ctx.F.Has<FreezeComponent>(ctx.ScriptOwner)) ||
           (affectedByPauses && ctx.F.Globals().PauseStatusEffectsCount > 0);
}

}  // namespace

// A duration of zero has to finish here, since `HandleUpdate` skips waits with nothing remaining.
// The check of the start tick keeps a later entry into a finished but still active node from
// finishing it again.
void WaitNodeBase::BeginPort(ExecutionContext& ctx) const {
    TrovStateNode::BeginPort(ctx);
    const auto* state = ctx.F.TryGet<ActiveWaitNodeComponent>(GetStateEntity(ctx));
    if (state && state->StartWorldTick == ctx.F.Number() && state->FramesRemaining == 0) {
        Finish(ctx);
    }
}

bool WaitNodeBase::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    if (ctx.TryGetBool(Condition).value_or(false)) return false;
    Restart(ctx, stateEntity);
    return true;
}

void WaitNodeBase::OnReEntry(ExecutionContext& ctx, EntityRef stateEntity) const {
    if (ResetOnReEntry) Restart(ctx, stateEntity);
}

void WaitNodeBase::Restart(ExecutionContext& ctx, EntityRef stateEntity) const {
    // Without a duration, -1 stands for no time limit: it is neither the 0 that finishes at once
    // nor a positive number to count down.
    ctx.F.Set(stateEntity, ActiveWaitNodeComponent{
                               .StartWorldTick = ctx.F.Number(),
                               .FramesRemaining = GetDurationInFrames(ctx).value_or(FP(-1))});
    ctx.Flow(ActiveSubgraph);
}

void WaitNodeBase::HandleUpdate(ExecutionContext& ctx, EntityRef,
                                ActiveWaitNodeComponent& state) const {
    if (state.StartWorldTick == ctx.F.Number() || state.FramesRemaining <= 0 ||
        StandsStill(ctx, IgnoresFreeze(), AffectedByPauses)) {
        return;
    }
    // With a time modifier of 0.5, one frame of waiting takes two updates.
    state.FramesRemaining -= IgnoreTimeModifier ? FP(1) : ctx.F.TimeModifier();
    if (state.FramesRemaining <= 0) Finish(ctx);
}

void WaitNodeBase::OnConditionChanged(ExecutionContext& ctx, EntityRef) const {
    if (ctx.GetBool(Condition)) Finish(ctx);
}

void WaitNodeBase::Finish(ExecutionContext& ctx) const {
    ctx.Flow(OnFinished);
    if (!RemainActiveWhenFinished) return ShutdownRecursive(ctx, StateShutdownReason::Ended);
    // The new subgraph is triggered before the old one is ended, while the node itself stays
    // active.
    ctx.Flow(FinishedSubgraph);
    ShutdownOne(ctx, StateShutdownReason::Ended, ActiveSubgraph);
}

std::optional<FP> WaitNode::GetDurationInFrames(ExecutionContext& ctx) const {
    const auto seconds = ctx.TryGetFP(WaitDuration);
    return seconds ? std::optional(*seconds * ctx.F.UpdateRate()) : std::nullopt;
}

bool TickingStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    ctx.F.Set(stateEntity, ActiveTickingStateNodeComponent());
    return true;
}

void TickingStateNode::HandleUpdate(ExecutionContext& ctx, EntityRef,
                                    ActiveTickingStateNodeComponent& state) const {
    if (StandsStill(ctx, IgnoreFreeze, AffectedByPauses)) return;
    const auto frames = ctx.TryGetFP(PeriodFrames);
    const FP period = frames ? *frames / ctx.F.UpdateRate() : ctx.GetFP(PeriodSeconds);
    // A period of zero or less would keep the loop below running forever.
    if (period <= 0) return;
    state.TimeSinceLastTick += ctx.F.DeltaTime();
    // If an update lasts 2.5 periods, this ticks twice and keeps half a period for the next
    // update.
    for (; state.TimeSinceLastTick >= period; state.TimeSinceLastTick -= period) ctx.Flow(OnTick);
}

}  // namespace simulation
