/*
 * Implements nodes that steer a script: they branch, roll a chance, loop, start and end scripts,
 * send messages and write to the log. A node reads its inputs through the context and hands
 * control on with `Flow`, which queues the nodes behind a port instead of running them within the
 * call. The state nodes keep their progress in a component on their state entity, where a later
 * port call or input change finds it again.
 */
#include "simulation/scripts/nodes/FlowNodes.h"

#include "base/CompositeFormat.h"
#include "base/Text.h"
#include "simulation/core/Log.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/scripts/messages/GameMessageService.h"
#include "simulation/scripts/runtime/ScriptSystems.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/variables/VariableArray.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

// Only leaves a marker on a listener entity. The flow begins later, when `Start` is called with
// that listener.
void OnStartNode::Initialize(ExecutionContext& ctx) const {
    ctx.F.Add<OnStartEntryComponent>(CreateListener(ctx, ctx.ScriptEntity));
}

// The listener is passed by value, so it stays usable even if the flow removes the component it
// came from.
void OnStartNode::Start(Frame& f, EntryListenerComponent listener) {
    const TrovGraph& graph = TrovGraph::Get(f, listener.Graph);
    // The cast gives null if the ID belongs to another kind of node, which means that the listener
    // and the graph don't match.
    const auto* node = dynamic_cast<const OnStartNode*>(&graph.GetNode(listener.NodeID));
    if (!node) {
        throw ScriptError(base::CompositeFormat(
            "OnStartEntryComponent pointing to node that isn't OnStartNode. NodeID {0}, actual "
            "node {1}",
            listener.NodeID, graph.GetNode(listener.NodeID).ReadableName));
    }
    ExecutionContext::Use(f, listener.OwnerEntity, listener.ScriptEntity, graph,
                          [&](ExecutionContext& ctx) { ctx.Run(*node, node->In); });
}

void BooleanActionNode::InPort(ExecutionContext& ctx) const {
    const bool isTrue = ctx.GetBool(Condition);
    PostEvent(ctx, "ExecuteEvent", isTrue);
    ctx.Flow(isTrue ? True : False);
}

void ChanceGateNode::InPort(ExecutionContext& ctx) const {
    Frame& f = ctx.F;
    const auto share = ctx.TryGetFP(Chance01);
    // From here on the chance is a percentage: 0.25 in `Chance01` becomes 25. `Chance0100` is read
    // only if `Chance01` gives no value.
    FP chance = share ? *share * 100 : ctx.GetFP(Chance0100);
    if (TriggerRateStatToApply != TriggerRateStatOption::None) {
        const FP rate =
            Variables(f).GetFloat(f, ctx.ScriptOwner,
                                  TriggerRateStatToApply == TriggerRateStatOption::Offensive
                                      ? VariableConstants::Stat_TriggerRate_Offensive
                                      : VariableConstants::Stat_TriggerRate_Defensive);
        // The rate is a percentage too, and 100 changes nothing. With a chance of 25, a rate of
        // 150 adds 50 / 100 * 25 and gives 37.5. A negative rate counts as 0, which brings the
        // chance down to 0 and not below.
        chance += (Max(rate, 0) - 100) / 100 * chance;
    }
    // The comparison is strict, so that a chance of 0 fails even if the roll is 0. The roll is
    // made whatever the chance is, so the chance doesn't affect how many random numbers are drawn.
    const bool isSuccess = f.RngSession().Next(FP(0), FP(100)) < chance;
    PostEvent(ctx, "ExecuteEvent", isSuccess);
    ctx.Flow(isSuccess ? Success : Failure);
}

