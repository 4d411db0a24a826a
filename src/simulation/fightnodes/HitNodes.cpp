/*
 * Counts hit results for active state nodes and ends a node once its count reaches its maximum.
 * Each node's progress lives in a component on its state entity, next to a NodeStateComponent that
 * leads back to the script and the node. For every result, the two systems filter these
 * components, compare the target with the attacker or defender, and raise the count. Filters and
 * shutdowns run script code, so both go through UseNode, which sets up the execution context.
 */
#include "simulation/fightnodes/HitNodes.h"

#include "simulation/fight/messages/HitArguments.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

// A blocked hit carries both Hit and Blocked, so the Hit category has to exclude Blocked
// explicitly. Miss is decided by the absence of Hit, not by the Missed flag.
bool IsCounted(WaitForHitsCategory category, const HitResult& result) {
    const bool isHit = result.Has(HitResultFlags::Hit);
    const bool isBlocked = result.Has(HitResultFlags::Blocked);
    switch (category) {
        case WaitForHitsCategory::Any:
            return true;
        case WaitForHitsCategory::Hit:
            return isHit && !isBlocked;
        case WaitForHitsCategory::Block:
            return isHit && isBlocked;
        case WaitForHitsCategory::Miss:
            return !isHit;
    }
    return false;
}

// Casting to a reference means that a node of another type throws std::bad_cast instead of
// yielding null.
const TrovStateNode& GetNode(const Frame& f, const NodeStateComponent& state) {
    return dynamic_cast<const TrovStateNode&>(
        TrovGraph::Get(f, state.Script).GetNode(state.NodeID));
}

// Runs the callable inside the node's own context, with the state's owner and script entities. The
// arguments entity is what the script can read as its arguments; EndNode passes an empty one.
template <class Use>
void UseNode(Frame& f, const NodeStateComponent& state, EntityRef arguments, Use&& use) {
    const TrovStateNode& node = GetNode(f, state);
    ExecutionContext::Use(
        f, state.OwnerEntity, state.ScriptEntity, TrovGraph::Get(f, state.Script),
        [&](ExecutionContext& ctx) { ctx.InNode(node, [&] { use(ctx); }); }, arguments);
}

void EndNode(Frame& f, const NodeStateComponent& state) {
    UseNode(f, state, {}, [&](ExecutionContext& ctx) {
        GetNode(f, state).ShutdownRecursive(ctx, StateShutdownReason::Ended);
    });
}

// Stores each argument of the hit as a variable on a new entity, using the damage before
// mitigation. The caller has to destroy the entity.
EntityRef CreateArguments(Frame& f, const HitResult& result, const DamageBreakdown& damage) {
    const EntityRef entity = EntityUtils::Create(f);
    for (const auto& [argument, value] : HitArguments::OfHit(f, result, damage.PreMitigation)) {
        Variables(f).AddVariable(f, entity, argument, value);
    }
    return entity;
}

}  // namespace

// Resolves the target once, at the start; later changes arrive through Retarget. A missing
// NumResults becomes 0, which OnHitResult treats as no limit.
void WaitForXHitResultsStateNodeBase::Wait(ExecutionContext& ctx, EntityRef stateEntity,
                                           const InputValuePort& target,
                                           bool targetIsAttacker) const {
    ctx.F.Set(stateEntity, WaitForXHitResultsStateNodeComponent{
                               .Target = ctx.GetEntity(target),
                               .TargetIsAttacker = targetIsAttacker,
                               .MaxNumberOfHits = ctx.TryGetFP(NumResults).value_or(FP(0))});
}

// Does nothing if the state has no component or the input yields no entity, so the previous target
// stays in place.
void WaitForXHitResultsStateNodeBase::Retarget(ExecutionContext& ctx, EntityRef stateEntity,
                                               const InputValuePort& target) {
    auto* waiting = ctx.F.TryGet<WaitForXHitResultsStateNodeComponent>(stateEntity);
    const auto entity = ctx.TryGetEntity(target);
    if (waiting && entity) waiting->Target = *entity;
}

void WaitForXHitResultsSystem::OnHitResult(Frame& f, const HitResult& result,
                                           const DamageBreakdown& damage) {
    EntityRef arguments;  // shared by all nodes
    for (auto [entity, waiting, state] :
         f.Filter<WaitForXHitResultsStateNodeComponent, NodeStateComponent>()) {
        // Nodes without a limit are skipped before the filter, so their condition isn't evaluated
        // and their count stays at 0.
        if (waiting.MaxNumberOfHits <= 0 ||
            waiting.Target != (waiting.TargetIsAttacker ? result.Attacker : result.Defender)) {
            continue;
        }
        const auto& node = dynamic_cast<const WaitForXHitResultsStateNodeBase&>(GetNode(f, state));
        if (IsCounted(node.HitType, result)) {
            // Built for the first node that needs it, so a result that no node counts costs no
            // argument entity.
            if (!arguments) arguments = CreateArguments(f, result, damage);
            bool passes = false;
            UseNode(f, state, arguments,
                    [&](ExecutionContext& ctx) { passes = node.EvaluateFilterCondition(ctx); });
            if (passes) waiting.CurrentNumberOfHits += 1;
        }
        if (waiting.CurrentNumberOfHits >= waiting.MaxNumberOfHits) EndNode(f, state);
    }
    // Has to wait until after the loop, because the filters of all matching nodes read the same
    // entity.
    f.Destroy(arguments);
}

void VariableModifierHitsRemainingSystem::OnHitResult(Frame& f, const HitResult& result,
                                                      const DamageBreakdown&) {
    // Has is true here if either flag is set, so a blocked hit is excluded although it also
    // carries Hit.
    const bool isCounted = !result.Has(HitResultFlags::Blocked | HitResultFlags::Missed);
    for (auto [entity, modifier, state] :
         f.Filter<ActiveApplyVariableModifierStateNodeComponent, NodeStateComponent>()) {
        if (modifier.MaxNumberOfHits <= 0) continue;
        // Hits that the modifier's target lands are counted, not those it receives.
        if (isCounted && modifier.Target == result.Attacker) modifier.CurrentNumberOfHits += 1;
        if (modifier.CurrentNumberOfHits >= modifier.MaxNumberOfHits) EndNode(f, state);
    }
}

}  // namespace simulation
