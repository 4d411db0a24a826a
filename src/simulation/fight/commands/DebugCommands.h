#pragma once

#include "simulation/scripts/commands/ScriptCommands.h"

/// Debug commands for fights. `Team` is a team's entity; with any other entity, nothing happens.
namespace simulation {

struct CommandDebugSetEnergy : Command, ISelfExecutingCommand {
    EntityRef Team;
    FP Energy;
    OBJECT_FIELDS(CommandDebugSetEnergy, Command, Team, Energy)
    void Execute(Frame& f) const override;
};

/// Turns the computer opponent on or off for a team. If `Difficulty` is 0, the team's previous
/// difficulty is used.
struct CommandDebugToggleAI : Command, ISelfExecutingCommand {
    FP Difficulty;
    EntityRef Team;
    OBJECT_FIELDS(CommandDebugToggleAI, Command, Difficulty, Team)
    void Execute(Frame& f) const override;
};

/// Kills the team's main fighter. The partner takes over, if there is one.
struct CommandDebugKillMainCharacter : Command, ISelfExecutingCommand {
    EntityRef Team;
    OBJECT_FIELDS(CommandDebugKillMainCharacter, Command, Team)
    void Execute(Frame& f) const override;
};

struct CommandDebugPlayScript : CommandPlayScript {
    OBJECT_FIELDS(CommandDebugPlayScript, CommandPlayScript)
};

struct CommandDebugStopScript : CommandStopScript {
    OBJECT_FIELDS(CommandDebugStopScript, CommandStopScript)
};

// Nothing executes these commands. They are only declared so that the numbers of the commands don't
// change.

struct CommandDebugSetAI : Command {
    bool Enabled = false;
    FP Difficulty;
    EntityRef Team;
    OBJECT_FIELDS(CommandDebugSetAI, Command, Enabled, Difficulty, Team)
};
struct CommandDebugTriggerAssist : Command {
    EntityRef Team;
    OBJECT_FIELDS(CommandDebugTriggerAssist, Command, Team)
};
struct CommandDebugResetTagCooldown : Command {
    OBJECT_FIELDS(CommandDebugResetTagCooldown, Command)
};
struct CommandEditorPreSaveScript : Command {
    OBJECT_FIELDS(CommandEditorPreSaveScript, Command)
};
struct CommandEditorPostSaveScript : Command {
    OBJECT_FIELDS(CommandEditorPostSaveScript, Command)
};

}  // namespace simulation
