#pragma once

#include "simulation/scripts/commands/ScriptCommands.h"

namespace simulation {

/// Builds the command that sends a message to the world:
/// `GameMessageCommandBuilder(OnScreenChange).AddArg(ARG_OnScreenChange_ScreenID, 3).Build()`.
class GameMessageCommandBuilder {
public:
    explicit GameMessageCommandBuilder(AssetRef<GameMessage> type)
        : _command(std::make_unique<CommandGameMessage>()) {
        _command->GameMessageType = type;
    }

    /// If there are too many arguments, the excess ones are dropped and an error is logged.
    GameMessageCommandBuilder& AddArg(AssetRef<VariableDef> argument, const TrovVariable& value);
    std::unique_ptr<CommandGameMessage> Build() { return std::move(_command); }

private:
    std::unique_ptr<CommandGameMessage> _command;
};

}  // namespace simulation
