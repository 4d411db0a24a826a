/*
 * Creates script nodes from the names of their classes. TrovNode::Make looks the name up in a hash
 * table and calls the factory function stored there. Table generates the entries from a list of
 * types, taking the key from the kTypeName of each type, so a new node class needs an entry in
 * that list and its header, but no factory code of its own.
 */
#include <unordered_map>

#include "simulation/fightnodes/EntityNodes.h"
#include "simulation/fightnodes/EntityValueNodes.h"
#include "simulation/fightnodes/FighterNodes.h"
#include "simulation/fightnodes/HealthNodes.h"
#include "simulation/fightnodes/HitEffectNodes.h"
#include "simulation/fightnodes/HitNodes.h"
#include "simulation/fightnodes/PresentationNodes.h"
#include "simulation/fightnodes/StatusEffectNodes.h"
#include "simulation/fightnodes/TeamNodes.h"
#include "simulation/scripts/frontend/FrontEndNodes.h"
#include "simulation/scripts/frontend/TutorialService.h"
#include "simulation/scripts/messages/GameMessageNodes.h"
#include "simulation/scripts/nodes/FlowNodes.h"
#include "simulation/scripts/nodes/TimeNodes.h"
#include "simulation/scripts/nodes/TimelineNodes.h"
#include "simulation/scripts/nodes/ValueNodes.h"
#include "simulation/scripts/nodes/VariableNodes.h"

namespace simulation {

namespace {

using MakeNode = std::unique_ptr<TrovNode> (*)();

// Turns a list of node classes into a map from type name to factory. The keys are string views
// that do not own their text, so each kTypeName must refer to text that lives as long as the map,
// as a string literal does. Names must also be unique: of two classes with the same kTypeName only
// one would stay in the map, and the other could never be created.
template <class... NodeClasses>
std::unordered_map<std::string_view, MakeNode> Table() {
    // The trailing dots repeat the whole inner pair once per class, so Table<ClampNode,
    // WaitNode>() has two entries. The lambda captures nothing, which lets it convert to the plain
    // function pointer MakeNode. Its return type has to be spelled out, since make_unique yields a
    // pointer to the concrete class and the lambda would not match MakeNode otherwise.
    return {{NodeClasses::kTypeName,
             []() -> std::unique_ptr<TrovNode> { return std::make_unique<NodeClasses>(); }}...};
}

}  // namespace

// The table is a local static, so it is built on the first call, which the language makes safe
// between threads, and later calls only search it. The order of the list has no effect on the
// result, because the lookup is by hash. The name must match exactly, including case. Each
// successful call creates a new default-constructed node that belongs to the caller.
std::unique_ptr<TrovNode> TrovNode::Make(std::string_view className) {
    // clang-format off
    static const auto table = Table<
        ActionSlotOverrideNode,
        ApplyAttributeEffectActionNode,
        ApplyAttributeEffectStateNode,
        ApplyFreezeActionNode,
        ApplyFreezeStateNode,
        ApplyStatusEffectActionNode,
        ApplyStatusEffectStateNode,
        ApplyVariableModifierStateNode,
        ArrayOperationsNode,
        AttachBoneToPositionNode,
        AttackActionNode,
        AutoFillHeroesActionNode,
        BooleanActionNode,
        BooleanSwitchNode,
        CallAssistNode,
        ChanceGateNode,
        CharacterHasTagsNode,
        ChargeUpAttackStateNode,
        ChaseVarNode,
        ClampNode,
        CombatModStateNode,
        ComparisonNode,
        ComposeVectorNode,
        ConstantNode,
        ContainsDescendantNode,
        CountStatusEffectsNode,
        CustomFighterActionNode,
        DeactivateEntityNode,
        DebugPrintNode,
        DestroyEntityNode,
        DestroyScriptNode,
        DisableFighterInputNode,
        DisplayStickyChargeStateNode,
        ElementDisplayBeaconStateNode,
        ElementInteractionOverlayStateNode,
        EntityPassesFilterNode,
        FighterRenderPriorityStateNode,
        FindTargetsStateNode,
        ForceEndFightNode,
        ForceTagInActionNode,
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
        GetStatusEffectInfoNode,
        GetVariableBaseNode,
        GetVariableNode,
        GuardedInteractionStateNode,
        HighlightInteractionOverlayStateNode,
        InverseScreenBeaconStateNode,
        IsDashAttackingNode,
        IsInGameStateNode,
        IsTutorialCompleteNode,
        LogicNode,
        ManipulateStatusEffectNode,
        MathNode,
        MaxNode,
        MinNode,
        MissionNodeBeaconStateNode,
        ModifyHealthNode,
        ModifyResourceNode,
        MoveEntityNode,
        OnGameMessageNode,
        OnStartNode,
        OpenVolumeActionNode,
        OverrideNextHitPropertiesNode,
        PauseStatusEffectsStateNode,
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
        ResetComboSequenceActionNode,
        ScreenBeaconStateNode,
        SendGameMessageNode,
        SendTutorialActionNode,
        SetAIProfileNode,
        SetCharacterPortraitStateNode,
        SetDataFlowStateNode,
        SetDisabledHomeElementsNode,
        SetHudVisibilityActionNode,
        SetIntentActionNode,
        SetIntentStateNode,
        SetSpecialDamageNode,
        SetVariableBaseNode,
        SetVariableNode,
        ShowActionTrackerStateNode,
        ShowCalloutTextNode,
        ShowUIAffirmationNode,
        ShowUIGaugeStateNode,
        ShowUIIconStateNode,
        SpawnEntityActionNode,
        SpawnProjectileNode,
        StackNode,
        StatusEffectDefaultsNode,
        StatusEffectImmunityStateNode,
        SwapMainFighterNode,
        SwitchSidesActionNode,
        SwitchStateActionNode,
        TeleportEntityActionNode,
        TestFrontEndStateNode,
        TickingStateNode,
        ToggleHudVisibilityActionNode,
        TriggerHitEffectNode,
        TriggerReactionActionNode,
        UpdateTelemetryNode,
        WaitForFramesNode,
        WaitForScreenEventStateNode,
        WaitForXHitResultsAsDefenderStateNode,
        WaitForXHitResultsStateNode,
        WaitNode,
        WhiteHealthGainStateNode>();
    // clang-format on
    const auto found = table.find(className);
    // An unknown name gives null instead of an exception, so the caller has to check the result
    // before using the node. This is the case for a class that exists but is not in the list
    // above.
    return found == table.end() ? nullptr : found->second();
}

}  // namespace simulation
