/*
 * Declares the concrete front end nodes, which are mostly parameters for the client. Their
 * behavior comes from `FrontEndStateNode`, which waits for a report, or from `FrontEndActionNode`,
 * which continues at once. A state node with special outcomes overrides `GetOutcomePort` to
 * translate the reported number into one of its ports. `OBJECT_FIELDS` names
 * `FrontEndStateNodeBase` or `TrovActionNode` as the base, because the classes in between register
 * no fields. `ShowActionTrackerStateNode` differs from the rest in having its own component with
 * values that are refreshed during the node's life.
 */
#pragma once

#include "simulation/model/Enums.h"
#include "simulation/scripts/frontend/FrontEndData.h"
#include "simulation/scripts/frontend/FrontEndNode.h"

/// The requests that scripts can make to the client. Each class is one kind of request, and its
/// fields are the parameters.
namespace simulation {

/// Watches a condition in the client, such as the current screen. The client starts and ends the
/// node's subgraph as the condition changes.
class BeaconStateNode : public FrontEndStateNode {
protected:
    // Beginning the node must not begin its subgraph, since the condition may not hold yet. The
    // subgraph waits for `BeginSubgraphDynamic`, and can be aborted and begun repeatedly while the
    // beacon stays active.
    bool AutoFlowSubgraphOnBegin() const override { return false; }
};

// A beacon for a single screen, with its own port for the case that the screen is left.
class ScreenBeaconStateNode : public BeaconStateNode {
public:
    // The number by which the client reports this outcome, so both sides must agree on it. Zero is
    // left for an end without a special outcome.
    static constexpr int32_t Outcome_ScreenLeft = 1;

    OutputFlowPort OnScreenLeft;
    std::vector<PresentElementHighlightNodeData> _highlightedElements;
    std::string _screenId;
    std::string _advanceScreenId;
    int32_t _advanceScreenState = 0;
    OBJECT_FIELDS(ScreenBeaconStateNode, FrontEndStateNodeBase, OnScreenLeft, _highlightedElements,
                  _screenId, _advanceScreenId, _advanceScreenState)

protected:
    // Ending with outcome 1 fires `OnScreenLeft` and then `OnEnd`. Ending with 0 or an unknown
    // number gives `OnEnd` here, which `EndWithOutcome` doesn't fire a second time.
    const OutputFlowPort& GetOutcomePort(int32_t outcome) const override {
        return outcome == Outcome_ScreenLeft ? OnScreenLeft : OnEnd;
    }
};

// Takes a list of screens where `ScreenBeaconStateNode` takes one, and its special outcome stands
// for reaching a listed screen rather than for leaving one.
class InverseScreenBeaconStateNode : public BeaconStateNode {
public:
    // Outcome numbers are local to a class: 1 has a different meaning in each beacon, so a report
    // makes sense only together with its state entity.
    static constexpr int32_t Outcome_ListedScreen = 1;

    OutputFlowPort OnListedScreen;
    std::vector<std::string> _screenIds;
    OBJECT_FIELDS(InverseScreenBeaconStateNode, FrontEndStateNodeBase, OnListedScreen, _screenIds)

protected:
    const OutputFlowPort& GetOutcomePort(int32_t outcome) const override {
        return outcome == Outcome_ListedScreen ? OnListedScreen : OnEnd;
    }
};

// The mission and the node in it are given as text IDs. This class doesn't look them up; the
// client finds them through the node in the `Begin` event.
class MissionNodeBeaconStateNode : public BeaconStateNode {
public:
    static constexpr int32_t Outcome_StateLost = 1;

    OutputFlowPort OnStateLost;
    std::string _missionId;
    std::string _nodeId;
    MissionNodeBeaconState _requiredState{};
    OBJECT_FIELDS(MissionNodeBeaconStateNode, FrontEndStateNodeBase, OnStateLost, _missionId,
                  _nodeId, _requiredState)

protected:
    // Outcome 1 leads to `OnStateLost`, and other numbers end up at `OnEnd`.
    const OutputFlowPort& GetOutcomePort(int32_t outcome) const override {
        return outcome == Outcome_StateLost ? OnStateLost : OnEnd;
    }
};

// Its condition is the display state of one named element, not a screen or a mission.
class ElementDisplayBeaconStateNode : public BeaconStateNode {
public:
    static constexpr int32_t Outcome_DisplayLost = 1;

    OutputFlowPort OnDisplayLost;
    std::string _visualElementName;
    FEDisplayState _requiredDisplay{};
    OBJECT_FIELDS(ElementDisplayBeaconStateNode, FrontEndStateNodeBase, OnDisplayLost,
                  _visualElementName, _requiredDisplay)

protected:
    // Outcome 1 leads to `OnDisplayLost`, and other numbers end up at `OnEnd`.
    const OutputFlowPort& GetOutcomePort(int32_t outcome) const override {
        return outcome == Outcome_DisplayLost ? OnDisplayLost : OnEnd;
    }
};

/// Waits for the player to touch an element. To avoid waiting forever, the node also ends after a
/// timeout or when a certain screen appears.
class GuardedInteractionStateNode : public FrontEndStateNode {
public:
    // The three numbers must differ from each other and from zero, which stands for an end without
    // a special outcome.
    static constexpr int32_t Outcome_Interact = 1;
    static constexpr int32_t Outcome_Timeout = 2;
    static constexpr int32_t Outcome_SafetyScreen = 3;

