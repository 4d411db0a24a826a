/*
 * Turns the nodes of a tutorial script into live objects that show overlays, restrict touches or
 * watch the interface. MakeFEStateNode finds the factory for a node's class in one table, and the
 * factory builds the object from the node's data. After that, OnUpdateNode polls for changes while
 * subscriptions deliver screen changes and messages. Results go back to the script through
 * Advance, which ends the state, or Nudge, which reports an outcome while the state goes on.
 * Several objects keep references to the node, so it must outlive them. Elements on screen have an
 * owner that removes them with the object.
 */
#include "game/tutorials/FEScriptNodes.h"

#include <algorithm>

#include "missions/state/MissionManager.h"
#include "platform/core/Root.h"
#include "screens/fte/FTEGameplayPips.h"
#include "screens/fte/FTEOverlayHelpers.h"
#include "simulation/core/Frame.h"
#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/frontend/FrontEndNodes.h"
#include "simulation/session/Session.h"
#include "toolkit/core/Element.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

using namespace simulation;
using namespace ui::FTEOverlayHelpers;
using Place = ScriptInstance;
using NodePtr = std::unique_ptr<FEScriptStateNode>;

/// Owns an element on top of the screens and removes it when destroyed.
template <class T>
class Shown {
public:
    Shown() = default;
    explicit Shown(std::shared_ptr<T> element) : _element(std::move(element)) {}
    Shown(Shown&&) = default;
    // Removes the present element before taking over the other, so assigning an empty value hides
    // what is shown. Declaring the move operations also rules out copies, so no second owner can
    // remove the same element.
    Shown& operator=(Shown&& other) noexcept {
        Remove();
        _element = std::move(other._element);
        return *this;
    }
    ~Shown() { Remove(); }

    explicit operator bool() const { return _element != nullptr; }
    T* Get() const { return _element.get(); }

private:
    void Remove() {
        // The member is emptied before the element is removed, so a repeated call finds nothing to
        // do. A moved-from object is empty too, and its destructor leaves the element alone.
        const auto element = std::exchange(_element, nullptr);
        if (!element) return;
        // The overlay class has its own way to take its elements away, while others are detached
        // from their parent. The choice is made at compile time, so a type needs just the function
        // for its own branch.
        if constexpr (std::is_same_v<T, ui::FTEElementsOverlay>) {
            element->RemoveElements();
        } else {
            element->RemoveFromHierarchy();
        }
    }
    std::shared_ptr<T> _element;
};
using ShownOverlay = Shown<ui::FTEElementsOverlay>;
using Build = std::function<OverlayPtr()>;

/// An instance of a layout document, shown during a fight. It is hidden while a dialog is open, for
/// example the pause menu, because it would cover the dialog, and once the player leaves the fight.
class FightHint {
public:
    // Without an element or a screen manager there is no subscription. A hint that could be shown
    // then stays visible for as long as this object lives.
    explicit FightHint(const char* document) : _shown(ShowInLayer(document)) {
        const auto* const screens = ui::ScreenManager::Instance();
        if (!_shown || !screens) return;
        // The callback holds the address of this object, so the object must stay where it is. The
        // constant `_shown` ensures this, because it can be neither copied nor moved.
        _dialogs = screens->ScreenState().Subscribe([this, screens](const auto&) {
            // An empty game state is taken as the sign that the player is leaving the fight.
            const bool isLeaving = ui::GameUIManager::Instance().Store.State()->GameState.empty();
            ui::SetVisible(_shown.Get(), !isLeaving && !screens->TopOfOverlayStackInternal());
        });
    }

    /// Null if the document couldn't be shown.
    toolkit::Element* Get() const { return _shown.Get(); }

private:
    const Shown<toolkit::Element> _shown;
    // Declared after `_shown` so that it is destroyed first, before the element that its callback
    // uses.
    base::Subscription _dialogs;
};

