#pragma once

#include "simulation/core/Commands.h"

/// What players can request apart from pressing buttons. The systems that handle these commands
/// read them from the frame.
namespace simulation {

struct CommandTagIn : Command {
    bool IsEnhanced = false;
    OBJECT_FIELDS(CommandTagIn, Command, IsEnhanced)
};

struct CommandSpecial : Command {
    int32_t SpecialIndex = 0;
    OBJECT_FIELDS(CommandSpecial, Command, SpecialIndex)
};

struct CommandPlayerReady : Command {
    OBJECT_FIELDS(CommandPlayerReady, Command)
};

struct CommandSkipCinematic : Command {
    OBJECT_FIELDS(CommandSkipCinematic, Command)
};

}  // namespace simulation
