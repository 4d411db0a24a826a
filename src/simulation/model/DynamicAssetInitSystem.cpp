/*
 * Calls DynamicListener once for each of four listener types when the system is initialised,
 * always in the same sequence, so this setup does not wait for a first use.
 */
#include "simulation/model/DynamicAssetInitSystem.h"

#include "simulation/scripts/fightnodes/StatusEffectNodes.h"
#include "simulation/scripts/messages/EnergyBarListener.h"
#include "simulation/scripts/nodes/VariableNodes.h"
#include "simulation/scripts/runtime/Listeners.h"

namespace simulation {

void DynamicAssetInitSystem::OnInit(Frame& f) {
    DynamicListener<StateNodeVariableListener>(f);
    DynamicListener<ChaseVarListener>(f);
    DynamicListener<EffectStateNodeListener>(f);
    DynamicListener<EnergyBarChangedVariableListener>(f);
}

}  // namespace simulation