void ForEachActionNode::Execute(ExecutionContext& ctx) const {
    Frame& f = ctx.F;
    // The nested context runs everything behind `ForEachOutput` before it returns. With `ctx.Flow`
    // the iterations would only be queued, and each would see the last element in `OutVar`. The
    // result is false once the flow has ended the script.
    const auto runOnce = [&] {
        ExecutionContext::Use(f, ctx.ScriptOwner, ctx.ScriptEntity, ctx.Graph,
                              [&](ExecutionContext& inner) { inner.Flow(ForEachOutput); });
        return !f.IsDestroyPending(ctx.ScriptEntity);
    };
    // Resolve the array in each iteration, because the flow may change it. The flow may also end
    // the script.
    const VariableArrayPtr array = ctx.TryGetArray(Array).value_or(VariableArrayPtr());
    if (!VariableArray::Resolve(f, array).IsEmpty()) {
        // The count is read again each time, so elements that the flow appends are visited too,
        // and a shrinking array ends the loop early.
        for (int i = 0; i < VariableArray::Resolve(f, array).Count(); ++i) {
            if (OutVar) {
                const TrovVariable element = VariableArray::Resolve(f, array)[i];
                Variables(f).SetVariable(f, ctx.ScriptEntity, OutVar, element);
            }
            if (!runOnce()) return;
        }
    } else {
        const FP count = ctx.TryGetFP(Count).value_or(FP(0));
        // A fraction counts as a whole iteration: 1.5 runs for i = 0 and i = 1. Zero, a negative
        // number or a missing count runs nothing. `OutVar` isn't written in this branch.
        for (FP i = 0; i < count; i += 1) {
            if (!runOnce()) return;
        }
    }
    ctx.Flow(Out);
}

// The first iteration waits until the base class has begun the state, so that `OnBegin` comes
// first even if there are no iterations. `Started` keeps a second entry into the active node from
// starting an extra iteration.
void ForLoopStateNode::BeginPort(ExecutionContext& ctx) const {
    TrovStateNode::BeginPort(ctx);
    const EntityRef stateEntity = GetStateEntity(ctx);
    auto* state = ctx.F.TryGet<ActiveForLoopStateNodeComponent>(stateEntity);
    if (!state || state->Started) return;
    state->Started = true;
    StartNextIteration(ctx, stateEntity);
}

bool ForLoopStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    ctx.F.Set(stateEntity, ActiveForLoopStateNodeComponent{
                               .Remaining = RoundToInt(ctx.TryGetFP(Iterations).value_or(FP(0)))});
    return true;
}

void ForLoopStateNode::IterationCompletePort(ExecutionContext& ctx) const {
    const EntityRef stateEntity = GetStateEntity(ctx);
    // A completion that arrives after the node has ended is ignored.
    if (IsActive(ctx.F, stateEntity)) StartNextIteration(ctx, stateEntity);
}

void ForLoopStateNode::StartNextIteration(ExecutionContext& ctx, EntityRef stateEntity) const {
    auto& state = ctx.F.Get<ActiveForLoopStateNodeComponent>(stateEntity);
    // With two iterations, the first call lowers `Remaining` to 1, the second to 0, and the third
    // ends the node.
    if (state.Remaining < 1) return ShutdownRecursive(ctx, StateShutdownReason::Ended);
    --state.Remaining;
    ctx.Flow(OnIteration);
}

bool BooleanSwitchNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    const bool isTrue = ctx.GetBool(Condition);
    ctx.F.Set(stateEntity, ActiveBooleanSwitchComponent{.LastCondition = isTrue});
    Switch(ctx, stateEntity, isTrue);
    return true;
}

void BooleanSwitchNode::OnConditionChanged(ExecutionContext& ctx, EntityRef stateEntity) const {
    const bool isTrue = ctx.GetBool(Condition);
    auto& state = ctx.F.Get<ActiveBooleanSwitchComponent>(stateEntity);
    // An input can change without changing the result. If a distance goes from 9 to 10 and the
    // condition is "greater than 5", the active subgraph must not restart.
    if (isTrue == state.LastCondition) return;
    // This has to be stored before the switch, because `Switch` gives up if `LastCondition`
    // differs from its argument.
    state.LastCondition = isTrue;
    Switch(ctx, stateEntity, isTrue);
}

