/*
 * Creates script nodes from the names of their classes. A list of node types is expanded at
 * compile time into a table from each class's kTypeName to a function that makes such a node, and
 * TrovNode::Make() looks up the requested name there. The table is the only link between a name
 * and its class, so a new node class must be added to the list before it can be made by name.
 */
#include <unordered_map>

#include "simulation/scripts/frontend/FrontEndNodes.h"
#include "simulation/scripts/frontend/PresentationNodes.h"
#include "simulation/scripts/frontend/TutorialService.h"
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

// Each class needs a kTypeName that converts to std::string_view and a constructor without
// arguments. The keys only refer to the characters of the names, so these must live as long as the
// table. If two classes had the same name, only one of them would get an entry.
template <class... NodeClasses>
std::unordered_map<std::string_view, MakeNode> Table() {
    // The lambda captures nothing, so it converts to the plain function pointer MakeNode. Its
    // return type is spelled out because make_unique() returns a pointer to the derived class, and
    // a function with that return type wouldn't match MakeNode.
    return {{NodeClasses::kTypeName,
             []() -> std::unique_ptr<TrovNode> { return std::make_unique<NodeClasses>(); }}...};
}

}  // namespace

// The table is built in the first call and only read afterwards. C++ guarantees that the
// initialization of a static local runs once, even if several threads get here together.
std::unique_ptr<TrovNode> TrovNode::Make(std::string_view className) {
    // clang-format off
    static const auto table = Table<
        ApplyVariableModifierStateNode,
        ArrayOperationsNode,
        AutoFillHeroesActionNode,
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
        ElementDisplayBeaconStateNode,
        ElementInteractionOverlayStateNode,
        EntityPassesFilterNode,
        FighterRenderPriorityStateNode,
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
        GuardedInteractionStateNode,
        HighlightInteractionOverlayStateNode,
        InverseScreenBeaconStateNode,
        IsDashAttackingNode,
        IsInGameStateNode,
        IsTutorialCompleteNode,
        LogicNode,
        MathNode,
        MaxNode,
        MinNode,
        MissionNodeBeaconStateNode,
        ModifyResourceNode,
        OnGameMessageNode,
        OnStartNode,
        OpenVolumeActionNode,
        PlayScriptNode,
        PlayTimelineActionNode,
        PlayTimelineStateNode,
        PointerInteractionOverlayStateNode,
        PortraitInteractionOverlayStateNode,
        PresentActionHintStateNode,
        PresentAnimatedPointerStateNode,
        PresentComicLabelStateNode,
        PresentElementHighlightStateNode,
        PresentIconStateNode,
        PresentLabeledElementStateNode,
        PresentPointerStateNode,
        PresentPortraitStateNode,
        ProgressTutorialActionNode,
        RandomNode,
        ScreenBeaconStateNode,
        SendGameMessageNode,
        SendTutorialActionNode,
        SetCharacterPortraitStateNode,
        SetDataFlowStateNode,
        SetDisabledHomeElementsNode,
        SetHudVisibilityActionNode,
        SetVariableBaseNode,
        SetVariableNode,
        ShowActionTrackerStateNode,
        ShowCalloutTextNode,
        ShowUIAffirmationNode,
        ShowUIGaugeStateNode,
        ShowUIIconStateNode,
        StackNode,
        TestFrontEndStateNode,
        TickingStateNode,
        ToggleHudVisibilityActionNode,
        WaitForFramesNode,
        WaitForScreenEventStateNode,
        WaitForXHitResultsAsDefenderStateNode,
        WaitForXHitResultsStateNode,
        WaitNode>();
    // clang-format on
    const auto found = table.find(className);
    // An unknown name gives null, so callers have to check the result. For a known name, each call
    // makes a new node that the caller owns.
    return found == table.end() ? nullptr : found->second();
}

}  // namespace simulation
