#pragma once

#include <string>
#include <vector>

#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "simulation/model/AssetClasses.h"
#include "simulation/model/Enums.h"
#include "simulation/variables/VariableDef.h"

/// Simulation scripts that developers run on fighters. Fights against other players ignore them.
namespace devtools {

using Graph = simulation::AssetRef<simulation::TrovGraph>;

/// Tracks which scripts are running in the fight, based on events that the simulation has
/// confirmed.
class ActiveTrovScriptTracker {
public:
    struct ActiveScript {
        Graph TrovGraph;
        simulation::EntityRef TargetEntity, ScriptEntity;
    };

    /// Ignores graphs for which `isKnownGraph` returns false.
    explicit ActiveTrovScriptTracker(std::function<bool(Graph)> isKnownGraph);

    /// Oldest first.
    const std::vector<ActiveScript>& Scripts() const { return _scripts; }
    /// Returns an empty reference if the graph isn't running on that fighter.
    simulation::EntityRef FindScriptEntity(Graph graph, simulation::EntityRef target) const;

private:
    std::vector<ActiveScript> _scripts;
    base::DisposableCollection _subs;
};

/// A script: its display name for developers, and the path of its graph.
struct DebugTrovScriptEntry {
    std::string DebugName;
    std::string TrovGraph;
    bool IsToggle = false;  ///< running it again stops it
    FIELDS(DebugTrovScriptEntry, DebugName, TrovGraph, IsToggle)

    Graph Reference() const;
};

enum class TrainingModeScriptTarget { RightTeam, LeftTeam, All };
ENUM_NAMES(TrainingModeScriptTarget, RightTeam, LeftTeam, All)

struct TrainingModeScriptEntry : DebugTrovScriptEntry {
    TrainingModeScriptTarget Target{};
    FIELDS_DERIVED(TrainingModeScriptEntry, DebugTrovScriptEntry, Target)
};

/// A script that makes the AI repeat one action, chosen from `Options`.
struct TrainingModeAIScriptEntry : TrainingModeScriptEntry {
    std::vector<simulation::IntentType> Options;
    FIELDS_DERIVED(TrainingModeAIScriptEntry, TrainingModeScriptEntry, Options)
};

/// The scripts that control the opponents in a training fight.
struct TrainingModeOptions {
    std::vector<TrainingModeScriptEntry> RegularScripts;
    std::vector<TrainingModeAIScriptEntry> AIScripts;
    std::string IntentVariable;  ///< the AI scripts' variable that receives the chosen option
    FIELDS(TrainingModeOptions, RegularScripts, AIScripts, IntentVariable)
};

/// The available scripts, as listed in the game's content. Persists across scene changes.
class GameplayDebugOptions final : public engine::Component {
public:
    std::vector<DebugTrovScriptEntry> DebugTrovScripts;
    TrainingModeOptions TrainingMode;
    OBJECT_FIELDS(GameplayDebugOptions, Component, DebugTrovScripts, TrainingMode)

    /// Null if there is none.
    static GameplayDebugOptions* Instance();
    static void Create();

    const std::vector<ActiveTrovScriptTracker::ActiveScript>& ActiveScripts() const {
        return _tracker.Scripts();
    }
    /// Returns the running script, or an empty reference if the graph isn't running on that
    /// fighter.
    simulation::EntityRef GetActiveGraph(Graph graph, simulation::EntityRef target) const {
        return _tracker.FindScriptEntity(graph, target);
    }
    std::vector<ActiveTrovScriptTracker::ActiveScript> GetActiveAIBehaviorScripts() const;

    void OnCreate() override;

private:
    bool IsKnown(Graph graph) const;

    ActiveTrovScriptTracker _tracker{[this](Graph graph) { return IsKnown(graph); }};
};

namespace DebugScriptUtils {

/// Runs the graph on the fighter. With `toggle`, stops it instead if it is already running there.
/// Sets `variable`, which belongs to the script, to `value`, unless the reference is empty.
void DebugExecuteTrovScript(simulation::EntityRef fighter, Graph graph, bool toggle,
                            simulation::AssetRef<simulation::VariableDef> variable = {},
                            const simulation::SerializedTrovVariable& value = {});
void DebugStopScript(simulation::EntityRef script);
/// Returns the graph of the script with this display name, or an empty reference.
Graph GetTrovScriptToExecute(const std::string& name);

/// Makes both fighters of each team invulnerable, or vulnerable again.
void ToggleGodmode();
/// Runs the script on all fighters of its target.
void RunTrainingScript(const TrainingModeScriptEntry& script);
/// Restricts the AI to this action. `None` restores its normal behavior.
void RunAIScript(const TrainingModeAIScriptEntry& script, simulation::IntentType intent);

}  // namespace DebugScriptUtils

}  // namespace devtools
