#pragma once

#include "simulation/scripts/runtime/TrovNode.h"

/// Nodes that work out a value.
namespace simulation {

class ConstantNode : public TrovValueNode {
public:
    SerializedTrovVariable Value;
    OBJECT_FIELDS(ConstantNode, TrovValueNode, Value)

    /// An array belongs to the script.
    void Initialize(ExecutionContext& ctx) const override;
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

}  // namespace simulation
