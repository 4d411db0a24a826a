/*
 * Carries out commands on the simulation frame: they start and stop scripts, set a variable on the
 * world entity and send game messages. The Serialize methods pass the fields through a BitStream
 * in a fixed order, which writer and reader must share. Execute is const and changes only the
 * frame; starting or stopping a script also raises a confirmation event with the command's ID.
 */
#include "simulation/model/ScriptCommands.h"

#include <algorithm>

#include "simulation/model/EntityUtils.h"
#include "simulation/model/Events.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/scripts/messages/GameMessageService.h"
#include "simulation/scripts/runtime/ScriptSystems.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/scripts/variables/VariablesService.h"

namespace simulation {

namespace {

// A template so that both play commands share one field order and cannot drift apart.
template <class C>
void SerializePlay(BitStream& stream, C& command) {
    stream.Serialize(command.TargetEntity);
    stream.Serialize(command.Script);
    stream.Serialize(command.CommandID);
    stream.Serialize(command.VariableName);
    Serialize(stream, command.VariableValue);
}

}  // namespace

void CommandPlayScript::Serialize(BitStream& stream) { SerializePlay(stream, *this); }

void CommandPlayScript::Execute(Frame& f) const {
    const TrovGraph* graph = f.FindAsset(Script);
    // An unknown script ends the command before an entity is created, and no confirmation is
    // raised.
    if (!graph) return;
    const EntityRef scriptEntity = EntityUtils::Create(f);
    // Set before InitScript so that the value is in place when the script starts.
    if (VariableName) {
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

void CommandDebugPlayScript::Serialize(BitStream& stream) { SerializePlay(stream, *this); }

void CommandStopScript::Execute(Frame& f) const {
    const auto* script = f.TryGet<ScriptComponent>(ScriptEntity);
    if (!script) return;
    // Filled in before Destroy, because the graph and the owner are read from components of the
    // entity that is about to go.
    if (auto* event = f.Event<EventCommandStopScriptConfirmed>()) {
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
    // Qualified because the plain name would find this one-argument member first.
    simulation::Serialize(stream, Value);
}

void CommandTutorialSetVariable::Execute(Frame& f) const {
    Variables(f).SetVariable(f, f.SingletonEntity<WorldComponent>(), Name, Value.Load(f, {}));
}

void CommandGameMessage::Serialize(BitStream& stream) {
    stream.Serialize(GameMessageType);
    auto count = static_cast<int32_t>(Args.size());
    stream.Serialize(count);
    // When reading, count comes from the stream. Clamping turns -1 into 0 and caps large values at
    // kMaxArgsLength; the resize then makes room for the loop to fill.
    Args.resize(std::clamp(count, 0, kMaxArgsLength));
    for (GameMessageArgument& argument : Args) {
        stream.Serialize(argument.Arg);
        simulation::Serialize(stream, argument.Var);
    }
}

void CommandGameMessage::Execute(Frame& f) const {
    GameMessages(f).Send(f, f.SingletonEntity<WorldComponent>(), GameMessageType, Args);
}

}  // namespace simulation
