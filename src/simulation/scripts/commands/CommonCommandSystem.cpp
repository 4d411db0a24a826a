/*
 * Looks at the current command of each player and runs it if it can execute itself.
 */
#include "simulation/scripts/commands/CommonCommandSystem.h"

#include "simulation/core/Commands.h"
#include "simulation/setup/RuntimeConfig.h"

namespace simulation {

namespace {

void Execute(Frame& f, const Command* command) {
    // The cast of a null command gives null, so a player without a command is skipped.
    if (const auto* executing = dynamic_cast<const ISelfExecutingCommand*>(command)) {
        executing->Execute(f);
    }
}

}  // namespace

void CommonCommandSystem::Update(Frame& f) {
    if (f.Context().RuntimeConfig<RuntimeConfig>().GameMode == TrovGameMode::PvP) return;
    for (PlayerRef player = 0; player < f.PlayerCount(); ++player) {
        const Command* command = f.GetPlayerCommand(player);
        if (const auto* compound = dynamic_cast<const CompoundCommand*>(command)) {
            // Runs in list order, so a later command can overwrite the effect of an earlier one.
            for (const auto& inner : compound->Commands) Execute(f, inner.get());
        } else {
            Execute(f, command);
        }
    }
}

}  // namespace simulation
