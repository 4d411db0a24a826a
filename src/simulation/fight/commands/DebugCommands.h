#pragma once

#include "simulation/scripts/commands/ScriptCommands.h"

/// What only developers ask of a fight. A team is named by its entity; nothing happens to another
/// one.
namespace simulation {

struct CommandDebugSetEnergy : Command, ISelfExecutingCommand {
    EntityRef Team;
    FP Energy;
    OBJECT_FIELDS(CommandDebugSetEnergy, Command, Team, Energy)
    void Execute(Frame& f) const override;
};

/// The computer takes over the team or leaves it. Without a `Difficulty` it plays as well as it did
/// before.
struct CommandDebugToggleAI : Command, ISelfExecutingCommand {
    FP Difficulty;
    EntityRef Team;
    OBJECT_FIELDS(CommandDebugToggleAI, Command, Difficulty, Team)
    void Execute(Frame& f) const override;
};

/// Its partner, if there is one, takes the place.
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

// Nothing carries these out; they only keep their numbers.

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
