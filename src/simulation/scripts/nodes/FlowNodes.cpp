#include "simulation/scripts/nodes/FlowNodes.h"

#include "base/CompositeFormat.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/scripts/runtime/TrovGraph.h"

namespace simulation {

void OnStartNode::Initialize(ExecutionContext& ctx) const {
    ctx.F.Add<OnStartEntryComponent>(CreateListener(ctx));
}

void OnStartNode::Start(Frame& f, EntryListenerComponent listener) {
    const TrovGraph& graph = TrovGraph::Get(f, listener.Graph);
    const auto* node = dynamic_cast<const OnStartNode*>(&graph.GetNode(listener.NodeID));
    if (!node) {
        throw ScriptError(base::CompositeFormat("Script {0} doesn't start at its node {1}",
                                                graph.Path, listener.NodeID));
    }
    ExecutionContext::Use(f, listener.OwnerEntity, listener.ScriptEntity, graph,
                          [&](ExecutionContext& ctx) { ctx.Run(*node, node->In); });
}

}  // namespace simulation
