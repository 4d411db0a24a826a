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
    InputValuePort Filter;      // condition for a hit to count, evaluated with its arguments
    InputValuePort NumResults;  // number of hits that end the wait; if not set, it never ends
    WaitForHitsCategory HitType{};
    FIELDS_DERIVED(WaitForXHitResultsStateNodeBase, TrovStateNode, Filter, NumResults, HitType)

    bool EvaluateFilterCondition(ExecutionContext& ctx) const {
        return ctx.TryGetBool(Filter).value_or(true);
    }

protected:
    void Wait(ExecutionContext& ctx, EntityRef stateEntity, const InputValuePort& target,
              bool targetIsAttacker) const;
    /// Counts the hits of another entity from now on. The count so far is kept.
    static void Retarget(ExecutionContext& ctx, EntityRef stateEntity,
                         const InputValuePort& target);
};

/// Counts the results of the hits that an entity causes.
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

/// Counts the results of the hits against an entity.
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

/// Counts the hits for the nodes above, and ends the nodes that have reached their number.
class WaitForXHitResultsSystem : public System, public IOnHitResult {
public:
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

/// Ends variable modifiers that last for a limited number of their target's hits.
class VariableModifierHitsRemainingSystem : public System, public IOnHitResult {
public:
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

}  // namespace simulation
