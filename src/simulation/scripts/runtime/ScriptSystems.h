#pragma once

#include "simulation/model/ScriptComponents.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Creates the scripts that entities come with, starts them when the match allows it, updates their
/// active nodes in every tick, and ends them. A script is an entity that belongs to its owner, and
/// everything that the script creates belongs to the script.
class TrovScriptSystem : public System,
                         public IOnComponentAdded<StaticScriptsComponent>,
                         public IOnComponentRemoved<ScriptComponent>,
                         public IOnDeath,
                         public IOnGameEnd {
public:
    /// Creates a script and returns its entity. Its start nodes run in this system's next update.
    static EntityRef InitScript(Frame& f, EntityRef owner, AssetRef<TrovGraph> graph);
    /// Creates the script on an existing entity, which may already have variables for it.
    static void InitScript(Frame& f, EntityRef owner, EntityRef scriptEntity,
                           const TrovGraph& graph);

    void Update(Frame& f) override;
    void OnAdded(Frame& f, EntityRef entity, StaticScriptsComponent& scripts) override;
    void OnRemoved(Frame& f, EntityRef entity, ScriptComponent& script) override;
    void OnDeath(Frame& f, EntityRef attacker, EntityRef victim) override;
    void OnGameEnd(Frame& f) override;
};

/// Updates the nodes that have to wait for the hits of the tick.
class TrovScriptLateUpdateSystem : public System {
public:
    void Update(Frame& f) override;
};

}  // namespace simulation
