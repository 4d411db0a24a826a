#pragma once

#include "simulation/core/Commands.h"

/// What players ask for besides their buttons. The systems that handle these look for them.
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
