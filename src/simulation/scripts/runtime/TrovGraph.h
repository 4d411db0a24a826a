#pragma once

#include "simulation/scripts/runtime/TrovStateNode.h"

namespace simulation {

struct ScriptLifetimeSettings {
    bool RunDuringIntro = false;     // may start before the fight has
    bool ShutdownOnOwnerKO = false;  // goes when its owner dies
    bool RunAfterFightEnd = false;   // stays when the fight is over
    FIELDS(ScriptLifetimeSettings, RunDuringIntro, ShutdownOnOwnerKO, RunAfterFightEnd)
};

/// A visual script as content has it. Nodes are joined by name:
///
///     {"class": "TrovGraph", "path": "Lattix/DB/Scripts/Rage", "Nodes": [
///         {"class": "OnStartNode", "ReadableName": "Start", "Out": ["Wait.Begin"]},
///         {"class": "WaitNode", "ReadableName": "Wait", "WaitDuration": "2.5"}]}
///
/// It isn't loaded if a wire leads nowhere, values depend on themselves, or actions go round.
class TrovGraph : public AssetObject {
public:
    std::vector<std::unique_ptr<TrovNode>> Nodes;
    ScriptLifetimeSettings LifetimeSettings;
    OBJECT_FIELDS(TrovGraph, AssetObject, Nodes, LifetimeSettings)

    void Loaded(AssetDatabase& assets) override;

    /// An error if the asset isn't there.
    static const TrovGraph& Get(const Frame& f, AssetRef<TrovGraph> graph);

    const std::vector<const TrovStateNode*>& StateNodes() const { return _stateNodes; }
    /// An error if there is none.
    const TrovNode& GetNode(uint32_t id) const;

    /// Makes a script of the graph on the context's new script entity. Its start entries run now,
    /// or with the scripts' next turn.
    void Instantiate(ExecutionContext& ctx, bool startImmediately) const;

private:
    std::vector<const TrovStateNode*> _stateNodes;
};

}  // namespace simulation
