#include "simulation/scripts/nodes/ValueNodes.h"

namespace simulation {

void ConstantNode::Initialize(ExecutionContext& ctx) const {
    if (Value.VariableType != VariableType::ArrayPtr) return;
    const TrovVariable array = Value.Load(ctx.F, ctx.ScriptEntity);
    ctx.SetDataStoreEntity(*this, array.GetPointer().ContainerEntity);
}

TrovVariable ConstantNode::GetOutput(ExecutionContext& ctx) const {
    if (Value.VariableType != VariableType::ArrayPtr)
        return Value.SerializedTrovVariableLeaf::Load();
    return VariableArrayPtr{ctx.GetDataStoreEntity(*this)};
}

}  // namespace simulation
