/*
 * Carries out the client's requests: Serialize() moves the fields between a command and a bit
 * stream, and Execute() applies the command to a frame. Starting or stopping a script also raises
 * an event with the CommandID of the request, which links the two. The other commands hand their
 * data to the variables, the tutorial service, the message service or a front-end node.
 */
#include "simulation/scripts/commands/ScriptCommands.h"

#include <algorithm>

#include "simulation/core/Log.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/Events.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/scripts/frontend/FrontEndNode.h"
#include "simulation/scripts/frontend/TutorialService.h"
#include "simulation/scripts/messages/GameMessageService.h"
#include "simulation/scripts/runtime/ScriptSystems.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

// The same code reads and writes, so the order of these calls is the data format that both sides
// must share.
void CommandPlayScript::Serialize(BitStream& stream) {
    stream.Serialize(TargetEntity);
    stream.Serialize(Script);
    stream.Serialize(CommandID);
    stream.Serialize(VariableName);
    simulation::Serialize(stream, VariableValue);
}

void CommandPlayScript::Execute(Frame& f) const {
    const TrovGraph* graph = f.FindAsset(Script);
    if (!graph) return;
    const EntityRef scriptEntity = EntityUtils::Create(f);
    if (VariableName) {
        // Set before InitScript(), so that the variable already has its value when the script is
        // initialized.
        Variables(f).SetVariable(f, scriptEntity, VariableName, VariableValue.Load(f, {}));
    }
    TrovScriptSystem::InitScript(f, TargetEntity, scriptEntity, *graph);
    if (auto* event = f.Event<EventCommandPlayScriptConfirmed>()) {
        event->ScriptTargetEntity = TargetEntity;
        event->ScriptEntity = scriptEntity;
        event->Graph = Script;
        event->CommandID = CommandID;
    }
}

void CommandStopScript::Execute(Frame& f) const {
    const auto* script = f.TryGet<ScriptComponent>(ScriptEntity);
    // Without this check, the command could destroy an entity that isn't a script.
    if (!script) return;
    if (auto* event = f.Event<EventCommandStopScriptConfirmed>()) {
        // The event is filled before Destroy() because the owner and the graph are read from
        // components of the entity.
        const auto* child = f.TryGet<ChildComponent>(ScriptEntity);
        event->ScriptTargetEntity = child ? child->Owner : EntityRef();
        event->ScriptEntity = ScriptEntity;
        event->Graph = script->Graph;
        event->CommandID = CommandID;
    }
    f.Destroy(ScriptEntity);
}

void CommandTutorialSetVariable::Serialize(BitStream& stream) {
    stream.Serialize(Name);
    simulation::Serialize(stream, Value);
}

void CommandTutorialSetVariable::Execute(Frame& f) const {
    Variables(f).SetVariable(f, f.SingletonEntity<WorldComponent>(), Name, Value.Load(f, {}));
}

void CommandTutorialMessage::Execute(Frame& f) const {
    f.Service<TutorialService>().SendTutorialMessage(f, MessageType);
}

void CommandFrontEndStateNodeFlow::Execute(Frame& f) const {
    UseListeningNode(f, StateEntity, [&](ExecutionContext& ctx, const TrovNode& any) {
        const auto* node = dynamic_cast<const FrontEndStateNodeBase*>(&any);
        if (!node) {
            return Log::Error("CommandFrontEndStateNodeFlow: Invalid node " +
                              base::TextOf(StateEntity));
        }
        if (!node->IsActive(f, StateEntity)) {
            return Log::Info(" CommandFrontEndStateNodeFlow: Ignoring: Node is inactive ->  " +
                             std::to_string(NodeIndex) + " " + base::TextOf(StateEntity));
        }
        // The first match decides: a subgraph operation outranks NodeIndex, and KeepAlive counts
        // only for a positive index. For index 2, the node flows through outcome 2 if KeepAlive is
        // set and otherwise ends with it.
        if (SubgraphOp == 1) return node->BeginSubgraphDynamic(ctx);
        if (SubgraphOp == 2) return node->AbortSubgraphDynamic(ctx);
        if (NodeIndex <= 0) return node->CommandOnEndPort(ctx);
        if (KeepAlive) return node->FlowOutcome(ctx, NodeIndex);
        node->EndWithOutcome(ctx, NodeIndex);
    });
}

void CommandGameMessage::Serialize(BitStream& stream) {
    stream.Serialize(GameMessageType);
    // Excess arguments aren't sent, but they stay in the command.
    auto count = static_cast<int32_t>(Args.size());
    stream.Serialize(count);
    // A count read from a stream can be any number, so it is limited before resizing: 12 becomes 8
    // and -1 becomes 0. A writer sends the full count but at most 8 arguments, and the reader
    // arrives at the same limit.
    count = std::clamp(count, 0, kMaxArgsLength);
    if (!stream.IsWriting()) Args.resize(count);
    for (int32_t i = 0; i < count; ++i) {
        stream.Serialize(Args[i].Arg);
        simulation::Serialize(stream, Args[i].Var);
    }
}

void CommandGameMessage::Execute(Frame& f) const {
    GameMessages(f).Send(f, f.SingletonEntity<WorldComponent>(), GameMessageType, Args);
}

}  // namespace simulation
