#pragma once

#include "simulation/model/ScriptComponents.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Attaches the scripts that entities come with, enters them once the match allows it, gives their
/// active nodes their turn in every tick, and takes them down. A script is an entity that belongs
/// to its owner; all that it makes belongs to it.
class TrovScriptSystem : public System,
                         public IOnComponentAdded<StaticScriptsComponent>,
                         public IOnComponentRemoved<ScriptComponent>,
                         public IOnDeath,
                         public IOnGameEnd {
public:
    /// Returns the script's entity. Its start nodes run with this system's next update.
    static EntityRef InitScript(Frame& f, EntityRef owner, AssetRef<TrovGraph> graph);
    /// The same on an entity that already has what the script needs.
    static void InitScript(Frame& f, EntityRef owner, EntityRef scriptEntity,
                           const TrovGraph& graph);

    void Update(Frame& f) override;
    void OnAdded(Frame& f, EntityRef entity, StaticScriptsComponent& scripts) override;
    void OnRemoved(Frame& f, EntityRef entity, ScriptComponent& script) override;
    void OnDeath(Frame& f, EntityRef attacker, EntityRef victim) override;
    void OnGameEnd(Frame& f) override;
};

/// Gives nodes that wait for the tick's hits their turn.
class TrovScriptLateUpdateSystem : public System {
public:
    void Update(Frame& f) override;
};

}  // namespace simulation
