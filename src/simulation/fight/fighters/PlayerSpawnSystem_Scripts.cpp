/*
 * Starts the scripts that come with a fighter's specials and character setup. Each script gets its
 * own entity to hold its variables, which are written before InitScript connects the entity with
 * the fighter and the graph, so they are there when the script begins. A script whose graph can't
 * be found is logged and passed over, and the others still run.
 */
#include "base/CompositeFormat.h"
#include "simulation/core/Log.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/fighters/PlayerSpawnSystem.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/scripts/messages/GameMessageConstants.h"
#include "simulation/scripts/runtime/ScriptSystems.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/setup/RuntimeConfig.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

void SetVariables(Frame& f, EntityRef scriptEntity, const ServerScript& script) {
    for (const InitialVariableAssignment& each : script.Variables) {
        Variables(f).SetVariable(f, scriptEntity, each.Name, each.Value.Load(f, scriptEntity));
    }
}

}  // namespace

QListPtr<EntityRef> PlayerSpawnSystem::SetupSpecialScripts(Frame& f, EntityRef fighter,
                                                           const SpecialSetupData& setup,
                                                           const SpecialAttack& special) {
    // A copy, so that the special's own scripts can be appended without changing the setup. They
    // run after the setup's scripts and bring no variables.
    std::vector<ServerScript> scripts = setup.Scripts;
    for (const AssetRef<TrovGraph> own : special.Scripts) scripts.push_back({.Script = own});
    QListPtr<EntityRef> entities;
    for (const ServerScript& script : scripts) {
        // Comes before the graph lookup, so a special whose scripts are all missing yields an
        // empty list rather than null.
        f.Allocate(entities);
        const TrovGraph* graph = f.FindAsset(script.Script);
        if (!graph) {
            Log::Error(base::CompositeFormat(
                "Could not find a script with guid {0}. Not applying script on speical {1}",
                script.Script.ToString(), special.Value));
            continue;
        }
        const EntityRef entity = EntityUtils::Create(f);
        Variables(f).SetVariable(f, entity, GameMessageConstants::ARG_SocketedSpecial_Cost,
                                 FP(special.CostInBars));
        Variables(f).SetVariable(f, entity, GameMessageConstants::ARG_SpecialScript_SpecialId,
                                 special.Guid);
        // Written after the cost and the ID, so a script's own variable of the same name wins.
        SetVariables(f, entity, script);
        TrovScriptSystem::InitScript(f, fighter, entity, *graph);
        f.Resolve(entities).Add(entity);
    }
    return entities;
}

void PlayerSpawnSystem::SetupServerScripts(Frame& f, EntityRef fighter,
                                           const CharacterSetupData& setup) {
    for (const ServerScript& script : setup.Scripts) {
        const TrovGraph* graph = f.FindAsset(script.Script);
        if (!graph) {
            Log::Error("Missing script " + script.Script.ToString() +
                       " when setting up character " + setup.Identifier);
            continue;
        }
        // Unlike the entities for specials, these aren't collected for the caller.
        const EntityRef entity = EntityUtils::Create(f);
        SetVariables(f, entity, script);
        TrovScriptSystem::InitScript(f, fighter, entity, *graph);
    }
}

}  // namespace simulation
