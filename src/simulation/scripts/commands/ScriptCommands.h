#pragma once

#include "simulation/core/Commands.h"
#include "simulation/model/Strings.h"
#include "simulation/scripts/messages/GameMessage.h"

/// What the client asks of the simulation's scripts.
namespace simulation {

/// Answered by an `EventCommandPlayScriptConfirmed`.
struct CommandPlayScript : Command, ISelfExecutingCommand {
    EntityRef TargetEntity;
    AssetRef<TrovGraph> Script;
    uint32_t CommandID = 0;
    AssetRef<VariableDef> VariableName;  // of the script; may be null
    SerializedTrovVariable VariableValue;
    OBJECT_FIELDS(CommandPlayScript, Command, TargetEntity, Script, CommandID, VariableName,
                  VariableValue)
    void Serialize(BitStream& stream) override;
    void Execute(Frame& f) const override;
};

/// Answered by an `EventCommandStopScriptConfirmed`.
struct CommandStopScript : Command, ISelfExecutingCommand {
    EntityRef ScriptEntity;
    uint32_t CommandID = 0;
    OBJECT_FIELDS(CommandStopScript, Command, ScriptEntity, CommandID)
    void Execute(Frame& f) const override;
};

/// On the world.
struct CommandTutorialSetVariable : Command, ISelfExecutingCommand {
    AssetRef<VariableDef> Name;
    SerializedTrovVariable Value;
    OBJECT_FIELDS(CommandTutorialSetVariable, Command, Name, Value)
    void Serialize(BitStream& stream) override;
    void Execute(Frame& f) const override;
};

/// Scripts that ask the client about its tutorials, state or screens ask anew.
struct CommandTutorialMessage : Command, ISelfExecutingCommand {
    TutorialMessageType MessageType{};
    OBJECT_FIELDS(CommandTutorialMessage, Command, MessageType)
    void Execute(Frame& f) const override;
};

/// To those who listen at the world.
struct CommandGameMessage : Command, ISelfExecutingCommand {
    static constexpr int kMaxArgsLength = 8;

    AssetRef<GameMessage> GameMessageType;
    std::vector<GameMessageArgument> Args;  // no more than that many are sent
    OBJECT_FIELDS(CommandGameMessage, Command, GameMessageType, Args)
    void Serialize(BitStream& stream) override;
    void Execute(Frame& f) const override;
};

/// What became of a front-end node that the client shows.
struct CommandFrontEndStateNodeFlow : Command, ISelfExecutingCommand {
    EntityRef StateEntity;
    int32_t NodeIndex = 0;   // the outcome; the node ends without one if this isn't positive
    bool KeepAlive = false;  // the node goes on after the outcome
    int32_t SubgraphOp = 0;  // instead of an outcome: 1 shows, 2 hides the node's subgraph
    OBJECT_FIELDS(CommandFrontEndStateNodeFlow, Command, StateEntity, NodeIndex, KeepAlive,
                  SubgraphOp)
    void Execute(Frame& f) const override;
};

}  // namespace simulation