/// Shows an overlay until the script ends the state.
class Presentation final : public FEScriptStateNode {
public:
    // The overlay is built right away. If that yields nothing, `waits` makes each update try
    // again, and `endsWithout` ends the state at once, but not while waiting. With both false, the
    // state stays open with nothing to see until the script ends it.
    Presentation(const Place& place, Build build, bool waits, bool endsWithout)
        : FEScriptStateNode(place), _build(std::move(build)), _overlay(_build()), _waits(waits) {
        if (!_overlay && endsWithout && !waits) Advance();
    }

private:
    void OnUpdateNode() override {
        if (_waits && !_overlay) _overlay = ShownOverlay(_build());
    }

    // Must be declared before `_overlay`, whose initializer already calls it.
    const Build _build;
    ShownOverlay _overlay;
    const bool _waits;
};

/// Restricts touches to some elements until the player touches one of them.
class Interaction final : public FEScriptStateNode {
public:
    // What an interaction shows and how it can end. Each ending has its own outcome number, and
    // those left out are 0.
    struct Settings {
        std::vector<ElementInteractionOverlayNodeData> Elements;
        Build Decoration = {};
        int OnInteract = 0;
        /// Time for the elements to appear. If it is 0 and there are no elements, the script
        /// continues immediately.
        float SecondsToAppear = 0;
        float Timeout = 0;
        int OnTimeout = 0;
        /// The state also ends if the player leaves by way of this screen; empty for none.
        std::string SafetyScreen = {};
        int SafetyState = 0, OnSafetyScreen = 0;
    };

    Interaction(const Place& place, Settings settings)
        : FEScriptStateNode(place), _settings(std::move(settings)) {
        // The first attempt is made here, because the decisions below depend on whether the
        // touchable elements were found.
        OnUpdateNode();
        // Nothing can be touched and there is nothing to wait for, so the script goes on as if the
        // player had interacted. With elements listed and 10 seconds for them to appear, the state
        // stays open instead and each update looks again.
        if (!_gate && (_settings.SecondsToAppear <= 0 || _settings.Elements.empty())) {
            Advance(_settings.OnInteract);
            return;
        }
        if (!_settings.SafetyScreen.empty()) {
            // A state number that isn't positive means that none was set, and the end then comes
            // when the screen starts to leave.
            const auto state = _settings.SafetyState > 0
                                   ? static_cast<ui::ScreenStates>(_settings.SafetyState)
                                   : ui::ScreenStates::TransitionOut;
            WatchScreens(false, [this, state](const std::string& id, ui::ScreenStates now) {
                if (id == _settings.SafetyScreen && now == state) {
                    Advance(_settings.OnSafetyScreen);
                }
            });
        }
        // The timer limits either the player's reaction or the search for the elements, depending
        // on whether they were found at once. It isn't started anew when they are found later.
        StartTimeout(_gate ? _settings.Timeout : _settings.SecondsToAppear);
    }

private:
    void OnUpdateNode() override {
        // The decoration is tried on each update until it exists, independently of the touchable
        // elements, so one can appear before the other.
        if (!_decoration && _settings.Decoration)
            _decoration = ShownOverlay(_settings.Decoration());
        // Once built, the restriction is kept, so its elements aren't looked up again.
        if (_gate) return;
        _gate = Shown<ui::TargetElementOverlay>(
            BuildInteractionOverlay(_settings.Elements, [this] { Advance(_settings.OnInteract); }));
    }
    void OnTimeoutElapsed() override {
        // If the elements appear after 3 of 10 seconds and `Timeout` is 0, the timer still fires
        // at 10 seconds but is ignored, and the player can take any time. If they never appeared,
        // the state ends here with `OnTimeout`.
        if (!_gate || _settings.Timeout > 0) Advance(_settings.OnTimeout);
    }

    const Settings _settings;
    ShownOverlay _decoration;
    Shown<ui::TargetElementOverlay> _gate;
};

/// Shows the state's subgraph while a condition is true, and reports `onLost` each time it becomes
/// false.
class Beacon final : public FEScriptStateNode {
public:
    Beacon(const Place& place, std::function<bool()> isSo, int onLost)
        : FEScriptStateNode(place), _isSo(std::move(isSo)), _onLost(onLost) {}

