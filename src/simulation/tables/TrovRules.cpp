/*
 * Supplies what the simulation core needs to run this game: component and command tables, systems,
 * services, the initial state of the world, and empty config and player objects. The simulation
 * config decides between front end and fight when the systems are created. InitUser then fills the
 * first frame from the simulation config and the runtime config, and it writes variables through
 * VariablesService, which CreateServices adds to the context.
 */
#include "simulation/tables/TrovRules.h"

#include "simulation/core/Commands.h"
#include "simulation/core/System.h"
#include "simulation/fight/commands/DebugCommands.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/fighters/FighterStateMachine.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/SimulationConfig.h"
#include "simulation/model/StatisticsComponents.h"
#include "simulation/scripts/frontend/TutorialService.h"
#include "simulation/scripts/messages/GameMessageService.h"
#include "simulation/scripts/runtime/Listeners.h"
#include "simulation/setup/RuntimeConfig.h"
#include "simulation/tables/Components.h"
#include "simulation/tables/SystemSetup.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

const ComponentTable& TrovRules::Components() const { return TrovComponents(); }

// Counting from 3, CommandTagIn is 3, CommandSpecial is 4 and the last entry,
// CommandDebugStopScript, is 22. A new command therefore goes at the end, where it gets 23,
// because inserting or removing one further up would shift the numbers of those after it.
const CommandTable& TrovRules::Commands() const {
    // The number of a command is its position in this list, starting at 3. Peers exchange these
    // numbers, so the order must not change.
    static const CommandTable table{
        CommandClassOf<CommandTagIn>(),
        CommandClassOf<CommandSpecial>(),
        CommandClassOf<CommandPlayerReady>(),
        CommandClassOf<CommandPlayScript>(),
        CommandClassOf<CommandStopScript>(),
        CommandClassOf<CommandTutorialSetVariable>(),
        CommandClassOf<CommandTutorialMessage>(),
        CommandClassOf<CommandGameMessage>(),
        CommandClassOf<CommandSkipCinematic>(),
        CommandClassOf<CommandFrontEndStateNodeFlow>(),
        CommandClassOf<CommandDebugSetEnergy>(),
        CommandClassOf<CommandDebugToggleAI>(),
        CommandClassOf<CommandDebugSetAI>(),
        CommandClassOf<CommandDebugKillMainCharacter>(),
        CommandClassOf<CommandDebugTriggerAssist>(),
        CommandClassOf<CommandDebugResetTagCooldown>(),
        CommandClassOf<CommandEditorPreSaveScript>(),
        CommandClassOf<CommandEditorPostSaveScript>(),
        CommandClassOf<CommandDebugPlayScript>(),
        CommandClassOf<CommandDebugStopScript>(),
    };
    return table;
}

std::vector<std::unique_ptr<System>> TrovRules::CreateSystems(const FrameContext& context) const {
    return context.SimulationConfig<SimulationConfig>().IsFESim
               ? SystemSetup::CreateFESystems()
               : SystemSetup::CreateGameplaySystems();
}

void TrovRules::CreateServices(FrameContext& context) const {
    context.AddService<VariablesService>();
    context.AddService<FighterStateSwitches>();
    context.AddService<EffectsService>();
    context.AddService<ScriptExecution>();
    context.AddService<GameMessageService>();
    context.AddService<ListenersService<StatusEffectListenerComponent>>();
    context.AddService<ListenersService<TagOutListenerComponent>>();
    context.AddService<TutorialService>();
}

// The world entity comes first because the variables below are stored on it. Its WorldComponent
// holds a reference to the entity itself, so code that has the component can get back to the
// entity.
void TrovRules::InitUser(Frame& f) const {
    const auto& config = f.Context().SimulationConfig<SimulationConfig>();
    const auto& runtime = f.Context().RuntimeConfig<RuntimeConfig>();
    const EntityRef world = EntityUtils::Create(f, config.WorldTemplate);
    f.Add<WorldComponent>(world).Entity = world;
    f.SetSingleton(AbilitiesManager());
    f.SetSingleton(StatTrackingManager());
    f.Globals().TimeModifier = 1;
    f.Context().OriginalDT = f.DeltaTime();

    VariablesService& variables = Variables(f);
    // These values are written before the mode flags, so the flags win if the config lists the
    // same variable.
    for (const InitialFPVariable& variable : runtime.WorldVariables) {
        variables.SetVariable(f, world, variable.Variable, variable.Value);
    }
    // In other modes the variable is not set to 0 but keeps whatever it had, including a value
    // from the loop above. The training flag works the same way.
    if (runtime.GameMode == TrovGameMode::PvP) {
        variables.SetVariable(f, world, VariableConstants::CODE_IsPVP, FP(1));
    }
    if (runtime.IsTraining) {
        variables.SetVariable(f, world, VariableConstants::CODE_IsTrainingMode, FP(1));
    }
}

std::unique_ptr<RuntimePlayerBase> TrovRules::CreateRuntimePlayer() const {
    return std::make_unique<RuntimePlayer>();
}

std::unique_ptr<RuntimeConfigBase> TrovRules::CreateRuntimeConfig() const {
    return std::make_unique<RuntimeConfig>();
}

}  // namespace simulation
