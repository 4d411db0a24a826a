/*
 * Feeds the fight's ticks to the `FrameDataTracker` and holds the overlays and panels of the
 * training layer. Data arrives for each tick through the subscription made in `OnCreate`, while
 * `LateUpdate` decides once per frame whether the layer is shown. `OnEnable` finds the root
 * element, which `AddPanel` and `LateUpdate` need.
 */
#include "devtools/debuglayer/TrainingModeLayer.h"

#include "devtools/framedata/DrawJointsGizmo.h"
#include "devtools/framedata/FrameDataTracker.h"
#include "devtools/framedata/FrameMeterOverlay.h"
#include "devtools/framedata/HitboxOverlay.h"
#include "devtools/framedata/InputDebugOverlay.h"
#include "devtools/panels/DraggablePanel.h"
#include "devtools/panels/LayerNode.h"
#include "engine/device/Log.h"
#include "fight/core/Frames.h"
#include "simulation/session/Runners.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace devtools {

namespace {

engine::Ref<TrainingModeLayer> instance;

/// True while a screen covers the fight, such as the loading screen or the pause menu.
bool IsFightCovered() {
    const auto* const screens = ui::ScreenManager::Instance();
    return screens && (screens->CurrentScreen() || screens->TopOfOverlayStack());
}

}  // namespace

TrainingModeLayer* TrainingModeLayer::Instance() { return instance.Get(); }

TrainingModeLayer& TrainingModeLayer::Create() {
    return CreateLayer<TrainingModeLayer>("TrainingModeLayer", 900);
}

void TrainingModeLayer::OnCreate() {
    _tint.emplace(SceneNode());
    // Update per tick instead of per frame, since a frame can cover several ticks.
    _ticks = simulation::Runners::Instance().Simulated().Subscribe([](const auto& tick) {
        // Other simulations can run at the same time, and their ticks must not be mixed into the
        // fight's data.
        if (tick.Of->Id() != simulation::FIGHT_RUNNER) return;
        try {
            FrameDataTracker::Instance().Update(tick.Of->PredictedFrame());
        } catch (...) {
            // An exception must not end the fight.
            engine::Log::Exception(std::current_exception(), "Frame data");
        }
    });
}

void TrainingModeLayer::OnEnable() {
    instance = this;
    const auto& document = SceneNode().GetComponent<ui::UIDocument>()->Root();
    _root = &ui::MustQ(*document, "training-mode-layer");
    _root->Add(std::make_shared<InputDebugOverlay>());
    _root->Add(std::make_shared<HitboxOverlay>());
    _root->Add(std::make_shared<DrawJointsGizmo>());
    _root->Add(std::make_shared<FrameMeterOverlay>());
    _isShown = false;
}

void TrainingModeLayer::AddPanel(std::shared_ptr<DebugLayerPanel> panel, toolkit::Vector2 place) {
    if (auto* const earlier = _root->Q<DraggablePanel>(panel->Name())) {
        earlier->RemoveFromHierarchy();
    }
    // The frame takes over the panel's name, by which a later call finds and replaces it. It must
    // be created before the panel is moved from.
    const auto frame = std::make_shared<DraggablePanel>(panel->Name(), place);
    frame->Add(std::move(panel));
    _root->Add(frame);
}

void TrainingModeLayer::OnDisable() { _root = nullptr; }

void TrainingModeLayer::LateUpdate() {
    _shield.Hold(*_root);
    const simulation::Session* const fight = fight::LattixUtils::GetLattixGame();
    FrameDataTracker& tracker = FrameDataTracker::Instance();
    // Without a fight there are no ticks to update the tracker, so it is told here; otherwise
    // `IsActive` could still reflect the last fight.
    if (!fight) tracker.Update(nullptr);
    _tint->Update();
    _isShown = tracker.IsActive();
    // A covered fight hides the elements but leaves `_isShown` as it is, so `IsVisible` stays true
    // under a pause menu.
    _root->EnableClass("hidden", !_isShown || IsFightCovered());
}

}  // namespace devtools
