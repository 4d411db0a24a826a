#pragma once

#include "simulation/core/System.h"
#include "simulation/model/NodeComponents.h"
#include "simulation/model/Signals.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

/// Nodes that last for a number of hits.
namespace simulation {

class WaitForXHitResultsStateNodeBase
    : public TrovStateNodeTyped<WaitForXHitResultsStateNodeComponent> {
public:
    InputValuePort Filter;      // what a hit must meet to count; looked at with its arguments
    InputValuePort NumResults;  // how many end the wait; without a number it goes on
    WaitForHitsCategory HitType{};
    FIELDS_DERIVED(WaitForXHitResultsStateNodeBase, TrovStateNode, Filter, NumResults, HitType)

    bool EvaluateFilterCondition(ExecutionContext& ctx) const {
        return ctx.TryGetBool(Filter).value_or(true);
    }

protected:
    void Wait(ExecutionContext& ctx, EntityRef stateEntity, const InputValuePort& target,
              bool targetIsAttacker) const;
    /// What was counted still counts.
    static void Retarget(ExecutionContext& ctx, EntityRef stateEntity,
                         const InputValuePort& target);
};

/// Counts what becomes of an entity's own hits.
class WaitForXHitResultsStateNode : public WaitForXHitResultsStateNodeBase {
public:
    InputValuePort Attacker{.OnChange = Calls<&WaitForXHitResultsStateNode::OnAttackerChanged>};
    OBJECT_FIELDS(WaitForXHitResultsStateNode, WaitForXHitResultsStateNodeBase, Attacker)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override {
        Wait(ctx, stateEntity, Attacker, true);
        return true;
    }

private:
    void OnAttackerChanged(ExecutionContext& ctx, EntityRef stateEntity) const {
        Retarget(ctx, stateEntity, Attacker);
    }
};

/// Counts the hits that are aimed at an entity.
class WaitForXHitResultsAsDefenderStateNode : public WaitForXHitResultsStateNodeBase {
public:
    InputValuePort Defender{.OnChange =
                                Calls<&WaitForXHitResultsAsDefenderStateNode::OnDefenderChanged>};
    OBJECT_FIELDS(WaitForXHitResultsAsDefenderStateNode, WaitForXHitResultsStateNodeBase, Defender)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override {
        Wait(ctx, stateEntity, Defender, false);
        return true;
    }

private:
    void OnDefenderChanged(ExecutionContext& ctx, EntityRef stateEntity) const {
        Retarget(ctx, stateEntity, Defender);
    }
};

/// Ends the nodes above.
class WaitForXHitResultsSystem : public System, public IOnHitResult {
public:
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

/// Ends modifiers of variables that are good for a number of their target's hits.
class VariableModifierHitsRemainingSystem : public System, public IOnHitResult {
public:
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

}  // namespace simulation