    bool Pause() override { return true; }

private:
    void OnUpdateNode() override {
        const bool isSo = _isSo();
        // Stores the new value and goes on only if it differs from the old one. For false, true,
        // true, false, the subgraph is shown at the second update and hidden and reported at the
        // fourth. A condition that is false from the start reports nothing.
        if (std::exchange(_isShown, isSo) == isSo) return;
        if (isSo) return ShowSubgraph();
        HideSubgraph();
        Nudge(_onLost);
    }

    const std::function<bool()> _isSo;
    const int _onLost;
    bool _isShown = false;
};

/// Shows the state's subgraph and highlights while the player is on a certain screen.
class ScreenBeacon final : public FEScriptStateNode {
public:
    ScreenBeacon(const Place& place, const ScreenBeaconStateNode& node)
        : FEScriptStateNode(place), _node(node) {
        WatchScreens(true, [this](const std::string& id, ui::ScreenStates state) {
            // A number that isn't positive stands for the default, the moment at which the screen
            // is fully shown.
            const auto advance = _node._advanceScreenState > 0
                                     ? static_cast<ui::ScreenStates>(_node._advanceScreenState)
                                     : ui::ScreenStates::ShowingScreen;
            // The check for an empty id keeps a node without a screen to advance on from matching
            // an event without an id.
            const bool isOver = !id.empty() && id == _node._advanceScreenId && state == advance;
            if (isOver) {
                // The end takes precedence: even if the same event is about the beacon's own
                // screen, the beacon counts as off.
                _isOnScreen = false;
            } else if (state == ui::ScreenStates::ShowingScreen) {
                // Any other screen that is shown switches the beacon off too, even if no event
                // told of the first one leaving.
                _isOnScreen = id == _node._screenId;
            } else if (state == ui::ScreenStates::TransitionOut && id == _node._screenId) {
                _isOnScreen = false;
            }
            // Applies the change now and not at the next update. If the state is over, the
            // subgraph is hidden and the loss reported before Advance ends the state.
            OnUpdateNode();
            if (isOver) Advance();
        });
    }

    bool Pause() override {
        // `_isShown` stays as it is. If the beacon is still on at the next update, the highlights
        // are built again without showing the subgraph a second time.
        _highlights = {};
        return true;
    }

private:
    void OnUpdateNode() override {
        const bool isShown = _isOnScreen && !IsGameplayActive();
        // This comes before the test for a change, so highlights whose elements aren't there yet
        // are tried again on each update.
        if (isShown && !_highlights) {
            _highlights = ShownOverlay(BuildHighlightOverlay(_node._highlightedElements));
        }
        if (std::exchange(_isShown, isShown) == isShown) return;
        if (isShown) return ShowSubgraph();
        _highlights = {};
        HideSubgraph();
        Nudge(ScreenBeaconStateNode::Outcome_ScreenLeft);
    }

    // Refers to the script's own data, which the screen callback and the highlights read for as
    // long as the state lasts.
    const ScreenBeaconStateNode& _node;
    bool _isOnScreen = false, _isShown = false;
    ShownOverlay _highlights;
};

/// Shows the state's subgraph while the player is on none of the listed screens and no overlay is
/// open.
class InverseScreenBeacon final : public FEScriptStateNode {
public:
    InverseScreenBeacon(const Place& place, const InverseScreenBeaconStateNode& node)
        : FEScriptStateNode(place) {
        WatchScreens(false, [this, &node](const std::string& id, ui::ScreenStates state) {
            const bool isListed = std::ranges::find(node._screenIds, id) != node._screenIds.end();
            // An unlisted screen counts once it is fully shown, but a listed one counts from the
            // start of its transition. The subgraph is therefore gone before a listed screen has
            // finished appearing.
            if (state == ui::ScreenStates::ShowingScreen) _isElsewhere = !isListed;
            if (state == ui::ScreenStates::TransitionIn && isListed) _isElsewhere = false;
        });
    }

    bool Pause() override { return true; }

private:
    void OnUpdateNode() override {
        const auto* const screens = ui::ScreenManager::Instance();
        // The processing dialog is left out, so the subgraph doesn't vanish while nothing but that
        // dialog is open.
        const bool isCovered =
            screens && !screens->TopOfOverlayStackIDIgnoring({"ProcessingModal"}).empty();
        const bool isShown = _isElsewhere && !isCovered && !IsGameplayActive();
        if (std::exchange(_isShown, isShown) == isShown) return;
        if (isShown) return ShowSubgraph();
        HideSubgraph();
        Nudge(InverseScreenBeaconStateNode::Outcome_ListedScreen);
    }

