/*
 * Prepares loaded graphs and creates running scripts from them. Loaded links the nodes once and
 * collects the state nodes. Instantiate then writes everything that belongs to a single script
 * into the frame: the ScriptComponent, the IDs of its disabled nodes, and a state entity for each
 * enabled state node. The graph is only read from then on, so many scripts can share it.
 */
#include "simulation/scripts/runtime/TrovGraph.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/scripts/nodes/FlowNodes.h"
#include "simulation/scripts/runtime/GraphLinker.h"

namespace simulation {

void TrovGraph::Loaded(AssetDatabase&) {
    LinkNodes(Nodes);
    for (const auto& node : Nodes) {
        if (const auto* state = dynamic_cast<const TrovStateNode*>(node.get())) {
            // These pointers don't own the nodes. They are valid as long as `Nodes` keeps its
            // elements.
            _stateNodes.push_back(state);
        }
    }
}

const TrovGraph& TrovGraph::Get(const Frame& f, AssetRef<TrovGraph> graph) {
    const TrovGraph* found = f.FindAsset(graph);
    if (!found) throw base::InvalidOperationError("There is no script " + graph.ToString());
    return *found;
}

const TrovNode& TrovGraph::GetNode(uint32_t id) const {
    // IDs start at 1, so 0 is invalid. In a graph of three nodes, ID 3 is the last one and refers
    // to Nodes[2].
    if (id < 1 || id > Nodes.size()) {
        throw base::InvalidOperationError(
            base::CompositeFormat("Script {0} has no node {1}", Path, id));
    }
    return *Nodes[id - 1];
}

void TrovGraph::Instantiate(ExecutionContext& ctx, bool startImmediately) const {
    Frame& f = ctx.F;
    const EntityRef scriptEntity = ctx.ScriptEntity;
    f.Set(scriptEntity, ChildComponent{.Owner = ctx.ScriptOwner});
    f.Set(scriptEntity, ScriptComponent{.Graph = this});
    auto& script = f.Get<ScriptComponent>(scriptEntity);

    const auto initialize = [&ctx](const TrovNode& node) {
        ctx.InNode(node, [&] { node.Initialize(ctx); });
    };
    const auto startsWithItsEntity = [](const TrovNode& node) {
        return dynamic_cast<const TrovStateNode*>(&node) ||
               dynamic_cast<const TrovEntryNode*>(&node);
    };
    // The remaining nodes come first, before any condition is evaluated, and are initialized even
    // if they turn out to be disabled.
    for (const auto& node : Nodes) {
        if (!startsWithItsEntity(*node)) initialize(*node);
    }

    std::vector<const TrovNode*> falseConditions;
    for (const auto& node : Nodes) {
        const TrovNode* condition = node->EnableCondition.Node;
        if (!condition) continue;
        // Only false results are remembered. If three nodes share a false condition, it is
        // evaluated once; if it is true, it is evaluated for each of them.
        if (std::ranges::find(falseConditions, condition) == falseConditions.end()) {
            bool isEnabled = false;
            ctx.InNode(*node, [&] { isEnabled = ctx.GetBool(node->EnableCondition); });
            if (isEnabled) continue;
            falseConditions.push_back(condition);
        }
        f.Allocate(script.DisabledNodes).Add(node->ID);
    }
    const auto isDisabled = [&](const TrovNode& node) {
        return f.Resolve(script.DisabledNodes).Contains(node.ID);
    };

    // All state entities must exist before the first state node is initialized, because Initialize
    // looks up its own. Disabled nodes get none, which is how GetStateEntity recognizes them.
    for (const TrovStateNode* node : _stateNodes) {
        if (isDisabled(*node)) continue;
        const EntityRef stateEntity = EntityUtils::Create(f);
        f.Set(stateEntity, NodeStateComponent{.NodeID = node->ID,
                                              .ScriptEntity = scriptEntity,
                                              .OwnerEntity = ctx.ScriptOwner,
                                              .Script = this});
        f.Set(stateEntity, ChildComponent{.Owner = scriptEntity});
        f.Allocate(script.StateEntities).Add(node->ID, stateEntity);
    }
    for (const auto& node : Nodes) {
        if (startsWithItsEntity(*node) && !isDisabled(*node)) initialize(*node);
    }

    if (!startImmediately) return;
    for (auto [entity, entry, start] : f.Filter<EntryListenerComponent, OnStartEntryComponent>()) {
        // The filter covers the start entries of all scripts in the frame, so those of other
        // scripts are skipped.
        if (entry.ScriptEntity != scriptEntity) continue;
        OnStartNode::Start(f, entry);
        // Without its entity, the entry can't be started a second time by a later script update.
        f.Destroy(entity);
    }
}

}  // namespace simulation
