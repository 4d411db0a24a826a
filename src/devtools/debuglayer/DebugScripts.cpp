/*
 * Starts and stops debug scripts in the running fight and keeps track of those that run. Requests
 * go out as commands, and a script enters the tracker's list only when the simulation's event
 * confirms it, so the list lags behind the requests. `GameplayDebugOptions` holds the catalogue of
 * scripts, is loaded from an asset and is reached through one shared reference. The functions at
 * the end combine the two: they take a script from the catalogue, look in the list for what has to
 * stop, and send the commands.
 */
#include "devtools/debuglayer/DebugScripts.h"

#include <algorithm>

#include "engine/assets/AddressableManager.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/Template.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "fight/core/Frames.h"
#include "simulation/fight/commands/DebugCommands.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/model/Events.h"
#include "simulation/session/Runners.h"

namespace devtools {

using simulation::EntityRef, simulation::FIGHT_RUNNER;

namespace {

engine::Ref<GameplayDebugOptions> instance;

/// Returns the fighters of the given teams, 1 on the left and 2 on the right; empty outside fights.
std::vector<EntityRef> FightersOf(std::initializer_list<int> teams) {
    std::vector<EntityRef> fighters;
    const simulation::Frame* const f = fight::LattixUtils::GetVerifiedFrame();
    if (!f) return fighters;
    for (const int id : teams) {
        const EntityRef team = simulation::TeamUtils::GetTeamByID(*f, id);
        fighters.push_back(simulation::TeamUtils::GetMainFighter(*f, team));
        fighters.push_back(simulation::TeamUtils::GetBenchFighter(*f, team));
    }
    // Drops the empty references, so that a team without a bench fighter adds only its main one.
    std::erase(fighters, EntityRef());
    return fighters;
}

std::vector<EntityRef> FightersOf(TrainingModeScriptTarget target) {
    switch (target) {
        case TrainingModeScriptTarget::RightTeam:
            return FightersOf({2});
        case TrainingModeScriptTarget::LeftTeam:
            return FightersOf({1});
        // Covers `All` and any value not named above.
        default:
            return FightersOf({1, 2});
    }
}

}  // namespace

// Follows the fight's events instead of its own requests: a confirmed start adds an entry, a
// confirmed stop removes it, and a hot load or a new fight empties the list. The handlers capture
// `this`, so the tracker must not move while `_subs` holds them.
ActiveTrovScriptTracker::ActiveTrovScriptTracker(std::function<bool(Graph)> isKnownGraph) {
    using namespace simulation;
    Runners& runners = Runners::Instance();
    _subs.Add(runners.OnEvent<EventCommandPlayScriptConfirmed>(
        [this, isKnownGraph = std::move(isKnownGraph)](const auto& event, const auto&) {
            // Scripts outside the caller's catalogue are ignored, so they can't be found or
            // stopped through this list.
            if (!isKnownGraph(event.Graph)) return;
            _scripts.push_back({event.Graph, event.ScriptTargetEntity, event.ScriptEntity});
        },
        FIGHT_RUNNER));
    _subs.Add(runners.OnEvent<EventCommandStopScriptConfirmed>(
        [this](const auto& event, const auto&) {
            // The script's entity identifies a single run. The graph wouldn't do, since it can run
            // on several fighters at once.
            std::erase_if(_scripts, [&](const ActiveScript& script) {
                return script.ScriptEntity == event.ScriptEntity;
            });
        },
        FIGHT_RUNNER));
    const auto forget = [this] { _scripts.clear(); };
    _subs.Add(runners.OnEvent<EventCommandEditorHotLoadScriptsComplete>(
        [forget](const auto&, const auto&) { forget(); }, FIGHT_RUNNER));
    // Scripts end with their fight.
    _subs.Add(runners.GameStarted().Subscribe([forget](const Session* game) {
        if (game->Id() == FIGHT_RUNNER) forget();
    }));
}

// If the graph runs more than once on the target, this gives the run that was confirmed first. An
// empty reference means that there is none.
EntityRef ActiveTrovScriptTracker::FindScriptEntity(Graph graph, EntityRef target) const {
    const auto found = std::ranges::find_if(_scripts, [&](const ActiveScript& script) {
        return script.TrovGraph == graph && script.TargetEntity == target;
    });
    return found == _scripts.end() ? EntityRef() : found->ScriptEntity;
}

// Derives the id from the path, so entries can be compared with the graphs that events report.
Graph DebugTrovScriptEntry::Reference() const {
    return Graph(simulation::AssetGuid::FromPath(TrovGraph));
}

GameplayDebugOptions* GameplayDebugOptions::Instance() { return instance.Get(); }

void GameplayDebugOptions::Create() {
    // The class has to be registered before the asset's tree is instantiated, so that the
    // component in it can be made. Its `OnCreate` then sets the instance. If the asset can't be
    // loaded, `Instance` stays null.
    engine::ComponentClasses::Add<GameplayDebugOptions>();
    const auto loaded =
        engine::AddressableManager::Instance().LoadManagedAssetAsync<engine::NodeAsset>(
            "devtools/DebugScripts");
    loaded.Handle().Wait();  // returns at once, since the asset ships with the program
    if (const engine::NodeAsset* const made = loaded.Handle().Result()) {
        engine::World::Current().KeepAcrossLoads(engine::Instantiate(made->Tree()));
    }
}

void GameplayDebugOptions::OnCreate() { instance = this; }

bool GameplayDebugOptions::IsKnown(Graph graph) const {
    // The three lists hold different types of entries. They share the base that has `Reference`,
    // so one lambda can search them all.
    const auto has = [graph](const auto& entries) {
        return std::ranges::find(entries, graph, &DebugTrovScriptEntry::Reference) != entries.end();
    };
    return has(DebugTrovScripts) || has(TrainingMode.RegularScripts) || has(TrainingMode.AIScripts);
}

std::vector<ActiveTrovScriptTracker::ActiveScript>
GameplayDebugOptions::GetActiveAIBehaviorScripts() const {
    // `auto` makes a copy, so erasing from it leaves the tracker's list as it is.
    auto scripts = ActiveScripts();
    std::erase_if(scripts, [this](const auto& script) {
        return std::ranges::find(TrainingMode.AIScripts, script.TrovGraph,
                                 &DebugTrovScriptEntry::Reference) == TrainingMode.AIScripts.end();
    });
    return scripts;
}

namespace DebugScriptUtils {

// With `toggle`, a script that already runs on the fighter is stopped and nothing is started.
// Otherwise a command asks the fight to play it with the given variable.
void DebugExecuteTrovScript(EntityRef fighter, Graph graph, bool toggle,
                            simulation::AssetRef<simulation::VariableDef> variable,
                            const simulation::SerializedTrovVariable& value) {
    simulation::Session* const fight = fight::LattixUtils::GetLattixGame();
    // An empty graph is passed over quietly, so callers can hand on a failed lookup by name.
    if (!fight || !fighter || !graph) return;
    if (!instance) return engine::Log::Error("GameplayDebugOptions is not available.");
    if (toggle && instance->GetActiveGraph(graph, fighter)) {
        // There can be several: a second request, made before the first was confirmed, starts the
        // script again.
        for (const auto& script : instance->ActiveScripts()) {
            const bool isMeant = script.TrovGraph == graph && script.TargetEntity == fighter;
            if (isMeant) DebugStopScript(script.ScriptEntity);
        }
        return;
    }
    const auto command = std::make_shared<simulation::CommandDebugPlayScript>();
    command->TargetEntity = fighter;
    command->Script = graph;
    command->VariableName = variable;
    command->VariableValue = value;
    fight->SendCommand(command);
}

void DebugStopScript(EntityRef script) {
    simulation::Session* const fight = fight::LattixUtils::GetLattixGame();
    if (!fight || !script) return;
    const auto command = std::make_shared<simulation::CommandDebugStopScript>();
    command->ScriptEntity = script;
    fight->SendCommand(command);
}

Graph GetTrovScriptToExecute(const std::string& name) {
    if (!instance) {
        engine::Log::Error("GameplayDebugOptions is not available.");
        return {};
    }
    // The name must match exactly; if entries share a name, the first one counts.
    const auto found =
        std::ranges::find(instance->DebugTrovScripts, name, &DebugTrovScriptEntry::DebugName);
    return found == instance->DebugTrovScripts.end() ? Graph() : found->Reference();
}

void ToggleGodmode() {
    const Graph godmode = GetTrovScriptToExecute("Toggle Godmode");
    // Each fighter is toggled separately. If the script runs on one of four fighters, this stops
    // it there and starts it on the other three.
    for (const EntityRef fighter : FightersOf({1, 2})) {
        DebugExecuteTrovScript(fighter, godmode, true);
    }
}

void RunTrainingScript(const TrainingModeScriptEntry& script) {
    for (const EntityRef fighter : FightersOf(script.Target)) {
        DebugExecuteTrovScript(fighter, script.Reference(), script.IsToggle);
    }
}

void RunAIScript(const TrainingModeAIScriptEntry& script, simulation::IntentType intent) {
    if (!instance) return;
    // Stops the AI scripts of every entry, not just this one, so that a new choice replaces the
    // old one even if it came from another list. With `None`, that is all that happens.
    for (const auto& active : instance->GetActiveAIBehaviorScripts()) {
        DebugStopScript(active.ScriptEntity);
    }
    if (intent == simulation::IntentType::None) return;
    const simulation::AssetRef<simulation::VariableDef> variable(
        simulation::AssetGuid::FromPath(instance->TrainingMode.IntentVariable));
    for (const EntityRef fighter : FightersOf(script.Target)) {
        // Passes false for `toggle`, because the stops sent above may not be confirmed yet. The
        // list could still hold this same script, and a toggle would then stop it again instead of
        // starting it with the new intent.
        DebugExecuteTrovScript(fighter, script.Reference(), false, variable,
                               simulation::FP(static_cast<int>(intent)));
    }
}

}  // namespace DebugScriptUtils

}  // namespace devtools