    // Both begin as false, so nothing is shown until an event tells of an unlisted screen.
    bool _isElsewhere = false, _isShown = false;
};

// Ends when the interface sends a message whose type, written as text, equals the one named in the
// script. Other messages have no effect, and there is no time limit here.
class ScreenEvent final : public FEScriptStateNode {
public:
    ScreenEvent(const Place& place, const WaitForScreenEventStateNode& node)
        : FEScriptStateNode(place),
          _event(ui::GameUIManager::OnUIMessage<ui::TrovFteEventMessage>().Subscribe(
              [this, &node](const ui::TrovFteEventMessage& message) {
                  if (base::TextOf(message.Type) == node.EventType) Advance();
              })) {}

    bool Pause() override { return true; }

private:
    const base::Subscription _event;
};

/// Shows the player's progress with the actions that the script counts.
class ActionTracker final : public FEScriptStateNode {
public:
    ActionTracker(const Place& place, const ShowActionTrackerStateNode& node)
        : FEScriptStateNode(place), _shown("FTEGameplayPipCounter") {
        _counter = _shown.Get() ? _shown.Get()->Q<ui::FTEGameplayPipCounter>() : nullptr;
        // Without the counter the state still exists but shows nothing, and its updates return
        // early. The script ends it as usual.
        if (!_counter) return;
        _counter->Setup(node.PipIcons, ui::FTELocalization::LocalizeDynamicText(node.PromptLocID));
    }

private:
    void OnUpdateNode() override {
        // The numbers come from the simulation's predicted frame. The component may be missing
        // there, and the counter then keeps its last display.
        const Frame* const frame = State().Session->PredictedFrame();
        const auto* const now =
            frame ? frame->TryGet<ActiveShowActionTrackerComponent>(State().Entity) : nullptr;
        if (!_counter || !now) return;
        // With `NumCurrentPips` at 3, the counter gets 2 and false, or 3 and true after a failure.
        // A count of 0 without a failure gives -1.
        const std::pair next(now->Failed ? now->NumCurrentPips : now->NumCurrentPips - 1,
                             static_cast<bool>(now->Failed));
        // The counter is updated only when the pair changes. `_last` is empty at first, so the
        // first pair always gets through, even if it is 0 and false.
        if (next == _last) return;
        _last = next;
        _counter->UpdateCounter(next.first, next.second);
    }

    const FightHint _shown;
    // Points into the document that `_shown` owns, so it is valid as long as that member is.
    ui::FTEGameplayPipCounter* _counter = nullptr;
    std::optional<std::pair<int, bool>> _last;
};

// Shows a text with an icon at the left or right during a fight. The content is set once in the
// constructor, and the class never ends the state itself, so that is up to the script.
class ActionHint final : public FEScriptStateNode {
public:
    ActionHint(const Place& place, const PresentActionHintStateNode& node)
        : FEScriptStateNode(place), _shown("FTEGameplayPipHint") {
        auto* const hint = _shown.Get() ? _shown.Get()->Q<ui::FTEGameplayPipHint>() : nullptr;
        if (!hint) return;
        const bool isLeft = node.HintSide == FTEActionHintSide::Left;
        hint->InlineStyle().SetAlignSelf(isLeft ? toolkit::Align::FlexStart
                                                : toolkit::Align::FlexEnd);
        hint->SetData(ui::FTELocalization::LocalizeDynamicText(node.Text), node.IconType);
    }

private:
    const FightHint _shown;
};

/// For testing tools: ends after ten ticks.
class TestNode final : public FEScriptStateNode {
public:
    TestNode(const Place& place, const TestFrontEndStateNode&) : FEScriptStateNode(place) {}

private:
    void OnUpdateNode() override {
        // The comparison is for equality, so Advance is called once even if further updates
        // follow.
        if (++_count == 10) Advance();
    }
    int _count = 0;
};

