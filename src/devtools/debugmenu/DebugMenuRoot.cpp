/*
 * Shows and hides the debug menu, and toggles it when four fingers touch the screen. `Create` puts
 * the menu and its activator on the same node, and the activator reaches the menu through the
 * static instance. `OnEnable` looks up the elements that `Container` and `SetShow` use, so it has
 * to run before them.
 */
#include "devtools/debugmenu/DebugMenuRoot.h"

#include "devtools/panels/LayerNode.h"
#include "engine/core/World.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace devtools {

namespace {

engine::Ref<DebugMenuRoot> instance;

}  // namespace

DebugMenuRoot* DebugMenuRoot::Instance() { return instance.Get(); }

DebugMenuRoot& DebugMenuRoot::Create() {
    auto& root = CreateLayer<DebugMenuRoot>("DebugMenu", 1000);
    root.SceneNode().AddComponent<DebugMenuActivator>();
    return root;
}

void DebugMenuRoot::OnEnable() {
    instance = this;
    const auto& document = SceneNode().GetComponent<ui::UIDocument>()->Root();
    _rootContainer = &ui::MustQ(*document, "container");
    _panelsContainer = &ui::MustQ<toolkit::ScrollView>(*document, "panels-with-scroll");
    _isShown = false;
}

toolkit::Element& DebugMenuRoot::Container() { return *_panelsContainer; }

void DebugMenuRoot::SetShow(bool show) {
    _isShown = show;
    _rootContainer->EnableClass("hidden", !show);
}

void DebugMenuActivator::OnEnable() {
    constexpr size_t Fingers = 4;
    auto& input = engine::World::Current().Input;
    _subscriptions.Add(input.FingerDown().Subscribe([&input](const engine::Finger&) {
        auto* const menu = DebugMenuRoot::Instance();
        // The event has to bring the number of fingers to exactly four, so a fifth finger doesn't
        // toggle the menu again.
        if (!menu || input.Fingers().size() != Fingers) return;
        menu->ToggleDebugMenu();
        // Cancel the touches, so that the elements below don't react to them.
        for (engine::Finger finger : input.Fingers()) {
            // `finger` is a copy, so the change takes effect only by pushing it as new input.
            finger.Phase = engine::TouchPhase::Canceled;
            input.Push(finger);
        }
    }));
}

// Without this, enabling the component again would add a second subscription, and one touch would
// toggle the menu twice.
void DebugMenuActivator::OnDisable() { _subscriptions.Clear(); }

}  // namespace devtools