void BooleanSwitchNode::Switch(ExecutionContext& ctx, EntityRef stateEntity, bool isTrue) const {
    ShutdownOne(ctx, StateShutdownReason::Ended, isTrue ? FalseSubgraph : TrueSubgraph);
    // The subgraph that ended may have changed the condition again, or ended this node.
    const auto* state = ctx.F.TryGet<ActiveBooleanSwitchComponent>(stateEntity);
    // In that case a nested call has already started the right subgraph. Going on would leave both
    // of them active.
    if (!state || state->LastCondition != isTrue) return;
    ctx.Flow(isTrue ? True : False);
    ctx.Flow(isTrue ? TrueSubgraph : FalseSubgraph);
}

// Reads the values in the context of the calling script, each from its own entity, and keeps the
// order of the definitions.
std::vector<GameMessageArgument> ScriptArgumentDef::Read(
    ExecutionContext& ctx, const std::vector<ScriptArgumentDef>& arguments) {
    std::vector<GameMessageArgument> values;
    for (const ScriptArgumentDef& each : arguments) {
        values.push_back(
            {each.Argument, Variables(ctx.F).GetVariable(
                                ctx.F, ctx.GetEntity(each.RetrieveFromEntity), each.Variable)});
    }
    return values;
}

void PlayScriptNode::Execute(ExecutionContext& ctx) const {
    Frame& f = ctx.F;
    const EntityRef owner = ctx.GetEntity(Target);
    const EntityRef scriptEntity = EntityUtils::Create(f);
    for (const GameMessageArgument& argument : ScriptArgumentDef::Read(ctx, Args)) {
        Variables(f).SetVariable(f, scriptEntity, argument.Arg, argument.Var);
    }
    // The arguments are on the entity by now, so the new script finds them from its initialization
    // on.
    TrovScriptSystem::InitScript(f, owner, scriptEntity, TrovGraph::Get(f, Script));
    if (OutputScriptEntity) {
        // The variable belongs to the calling script, which can use it later to end the new one.
        Variables(f).SetVariable(f, ctx.ScriptEntity, OutputScriptEntity, scriptEntity);
    }
    ctx.Flow(Out);
}

void DestroyScriptNode::Execute(ExecutionContext& ctx) const {
    const EntityRef entity = ctx.TryGetEntity(ScriptEntity).value_or(ctx.ScriptEntity);
    ctx.F.Destroy(entity);
    // A script that has just ended itself has nothing to continue with.
    if (entity != ctx.ScriptEntity) ctx.Flow(Out);
}

void SendGameMessageNode::Execute(ExecutionContext& ctx) const {
    GameMessages(ctx.F).Send(ctx.F, ctx.GetEntity(Target), GameMessage,
                             ScriptArgumentDef::Read(ctx, Args));
    ctx.Flow(Out);
}

namespace {

// Arrays are described element by element, including nested ones: elements that read a and b give
// "[ArrayPtr: [a,b]]". An asset that can't be found is shown by its ID.
std::string Describe(const Frame& f, const TrovVariable& value) {
    if (value.Type == VariableType::Asset_Ref) {
        const AssetObject* asset = f.FindAsset(AssetRef<>(value.GetAsset()));
        return asset ? "[AssetRef: " + asset->Path + "]"
                     : "Missing asset (" + value.GetAsset().ToString() + ")";
    }
    if (value.Type != VariableType::ArrayPtr) return ToString(value);
    std::vector<std::string> elements;
    for (const TrovVariable& each : VariableArray::Resolve(f, value.GetPointer())) {
        elements.push_back(Describe(f, each));
    }
    return "[ArrayPtr: [" + base::Join(elements, ",") + "]]";
}

}  // namespace

void DebugPrintNode::Execute(ExecutionContext& ctx) const {
    std::string texts[5];
    int count = 0;
    for (const InputValuePort* input : {&Input0, &Input1, &Input2, &Input3, &Input4}) {
        // Unconnected inputs leave no gap. If only `Input1` and `Input3` are connected, they
        // become "{0}" and "{1}", and the remaining texts stay empty.
        if (*input) texts[count++] = Describe(ctx.F, ctx.GetValue(*input));
    }
    Log::Info(base::CompositeFormat(Output, texts[0], texts[1], texts[2], texts[3], texts[4]));
    ctx.Flow(Out);
}

}  // namespace simulation