    // If the node ends with one of these outcomes, the matching port fires in addition to `OnEnd`.
    // If the client keeps the node alive, only the matching port fires, and it can fire again
    // later.
    OutputFlowPort OnInteract, OnTimeout, OnSafetyScreen;
    std::vector<ElementInteractionOverlayNodeData> _interactionElements;
    // The class doesn't count the time itself. The client reports the end of the time as
    // `Outcome_Timeout`.
    float _timeoutSeconds = 0;
    std::string _safetyScreenId;
    int32_t _safetyScreenState = 0;
    OBJECT_FIELDS(GuardedInteractionStateNode, FrontEndStateNodeBase, OnInteract, OnTimeout,
                  OnSafetyScreen, _interactionElements, _timeoutSeconds, _safetyScreenId,
                  _safetyScreenState)

protected:
    const OutputFlowPort& GetOutcomePort(int32_t outcome) const override {
        switch (outcome) {
            case Outcome_Interact:
                return OnInteract;
            case Outcome_Timeout:
                return OnTimeout;
            case Outcome_SafetyScreen:
                return OnSafetyScreen;
            // Takes zero and unknown numbers, so that an unexpected report still ends the node
            // through a valid port. For example, 2 gives `OnTimeout`, but 5 gives `OnEnd`.
            default:
                return OnEnd;
        }
    }
};

// Has no outcomes of its own. The inherited `GetOutcomePort` gives `OnEnd` for any number, so a
// script can't tell which of the elements was used.
class ElementInteractionOverlayStateNode : public FrontEndStateNode {
public:
    std::vector<ElementInteractionOverlayNodeData> _highlightedElements;
    OBJECT_FIELDS(ElementInteractionOverlayStateNode, FrontEndStateNodeBase, _highlightedElements)
};

// Combines highlights with interactions in one node. The two lists are independent here and may
// differ in length, so the highlighted element needn't be the one to interact with.
class HighlightInteractionOverlayStateNode : public FrontEndStateNode {
public:
    std::vector<PresentElementHighlightNodeData> _highlightedElements;
    std::vector<ElementInteractionOverlayNodeData> _interactionElements;
    OBJECT_FIELDS(HighlightInteractionOverlayStateNode, FrontEndStateNodeBase, _highlightedElements,
                  _interactionElements)
};

// Like `HighlightInteractionOverlayStateNode`, but with pointers in place of highlights.
class PointerInteractionOverlayStateNode : public FrontEndStateNode {
public:
    std::vector<PresentPointerStateNodeData> _pointerNodeData;
    std::vector<ElementInteractionOverlayNodeData> _interactionElements;
    OBJECT_FIELDS(PointerInteractionOverlayStateNode, FrontEndStateNodeBase, _pointerNodeData,
                  _interactionElements)
};

// Has exactly one portrait, so `Data` is a plain member, while the interactions are a list as in
// the other overlays.
class PortraitInteractionOverlayStateNode : public FrontEndStateNode {
public:
    PresentPortraitStateNodeData Data;
    std::vector<ElementInteractionOverlayNodeData> _interactionElements;
    OBJECT_FIELDS(PortraitInteractionOverlayStateNode, FrontEndStateNodeBase, Data,
                  _interactionElements)
};

class PresentActionHintStateNode : public FrontEndStateNode {
public:
    std::string Text;
    FTEActionHintSide HintSide{};
    PipIconType IconType{};
    OBJECT_FIELDS(PresentActionHintStateNode, FrontEndStateNodeBase, Text, HintSide, IconType)
};

class PresentAnimatedPointerStateNode : public FrontEndStateNode {
public:
    PresentAnimatedPointerStateNodeData _animatedPointerNodeData;
    OBJECT_FIELDS(PresentAnimatedPointerStateNode, FrontEndStateNodeBase, _animatedPointerNodeData)
};

class PresentComicLabelStateNode : public FrontEndStateNode {
public:
    std::vector<PresentComicLabelNodeData> _comicLabelNodeData;
    OBJECT_FIELDS(PresentComicLabelStateNode, FrontEndStateNodeBase, _comicLabelNodeData)
};

class PresentElementHighlightStateNode : public FrontEndStateNode {
public:
    std::vector<PresentElementHighlightNodeData> _highlightedElements;
    // Only passed on to the client. In the simulation the node becomes active at once in either
    // case.
    bool _waitForElement = false;
    OBJECT_FIELDS(PresentElementHighlightStateNode, FrontEndStateNodeBase, _highlightedElements,
                  _waitForElement)
};

class PresentIconStateNode : public FrontEndStateNode {
public:
    std::vector<PresentIconStateNodeData> _iconLabelNodeData;
    OBJECT_FIELDS(PresentIconStateNode, FrontEndStateNodeBase, _iconLabelNodeData)
};

class PresentLabeledElementStateNode : public FrontEndStateNode {
public:
    std::vector<PresentLabeledElementStateNodeData> _labeledElementNodeData;
    OBJECT_FIELDS(PresentLabeledElementStateNode, FrontEndStateNodeBase, _labeledElementNodeData)
};

// Shows the same pointer data as `PointerInteractionOverlayStateNode`, but without any elements to
// interact with.
class PresentPointerStateNode : public FrontEndStateNode {
public:
    std::vector<PresentPointerStateNodeData> _pointerNodeData;
    OBJECT_FIELDS(PresentPointerStateNode, FrontEndStateNodeBase, _pointerNodeData)
};

class PresentPortraitStateNode : public FrontEndStateNode {
public:
    PresentPortraitStateNodeData Data;
    OBJECT_FIELDS(PresentPortraitStateNode, FrontEndStateNodeBase, Data)
};

/// Ends when the given screen event occurs.
class WaitForScreenEventStateNode : public FrontEndStateNode {
public:
    // Kept as text and not checked here. The node stays active until the client reports that the
    // event has occurred.
    std::string EventType;
    OBJECT_FIELDS(WaitForScreenEventStateNode, FrontEndStateNodeBase, EventType)
};

/// A node for testing tools.
class TestFrontEndStateNode : public FrontEndStateNode {
public:
    std::string Icon;  // the address of a picture
    std::string Color;
    std::string DisplayName;
    OBJECT_FIELDS(TestFrontEndStateNode, FrontEndStateNodeBase, Icon, Color, DisplayName)
};

/// Shows the inputs that the player has to make as a row of pips, and how many are done.
class ShowActionTrackerStateNode : public FrontEndStateNodeOf<ActiveShowActionTrackerComponent> {
public:
    // Inputs rather than fixed fields, because the values change while the tracker is shown. They
    // are read again in every tick in which the node is active.
    InputValuePort NumCurrentPips, Failed;
    std::string PromptLocID;
    std::vector<PipIconType> PipIcons;
    OBJECT_FIELDS(ShowActionTrackerStateNode, FrontEndStateNodeBase, NumCurrentPips, Failed,
                  PromptLocID, PipIcons)

protected:
    // Adds the component by way of the update, so the tracker has its proper values when the
    // `Begin` event is raised, not just from the first update on.
    void OnTryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override {
        OnHandleUpdate(ctx, stateEntity);
    }
    void OnHandleUpdate(ExecutionContext& ctx, EntityRef stateEntity) const override {
        // `Set` serves both to add the component and to replace its values later. An input without
        // a value falls back to 1 pip and not failed, whereas a connected input that gives 0 is
        // stored as 0. `PromptLocID` and `PipIcons` stay in the node, where the client can read
        // them through the event.
        ctx.F.Set(stateEntity, ActiveShowActionTrackerComponent{
                                   .NumCurrentPips = ctx.TryGetEnum32(NumCurrentPips).value_or(1),
                                   .Failed = ctx.TryGetBool(Failed).value_or(false)});
    }
};

class OpenVolumeActionNode : public FrontEndActionNode {
public:
    std::string VolumeID;  // a volume of a campaign
    OBJECT_FIELDS(OpenVolumeActionNode, TrovActionNode, VolumeID)
};

// Needs no parameters, since the class of the node in the `Execute` event already tells the client
// what to do.
class ProgressTutorialActionNode : public FrontEndActionNode {
public:
    OBJECT_FIELDS(ProgressTutorialActionNode, TrovActionNode)
};

class AutoFillHeroesActionNode : public FrontEndActionNode {
public:
    // The field list is empty apart from the base's fields, but the class is still declared with
    // the macro, and content can name it as the "class" of a node.
    OBJECT_FIELDS(AutoFillHeroesActionNode, TrovActionNode)
};

class SendTutorialActionNode : public FrontEndActionNode {
public:
    std::string ActionID;  // a section of the tutorial's current step
    OBJECT_FIELDS(SendTutorialActionNode, TrovActionNode, ActionID)
};

// Changes a setting once. An action node raises no `Cleanup` event, so the change isn't undone
// when the script moves on; a script that wants the former setting back has to request it.
class SetDisabledHomeElementsNode : public FrontEndActionNode {
public:
    DisabledHomeElementsNodeData Options;
    OBJECT_FIELDS(SetDisabledHomeElementsNode, TrovActionNode, Options)
};

// As with `SetDisabledHomeElementsNode`, nothing here reverts the change when the script ends.
class SetHudVisibilityActionNode : public FrontEndActionNode {
public:
    HudVisibilityActionNodeData VisibilityData;
    OBJECT_FIELDS(SetHudVisibilityActionNode, TrovActionNode, VisibilityData)
};

}  // namespace simulation
