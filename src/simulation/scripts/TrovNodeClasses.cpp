#include <unordered_map>

#include "simulation/scripts/messages/GameMessageNodes.h"
#include "simulation/scripts/nodes/EntityValueNodes.h"
#include "simulation/scripts/nodes/FlowNodes.h"
#include "simulation/scripts/nodes/HitNodes.h"
#include "simulation/scripts/nodes/TimeNodes.h"
#include "simulation/scripts/nodes/TimelineNodes.h"
#include "simulation/scripts/nodes/ValueNodes.h"
#include "simulation/scripts/nodes/VariableNodes.h"

namespace simulation {

namespace {

using MakeNode = std::unique_ptr<TrovNode> (*)();

template <class... NodeClasses>
std::unordered_map<std::string_view, MakeNode> Table() {
    return {{NodeClasses::kTypeName,
             []() -> std::unique_ptr<TrovNode> { return std::make_unique<NodeClasses>(); }}...};
}

}  // namespace

std::unique_ptr<TrovNode> TrovNode::Make(std::string_view className) {
    // clang-format off
    static const auto table = Table<
        ApplyVariableModifierStateNode,
        ArrayOperationsNode,
        BooleanActionNode,
        BooleanSwitchNode,
        ChanceGateNode,
        CharacterHasTagsNode,
        ChaseVarNode,
        ClampNode,
        ComparisonNode,
        ComposeVectorNode,
        ConstantNode,
        ContainsDescendantNode,
        DebugPrintNode,
        DestroyScriptNode,
        DisplayStickyChargeStateNode,
        EntityPassesFilterNode,
        ForEachActionNode,
        ForLoopStateNode,
        GameMessageStateNode,
        GetColliderContactPositionNode,
        GetCurrentHealthPercentageNode,
        GetDamageTypeVariableNode,
        GetEntityNode,
        GetEntityPositionNode,
        GetHitTagsFromAttackNode,
        GetLastHitFrameFromAttackNode,
        GetLastHitHitStunTimeFromAttackNode,
        GetMaximumHealthNode,
        GetVariableBaseNode,
        GetVariableNode,
        IsDashAttackingNode,
        LogicNode,
        MathNode,
        MaxNode,
        MinNode,
        ModifyResourceNode,
        OnGameMessageNode,
        OnStartNode,
        PlayScriptNode,
        PlayTimelineActionNode,
        PlayTimelineStateNode,
        RandomNode,
        SendGameMessageNode,
        SetDataFlowStateNode,
        SetVariableBaseNode,
        SetVariableNode,
        StackNode,
        TickingStateNode,
        WaitForFramesNode,
        WaitForXHitResultsAsDefenderStateNode,
        WaitForXHitResultsStateNode,
        WaitNode>();
    // clang-format on
    const auto found = table.find(className);
    return found == table.end() ? nullptr : found->second();
}

}  // namespace simulation
