/*
 * Appends arguments to a game message command up to its limit.
 */
#include "simulation/scripts/commands/GameMessageCommandBuilder.h"

#include "simulation/core/Log.h"

namespace simulation {

GameMessageCommandBuilder& GameMessageCommandBuilder::AddArg(AssetRef<VariableDef> argument,
                                                             const TrovVariable& value) {
    // With a limit of 8, the eighth call still finds 7 arguments and adds one; the ninth is
    // refused.
    if (_command->Args.size() < CommandGameMessage::kMaxArgsLength) {
        _command->Args.push_back({argument, value});
    } else {
        Log::Error("GameMessageCommandBuilder: Too many args, ignoring");
    }
    return *this;
}

}  // namespace simulation