// One matching element with a valid layout is enough. If no element has the name, the result is
// false, the same as for elements that aren't laid out.
bool IsDisplayed(const ElementDisplayBeaconStateNode& node) {
    return std::ranges::any_of(Find(node._visualElementName),
                               [](const auto& element) { return ui::HasValidLayout(*element); });
}

bool IsSo(const MissionNodeBeaconStateNode& node) {
    using missions::MapElementComplete;
    const auto* const manager = ui::GameUIManager::ManagerOfType<missions::MissionManager>();
    const auto map = manager ? manager->GetMission(node._missionId)->Map() : nullptr;
    const auto place = map ? map->GetNode(node._nodeId) : nullptr;
    // Without a manager, a map or the place, the answer is false for every required state, even
    // for Incomplete and Unlocked. A beacon therefore stays off until the map is there.
    if (!place) return false;
    const MapElementComplete complete = place->Complete();
    // A place completed in an earlier run counts just like one completed now.
    const bool isCompleted = complete == MapElementComplete::Completed ||
                             complete == MapElementComplete::PreviouslyCompleted;
    switch (node._requiredState) {
        case MissionNodeBeaconState::Incomplete:
            return !isCompleted;
        case MissionNodeBeaconState::Completed:
            return isCompleted;
        case MissionNodeBeaconState::Choosable:
            return place->Reachability() == missions::MapElementReachability::Choosable;
        case MissionNodeBeaconState::Here:
            return place->IsHere();
        case MissionNodeBeaconState::Locked:
            return place->IsLocked();
        case MissionNodeBeaconState::Unlocked:
            return !place->IsLocked();
    }
    // Reached if the script's data hold a value outside the listed states; the beacon then stays
    // off.
    return false;
}

using MakeNode = std::function<NodePtr(const TrovNode&, const Place&)>;
using Row = std::pair<const base::TypeInfo*, MakeNode>;

/// Adds a node that only shows an overlay built from its data.
template <class T, class Data>
Row Shows(Data T::*data, OverlayPtr (*build)(const Data&)) {
    return {base::TypeOf<T>, [=](const TrovNode& node, const Place& place) {
                // A reference into the node, not a copy. The builder below keeps it for the life
                // of the state.
                const Data& look = static_cast<const T&>(node).*data;
                // Neither waits nor ends by itself: if the overlay can't be built, the state
                // remains until the script ends it.
                return std::make_unique<Presentation>(
                    place, [build, &look] { return build(look); }, false, false);
            }};
}
// Adds a node that restricts touches. The settings are made once, when the state starts: the list
// of elements is copied into them, while the decorations refer back to the node and are built
// later.
template <class T>
Row Interacts(Interaction::Settings (*settings)(const T&)) {
    return {base::TypeOf<T>, [=](const TrovNode& node, const Place& place) {
                return std::make_unique<Interaction>(place, settings(static_cast<const T&>(node)));
            }};
}
/// Adds a node that is handled by the class `C`.
template <class C, class T>
Row Is() {
    return {base::TypeOf<T>, [](const TrovNode& node, const Place& place) {
                return std::make_unique<C>(place, static_cast<const T&>(node));
            }};
}
// Adds a node that follows a condition. The function is called on every update with the node's
// data, so it must read the present state of the interface or mission and should be cheap.
template <class T>
Row Watches(bool (*isSo)(const T&), int onLost) {
    return {base::TypeOf<T>, [=](const TrovNode& node, const Place& place) {
                return std::make_unique<Beacon>(
                    place, [isSo, &node] { return isSo(static_cast<const T&>(node)); }, onLost);
            }};
}

