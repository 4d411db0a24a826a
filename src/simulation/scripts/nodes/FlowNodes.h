#pragma once

#include "simulation/scripts/runtime/TrovStateNode.h"

/// Nodes that steer the flow.
namespace simulation {

struct EntryListenerComponent;

/// Where a script begins, once the match allows it.
class OnStartNode : public TrovEntryNode {
public:
    OBJECT_FIELDS(OnStartNode, TrovEntryNode)

    void Initialize(ExecutionContext& ctx) const override;
    void Execute(ExecutionContext& ctx) const override { ctx.Flow(Out); }

    /// Runs the start node that the listener names.
    static void Start(Frame& f, EntryListenerComponent listener);
};

}  // namespace simulation
