#pragma once

#include "simulation/scripts/runtime/TrovStateNode.h"

namespace simulation {

struct ScriptLifetimeSettings {
    bool RunDuringIntro = false;     // may start before the fight does
    bool ShutdownOnOwnerKO = false;  // ends when its owner dies
    bool RunAfterFightEnd = false;   // continues when the fight is over
    FIELDS(ScriptLifetimeSettings, RunDuringIntro, ShutdownOnOwnerKO, RunAfterFightEnd)
};

/// A visual script as defined in content. Nodes are connected by name:
///
///     {"class": "TrovGraph", "path": "Lattix/DB/Scripts/Rage", "Nodes": [
///         {"class": "OnStartNode", "ReadableName": "Start", "Out": ["Wait.Begin"]},
///         {"class": "WaitNode", "ReadableName": "Wait", "WaitDuration": "2.5"}]}
///
/// Loading fails if a connection leads nowhere, a value depends on itself, or actions form a loop.
class TrovGraph : public AssetObject {
public:
    std::vector<std::unique_ptr<TrovNode>> Nodes;
    ScriptLifetimeSettings LifetimeSettings;
    OBJECT_FIELDS(TrovGraph, AssetObject, Nodes, LifetimeSettings)

    void Loaded(AssetDatabase& assets) override;

    /// Throws if the asset doesn't exist.
    static const TrovGraph& Get(const Frame& f, AssetRef<TrovGraph> graph);

    const std::vector<const TrovStateNode*>& StateNodes() const { return _stateNodes; }
    /// Throws if the node doesn't exist.
    const TrovNode& GetNode(uint32_t id) const;

    /// Creates a script from the graph on the context's script entity, which must be new. Its start
    /// nodes run immediately or in the next script update.
    void Instantiate(ExecutionContext& ctx, bool startImmediately) const;

private:
    std::vector<const TrovStateNode*> _stateNodes;
};

}  // namespace simulation
