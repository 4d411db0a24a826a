#pragma once

#include "simulation/variables/VariableDef.h"

namespace simulation {

struct InitialVariableAssignment {
    SerializedTrovVariable Value;
    AssetRef<VariableDef> Name;
    FIELDS(InitialVariableAssignment, Value, Name)
};

/// The values that an entity with a `VariableOwnerComponent` starts with.
class InitialVariables : public AssetObject {
public:
    std::vector<InitialVariableAssignment> Variables;
    OBJECT_FIELDS(InitialVariables, AssetObject, Variables)
};

}  // namespace simulation
