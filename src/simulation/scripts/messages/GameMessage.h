#pragma once

#include "simulation/scripts/messages/GameMessageConstants.h"
#include "simulation/variables/VariableDef.h"

namespace simulation {

/// A kind of message that scripts hear.
class GameMessage : public AssetObject {
public:
    std::string Name;
    std::vector<AssetRef<VariableDef>> Args;  // what it is meant to carry; nobody checks
    OBJECT_FIELDS(GameMessage, AssetObject, Name, Args)
};

struct GameMessageArgument {
    AssetRef<VariableDef> Arg;
    TrovVariable Var;
    FIELDS(GameMessageArgument, Arg, Var)
};

}  // namespace simulation
