#pragma once

#include "simulation/variables/VariablesService.h"

namespace simulation {

/// Sends scripts a message for each energy bar that a team fills or loses.
class EnergyBarChangedVariableListener : public VariableListener {
public:
    OBJECT_FIELDS(EnergyBarChangedVariableListener, VariableListener)
    void OnVariableChanged(Frame& f, EntityRef scope, EntityRef listenerEntity,
                           AssetRef<VariableDef> variable, const TrovVariable& oldValue,
                           const TrovVariable& newValue) const override;
};

}  // namespace simulation
