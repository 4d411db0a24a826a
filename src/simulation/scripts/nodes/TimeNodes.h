/*
 * Declares state nodes whose end or output depends on elapsed frames. The wait nodes share one
 * life cycle in a common base class, and the derived classes supply just the length in frames and
 * the answer to whether a freeze is ignored. A changed condition reaches a running wait through a
 * port callback, separately from the regular update. Progress lives in a component on the state
 * entity, since the node methods are const.
 */
#pragma once

#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

/// Nodes that depend on time.
namespace simulation {

/// Waits for a certain time or until a condition becomes true.
class WaitNodeBase : public UpdatingStateNode<ActiveWaitNodeComponent> {
public:
    // The callback receives the state entity, so it acts on one running wait and not on the node,
    // which holds settings.
    InputValuePort Condition{.OnChange = Calls<&WaitNodeBase::OnConditionChanged>};
    SubgraphOutputFlowPort ActiveSubgraph, FinishedSubgraph;
    OutputFlowPort OnFinished;
    bool RemainActiveWhenFinished = false;
    bool ResetOnReEntry = false;
    bool IgnoreTimeModifier = false;
    bool AffectedByPauses = false;
    FIELDS_DERIVED(WaitNodeBase, TrovStateNode, Condition, ActiveSubgraph, FinishedSubgraph,
                   OnFinished, RemainActiveWhenFinished, ResetOnReEntry, IgnoreTimeModifier,
                   AffectedByPauses)

protected:
    /// Returns nothing if only the condition ends the wait.
    virtual std::optional<FP> GetDurationInFrames(ExecutionContext& ctx) const = 0;
    virtual bool IgnoresFreeze() const = 0;

    void BeginPort(ExecutionContext& ctx) const override;
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void OnReEntry(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                      ActiveWaitNodeComponent& state) const override;

private:
    void OnConditionChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
    void Restart(ExecutionContext& ctx, EntityRef stateEntity) const;
    void Finish(ExecutionContext& ctx) const;
};

class WaitNode : public WaitNodeBase {
public:
    InputValuePort WaitDuration;  // in seconds
    bool IgnoreFreeze = false;
    OBJECT_FIELDS(WaitNode, WaitNodeBase, WaitDuration, IgnoreFreeze)

protected:
    // `WaitDuration` is in seconds but the base class works in frames, so the conversion belongs
    // in this override.
    std::optional<FP> GetDurationInFrames(ExecutionContext& ctx) const override;
    bool IgnoresFreeze() const override { return IgnoreFreeze; }
};

class WaitForFramesNode : public WaitNodeBase {
public:
    InputValuePort WaitDurationInFrames;
    OBJECT_FIELDS(WaitForFramesNode, WaitNodeBase, WaitDurationInFrames)

protected:
    std::optional<FP> GetDurationInFrames(ExecutionContext& ctx) const override {
        // A port that yields no value passes through as an empty optional, which leaves the
        // condition as the sole end of the wait.
        return ctx.TryGetFP(WaitDurationInFrames);
    }
    // There is no setting for this here, unlike in `WaitNode`.
    bool IgnoresFreeze() const override { return false; }
};

/// Fires periodically. If the period is shorter than a tick, it fires several times per tick.
class TickingStateNode : public UpdatingStateNode<ActiveTickingStateNodeComponent> {
public:
    InputValuePort PeriodFrames, PeriodSeconds;
    // Connected nodes must tolerate several runs in one tick: a period of 0.5 frames means about
    // two.
    OutputFlowPort OnTick;
    bool IgnoreFreeze = false;
    bool AffectedByPauses = false;
    OBJECT_FIELDS(TickingStateNode, TrovStateNode, PeriodFrames, PeriodSeconds, OnTick,
                  IgnoreFreeze, AffectedByPauses)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                      ActiveTickingStateNodeComponent& state) const override;
};

}  // namespace simulation