const std::vector<Row>& StateNodes() {
    using Settings = Interaction::Settings;
    // Has to be a compile-time constant. The lambdas for interactions capture nothing, so that
    // they convert to function pointers, and could not read an ordinary local variable.
    constexpr float secondsToAppear = 10;
    // Built on the first call and then shared by all lookups. If a class were listed twice, the
    // first row would be used.
    static const std::vector<Row> rows = {
        {base::TypeOf<PresentElementHighlightStateNode>,
         [](const TrovNode& node, const Place& place) {
             const auto& look = static_cast<const PresentElementHighlightStateNode&>(node);
             // The script chooses between waiting for the elements and going on at once without
             // them, because ending is allowed here if nothing can be highlighted.
             return std::make_unique<Presentation>(
                 place, [&look] { return BuildHighlightOverlay(look._highlightedElements); },
                 look._waitForElement, true);
         }},
        Shows(&PresentPointerStateNode::_pointerNodeData, BuildPointerOverlay),
        Shows(&PresentAnimatedPointerStateNode::_animatedPointerNodeData,
              BuildAnimatedPointerOverlay),
        Shows(&PresentPortraitStateNode::Data, BuildPortraitOverlay),
        Shows(&PresentLabeledElementStateNode::_labeledElementNodeData, BuildLabeledElementOverlay),
        Shows(&PresentComicLabelStateNode::_comicLabelNodeData, BuildComicLabelOverlay),
        Shows(&PresentIconStateNode::_iconLabelNodeData, BuildIconOverlay),
        Interacts<ElementInteractionOverlayStateNode>(
            [](const auto& node) { return Settings{.Elements = node._highlightedElements}; }),
        Interacts<GuardedInteractionStateNode>([](const auto& node) {
            using Node = GuardedInteractionStateNode;
            // The three endings lead to different outcomes. No time to appear is given, so if the
            // elements can't be found at the start, the state ends at once with Outcome_Interact.
            return Settings{.Elements = node._interactionElements,
                            .OnInteract = Node::Outcome_Interact,
                            .Timeout = node._timeoutSeconds,
                            .OnTimeout = Node::Outcome_Timeout,
                            .SafetyScreen = node._safetyScreenId,
                            .SafetyState = node._safetyScreenState,
                            .OnSafetyScreen = Node::Outcome_SafetyScreen};
        }),
        Interacts<HighlightInteractionOverlayStateNode>([](const auto& node) {
            // The one interaction here that gives its elements time to appear. After 10 seconds
            // without them, the script continues with the default outcome 0.
            return Settings{
                .Elements = node._interactionElements,
                .Decoration = [&node] { return BuildHighlightOverlay(node._highlightedElements); },
                .SecondsToAppear = secondsToAppear};
        }),
        Interacts<PointerInteractionOverlayStateNode>([](const auto& node) {
            return Settings{.Elements = node._interactionElements, .Decoration = [&node] {
                                return BuildPointerOverlay(node._pointerNodeData);
                            }};
        }),
        Interacts<PortraitInteractionOverlayStateNode>([](const auto& node) {
            return Settings{.Elements = node._interactionElements,
                            .Decoration = [&node] { return BuildPortraitOverlay(node.Data); }};
        }),
        Watches<ElementDisplayBeaconStateNode>(
            [](const auto& node) {
                // If the script asks for anything but Flex, the condition is true while the
                // element isn't displayed, and that includes an element that doesn't exist.
                return IsDisplayed(node) == (node._requiredDisplay == FEDisplayState::Flex);
            },
            ElementDisplayBeaconStateNode::Outcome_DisplayLost),
        Watches<MissionNodeBeaconStateNode>(IsSo, MissionNodeBeaconStateNode::Outcome_StateLost),
        Is<ScreenBeacon, ScreenBeaconStateNode>(),
        Is<InverseScreenBeacon, InverseScreenBeaconStateNode>(),
        Is<ScreenEvent, WaitForScreenEventStateNode>(),
        Is<ActionTracker, ShowActionTrackerStateNode>(),
        Is<ActionHint, PresentActionHintStateNode>(),
        Is<TestNode, TestFrontEndStateNode>(),
    };
    return rows;
}

}  // namespace

// Creates the object for a script node, or returns null if the node's class has no row in the
// table.
std::unique_ptr<FEScriptStateNode> MakeFEStateNode(const TrovNode& node,
                                                   const ScriptInstance& state) {
    const auto& rows = StateNodes();
    // Class descriptions are compared by address, so the class must match exactly and a subclass
    // of a listed node isn't found. The casts in the factories rely on this match.
    const auto row = std::ranges::find(rows, &node.Class(), &Row::first);
    return row == rows.end() ? nullptr : row->second(node, state);
}

}  // namespace game
