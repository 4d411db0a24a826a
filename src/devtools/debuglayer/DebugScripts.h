#pragma once

#include <string>
#include <vector>

#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "simulation/model/AssetClasses.h"
#include "simulation/model/Enums.h"
#include "simulation/variables/VariableDef.h"

/// Scripts of the simulation that developers run on fighters. Fights against other players leave
/// them out.
namespace devtools {

using Graph = simulation::AssetRef<simulation::TrovGraph>;

/// Knows which scripts run in the fight, by what the simulation confirms.
class ActiveTrovScriptTracker {
public:
    struct ActiveScript {
        Graph TrovGraph;
        simulation::EntityRef TargetEntity, ScriptEntity;
    };

    /// Follows only graphs of which `isKnownGraph` says so.
    explicit ActiveTrovScriptTracker(std::function<bool(Graph)> isKnownGraph);

    /// The oldest first.
    const std::vector<ActiveScript>& Scripts() const { return _scripts; }
    /// None where the graph doesn't run on that fighter.
    simulation::EntityRef FindScriptEntity(Graph graph, simulation::EntityRef target) const;

private:
    std::vector<ActiveScript> _scripts;
    base::DisposableCollection _subs;
};

/// A script by the path of its graph, with the name that developers know.
struct DebugTrovScriptEntry {
    std::string DebugName;
    std::string TrovGraph;
    bool IsToggle = false;  ///< run a second time, it stops
    FIELDS(DebugTrovScriptEntry, DebugName, TrovGraph, IsToggle)

    Graph Reference() const;
};

enum class TrainingModeScriptTarget { RightTeam, LeftTeam, All };
ENUM_NAMES(TrainingModeScriptTarget, RightTeam, LeftTeam, All)

struct TrainingModeScriptEntry : DebugTrovScriptEntry {
    TrainingModeScriptTarget Target{};
    FIELDS_DERIVED(TrainingModeScriptEntry, DebugTrovScriptEntry, Target)
};

/// Lets the computer do the same thing again and again: one of its options.
struct TrainingModeAIScriptEntry : TrainingModeScriptEntry {
    std::vector<simulation::IntentType> Options;
    FIELDS_DERIVED(TrainingModeAIScriptEntry, TrainingModeScriptEntry, Options)
};

/// How opponents behave in a training fight.
struct TrainingModeOptions {
    std::vector<TrainingModeScriptEntry> RegularScripts;
    std::vector<TrainingModeAIScriptEntry> AIScripts;
    std::string IntentVariable;  ///< tells a script of the computer which of its options it is
    FIELDS(TrainingModeOptions, RegularScripts, AIScripts, IntentVariable)
};

/// The scripts that there are, as content lists them. It outlives all scenes.
class GameplayDebugOptions final : public engine::Component {
public:
    std::vector<DebugTrovScriptEntry> DebugTrovScripts;
    TrainingModeOptions TrainingMode;
    OBJECT_FIELDS(GameplayDebugOptions, Component, DebugTrovScripts, TrainingMode)

    /// Null where there is none.
    static GameplayDebugOptions* Instance();
    static void Create();

    const std::vector<ActiveTrovScriptTracker::ActiveScript>& ActiveScripts() const {
        return _tracker.Scripts();
    }
    /// The running script; none where the graph doesn't run on that fighter.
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

/// With `toggle` it stops a script that runs there already. The variable is the script's own, and
/// may be none.
void DebugExecuteTrovScript(simulation::EntityRef fighter, Graph graph, bool toggle,
                            simulation::AssetRef<simulation::VariableDef> variable = {},
                            const simulation::SerializedTrovVariable& value = {});
void DebugStopScript(simulation::EntityRef script);
/// By the name that developers know; none where there is no such script.
Graph GetTrovScriptToExecute(const std::string& name);

/// Both fighters of each team can't be hurt any more, or can again.
void ToggleGodmode();
/// Runs it on its target's fighters.
void RunTrainingScript(const TrainingModeScriptEntry& script);
/// The computer does only that from now on; with `None` it does as it likes.
void RunAIScript(const TrainingModeAIScriptEntry& script, simulation::IntentType intent);

}  // namespace DebugScriptUtils

}  // namespace devtools
