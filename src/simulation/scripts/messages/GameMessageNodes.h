#pragma once

#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/messages/GameMessageService.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

namespace simulation {

struct ArgumentToVariableMapping {
    AssetRef<VariableDef> Argument;  // of the message
    AssetRef<VariableDef> Variable;  // of the script
    FIELDS(ArgumentToVariableMapping, Argument, Variable)
};

/// The common base of both nodes that receive messages.
template <class Parent>
class GameMessageNodeOf : public Parent, public IGameMessageNode {
public:
    GetEntityOption Scope{};
    AssetRef<GameMessage> GameMessageType;
    std::vector<ArgumentToVariableMapping> ArgumentToVariableMappings;
    GameMessageReceiverType ReceiverType{};
    bool IgnoreWhileBenched = false;
    InputValuePort Condition;
    FIELDS_DERIVED(GameMessageNodeOf, Parent, Scope, GameMessageType, ArgumentToVariableMappings,
                   ReceiverType, IgnoreWhileBenched, Condition)

    GameMessageReceiverType GetReceiverType() const override { return ReceiverType; }

protected:
    /// Copies the message's arguments to variables. Returns whether the flow continues.
    bool Hear(ExecutionContext& ctx) const;
};

/// Starts a flow in the script whenever a message arrives.
class OnGameMessageNode : public GameMessageNodeOf<TrovEntryNode> {
public:
    OBJECT_FIELDS(OnGameMessageNode, GameMessageNodeOf<TrovEntryNode>)

    void Initialize(ExecutionContext& ctx) const override;
    void Execute(ExecutionContext& ctx) const override;
    void OnMessage(ExecutionContext& ctx) const override { ctx.Run(*this, In); }
};

/// Receives messages while it is active.
class GameMessageStateNode
    : public GameMessageNodeOf<TrovStateNodeTyped<ActiveGameMessageStateNodeComponent>> {
public:
    InputFlowPort In{Calls<&GameMessageStateNode::InPort>};
    OutputFlowPort Out;
    OBJECT_FIELDS(GameMessageStateNode,
                  GameMessageNodeOf<TrovStateNodeTyped<ActiveGameMessageStateNodeComponent>>, In,
                  Out)

    void OnMessage(ExecutionContext& ctx) const override { ctx.Run(*this, In); }

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity,
                       ActiveGameMessageStateNodeComponent& state) const override;

private:
    void InPort(ExecutionContext& ctx) const;
};

}  // namespace simulation
