/*
 * Provides the default behavior of HUD sections and aligns the documents at the four screen edges.
 * Sections hide and show their elements through the class "hidden". An edge component looks up the
 * document on its own node when it is enabled and passes the root to its `Align`.
 */
#include "ui/foundation/elements/HudSection.h"

#include <algorithm>

#include "engine/core/Node.h"
#include "engine/device/Log.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void HudSection::StopTransition() {
    if (Tween) Tween->Complete();
}

void HudSection::OnTransitionComplete() {
    // The callback is cleared before it is called, so it can store a new one for the next
    // transition, and a second completion doesn't call it again.
    if (const Done done = std::exchange(TransitionCompleteCallback, nullptr)) done(*this);
}

void HudSection::Show(bool) {
    engine::Log::Information(Name() + " hud section has not implemented Show.");
}

void HudSection::Hide(bool) {
    engine::Log::Information(Name() + " hud section has not implemented Hide.");
}

void HudSection::ToggleHudElement(bool visible, const std::string& names) {
    for (toolkit::Element* element : GetElementsByName(*this, names)) {
        element->EnableClass("hidden", !visible);
    }
}

void HudSection::ToggleAllElementsExcept(bool visible, const std::vector<std::string>& names) {
    for (toolkit::Element* element : All({}, "tutorial-disable")) {
        // Elements whose names are listed keep their current state; they aren't switched the other
        // way. An empty list affects all elements of the class.
        if (std::find(names.begin(), names.end(), element->Name()) == names.end()) {
            element->EnableClass("hidden", !visible);
        }
    }
}

void HudEdge::OnEnable() {
    const auto* document = SceneNode().GetComponent<UIDocument>();
    // Without a document, or before it has a root, nothing is aligned.
    if (document && document->Root()) Align(*document->Root());
}

void HudTop::Align(toolkit::Element& root) { root.AddClass("justify-start"); }
void HudLeft::Align(toolkit::Element& root) { root.AddClass("justify-start"); }
void HudRight::Align(toolkit::Element& root) { root.AddClass("justify-end"); }

void HudBottom::Align(toolkit::Element& root) {
    root.AddClass("justify-end");
    // The classes for growing and alignment are taken from the container, so that the alignment of
    // the root decides its place.
    if (toolkit::Element* container = root.Q("container")) {
        container->RemoveClass("flex-grow");
        container->RemoveClass("justify-end");
    }
    if (toolkit::Element* menu = root.Q("command-menu")) {
        menu->InlineStyle().SetVisibility(toolkit::Visibility::Hidden);
    }
}

}  // namespace ui
