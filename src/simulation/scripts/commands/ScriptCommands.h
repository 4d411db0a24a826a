#pragma once

#include "simulation/core/Commands.h"
#include "simulation/model/Strings.h"
#include "simulation/scripts/messages/GameMessage.h"

/// The client's requests to the scripts of the simulation.
namespace simulation {

/// Starts a script. Confirmed by an `EventCommandPlayScriptConfirmed`.
struct CommandPlayScript : Command, ISelfExecutingCommand {
    EntityRef TargetEntity;
    AssetRef<TrovGraph> Script;
    uint32_t CommandID = 0;
    AssetRef<VariableDef> VariableName;  // a variable of the script to set; may be null
    SerializedTrovVariable VariableValue;
    OBJECT_FIELDS(CommandPlayScript, Command, TargetEntity, Script, CommandID, VariableName,
                  VariableValue)
    void Serialize(BitStream& stream) override;
    void Execute(Frame& f) const override;
};

/// Ends a script. Confirmed by an `EventCommandStopScriptConfirmed`.
struct CommandStopScript : Command, ISelfExecutingCommand {
    EntityRef ScriptEntity;
    uint32_t CommandID = 0;
    OBJECT_FIELDS(CommandStopScript, Command, ScriptEntity, CommandID)
    void Execute(Frame& f) const override;
};

/// Sets a variable of the world entity.
struct CommandTutorialSetVariable : Command, ISelfExecutingCommand {
    AssetRef<VariableDef> Name;
    SerializedTrovVariable Value;
    OBJECT_FIELDS(CommandTutorialSetVariable, Command, Name, Value)
    void Serialize(BitStream& stream) override;
    void Execute(Frame& f) const override;
};

/// Makes scripts that depend on the client's tutorials, state or screens query them again.
struct CommandTutorialMessage : Command, ISelfExecutingCommand {
    TutorialMessageType MessageType{};
    OBJECT_FIELDS(CommandTutorialMessage, Command, MessageType)
    void Execute(Frame& f) const override;
};

/// Sends a message to everything that listens at the world entity.
struct CommandGameMessage : Command, ISelfExecutingCommand {
    static constexpr int kMaxArgsLength = 8;

    AssetRef<GameMessage> GameMessageType;
    std::vector<GameMessageArgument> Args;  // at most `kMaxArgsLength` are sent
    OBJECT_FIELDS(CommandGameMessage, Command, GameMessageType, Args)
    void Serialize(BitStream& stream) override;
    void Execute(Frame& f) const override;
};

/// Reports the outcome of a front-end node that the client is showing.
struct CommandFrontEndStateNodeFlow : Command, ISelfExecutingCommand {
    EntityRef StateEntity;
    int32_t NodeIndex = 0;   // the outcome; if it isn't positive, the node ends without one
    bool KeepAlive = false;  // the node stays active after the outcome
    int32_t SubgraphOp = 0;  // instead of an outcome: 1 starts, 2 ends the node's subgraph
    OBJECT_FIELDS(CommandFrontEndStateNodeFlow, Command, StateEntity, NodeIndex, KeepAlive,
                  SubgraphOp)
    void Execute(Frame& f) const override;
};

}  // namespace simulation
