/*
 * Creates four kinds of listeners when the simulation starts. The results of the calls are
 * dropped, because only the creation matters here, not the use of the listeners.
 */
#include "simulation/tables/DynamicAssetInitSystem.h"

#include "simulation/fight/messages/EnergyBarListener.h"
#include "simulation/fightnodes/StatusEffectNodes.h"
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
