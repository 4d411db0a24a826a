#pragma once

#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/messages/GameMessage.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

/// Nodes that control the flow.
namespace simulation {

struct EntryListenerComponent;

/// The start of a script, which runs as soon as the match allows it.
class OnStartNode : public TrovEntryNode {
public:
    OBJECT_FIELDS(OnStartNode, TrovEntryNode)

    void Initialize(ExecutionContext& ctx) const override;
    void Execute(ExecutionContext& ctx) const override { ctx.Flow(Out); }

    /// Runs the start node that the listener refers to.
    static void Start(Frame& f, EntryListenerComponent listener);
};

class BooleanActionNode : public TrovNode {
public:
    InputFlowPort In{Calls<&BooleanActionNode::InPort>};
    OutputFlowPort True, False;
    InputValuePort Condition;
    OBJECT_FIELDS(BooleanActionNode, TrovNode, In, True, False, Condition)

private:
    void InPort(ExecutionContext& ctx) const;
};

/// Decides at random. The probability is given from 0 to 1 or, if `Chance01` isn't connected, from
/// 0 to 100.
class ChanceGateNode : public TrovNode {
public:
    InputFlowPort In{Calls<&ChanceGateNode::InPort>};
    OutputFlowPort Success, Failure;
    InputValuePort Chance01, Chance0100;
    TriggerRateStatOption TriggerRateStatToApply{};
    OBJECT_FIELDS(ChanceGateNode, TrovNode, In, Success, Failure, Chance01, Chance0100,
                  TriggerRateStatToApply)

private:
    void InPort(ExecutionContext& ctx) const;
};

/// Runs a flow to its end for each element of an array, or a number of times if there are no
/// elements. Then it continues with `Out`.
class ForEachActionNode : public TrovActionNode {
public:
    OutputFlowPort ForEachOutput;
    InputValuePort Array, Count;
    AssetRef<VariableDef> OutVar;  // the variable of the script that receives the element
    OBJECT_FIELDS(ForEachActionNode, TrovActionNode, ForEachOutput, Array, Count, OutVar)

    void Execute(ExecutionContext& ctx) const override;
};

/// Starts the next iteration each time the flow enters `IterationComplete`.
class ForLoopStateNode : public TrovStateNodeTyped<ActiveForLoopStateNodeComponent> {
public:
    InputFlowPort IterationComplete{Calls<&ForLoopStateNode::IterationCompletePort>};
    OutputFlowPort OnIteration;
    InputValuePort Iterations;
    OBJECT_FIELDS(ForLoopStateNode, TrovStateNode, IterationComplete, OnIteration, Iterations)

protected:
    void BeginPort(ExecutionContext& ctx) const override;
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;

private:
    void IterationCompletePort(ExecutionContext& ctx) const;
    void StartNextIteration(ExecutionContext& ctx, EntityRef stateEntity) const;
};

/// Keeps one of two subgraphs active, depending on the condition.
class BooleanSwitchNode : public TrovStateNodeTyped<ActiveBooleanSwitchComponent> {
public:
    InputValuePort Condition{.OnChange = Calls<&BooleanSwitchNode::OnConditionChanged>};
    SubgraphOutputFlowPort TrueSubgraph, FalseSubgraph;
    OutputFlowPort True, False;
    OBJECT_FIELDS(BooleanSwitchNode, TrovStateNode, Condition, TrueSubgraph, FalseSubgraph, True,
                  False)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;

private:
    void OnConditionChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
    void Switch(ExecutionContext& ctx, EntityRef stateEntity, bool isTrue) const;
};

/// A value that a script passes to another script or into a message.
struct ScriptArgumentDef {
    AssetRef<VariableDef> Variable;  // to read
    AssetRef<VariableDef> Argument;  // to write
    GetEntityOption RetrieveFromEntity{};
    FIELDS(ScriptArgumentDef, Variable, Argument, RetrieveFromEntity)

    static std::vector<GameMessageArgument> Read(ExecutionContext& ctx,
                                                 const std::vector<ScriptArgumentDef>& arguments);
};

/// Starts another script on the target. It begins with the next script update.
class PlayScriptNode : public TrovActionNode {
public:
    InputValuePort Target;
    AssetRef<TrovGraph> Script;
    std::vector<ScriptArgumentDef> Args;
    AssetRef<VariableDef> OutputScriptEntity;
    OBJECT_FIELDS(PlayScriptNode, TrovActionNode, Target, Script, Args, OutputScriptEntity)

    void Execute(ExecutionContext& ctx) const override;
};

/// Ends another script, or this one if none is given.
class DestroyScriptNode : public TrovActionNode {
public:
    InputValuePort ScriptEntity;
    OBJECT_FIELDS(DestroyScriptNode, TrovActionNode, ScriptEntity)

    void Execute(ExecutionContext& ctx) const override;
};

class SendGameMessageNode : public TrovActionNode {
public:
    InputValuePort Target;
    AssetRef<simulation::GameMessage> GameMessage;
    std::vector<ScriptArgumentDef> Args;
    OBJECT_FIELDS(SendGameMessageNode, TrovActionNode, Target, GameMessage, Args)

    void Execute(ExecutionContext& ctx) const override;
};

/// Writes a line to the log. "{0}" is replaced by the first input that is connected.
class DebugPrintNode : public TrovActionNode {
public:
    InputValuePort Input0, Input1, Input2, Input3, Input4;
    std::string Output;
    OBJECT_FIELDS(DebugPrintNode, TrovActionNode, Input0, Input1, Input2, Input3, Input4, Output)

    void Execute(ExecutionContext& ctx) const override;
};

}  // namespace simulation
