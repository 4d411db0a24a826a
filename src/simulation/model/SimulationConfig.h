/*
 * Defines the config asset through which a simulation reaches its state machine, entity templates,
 * expression service, tuning assets and common AI script.
 */
#pragma once

#include "simulation/core/Rules.h"
#include "simulation/model/AssetClasses.h"

namespace simulation {

/// The tuning values of all fights, or of the front end's simulation.
class SimulationConfig : public SimulationConfigBase {
public:
    // The type needs its namespace because the field has the same name and would otherwise hide it
    // within the class. The same goes for `ExpressionService`.
    AssetRef<simulation::FighterStateMachine> FighterStateMachine;
    AssetRef<EntityPrototype> TeamTemplate;
    AssetRef<EntityPrototype> WorldTemplate;
    AssetRef<simulation::ExpressionService> ExpressionService;
    AssetRef<HitDamageInfo> GlobalDamageTuning;
    AssetRef<GameplayTuning> GlobalGameplayTuning;
    AssetRef<AIDifficultyBase> AIBaseTuning;
    AssetRef<TrovGraph> CommonAIScript;
    bool IsFESim = false;
    int32_t MaxScriptExecutionDepth = 10;
    // A new field has to be added to this list as well as declared.
    OBJECT_FIELDS(SimulationConfig, SimulationConfigBase, FighterStateMachine, TeamTemplate,
                  WorldTemplate, ExpressionService, GlobalDamageTuning, GlobalGameplayTuning,
                  AIBaseTuning, CommonAIScript, IsFESim, MaxScriptExecutionDepth)
};

}  // namespace simulation
