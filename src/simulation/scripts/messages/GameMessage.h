#pragma once

#include "simulation/scripts/messages/GameMessageConstants.h"
#include "simulation/variables/VariableDef.h"

namespace simulation {

/// A type of message that scripts can receive.
class GameMessage : public AssetObject {
public:
    std::string Name;
    std::vector<AssetRef<VariableDef>> Args;  // the expected arguments; not enforced
    OBJECT_FIELDS(GameMessage, AssetObject, Name, Args)
};

struct GameMessageArgument {
    AssetRef<VariableDef> Arg;
    TrovVariable Var;
    FIELDS(GameMessageArgument, Arg, Var)
};

}  // namespace simulation
