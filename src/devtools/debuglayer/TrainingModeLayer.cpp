#include "devtools/debuglayer/TrainingModeLayer.h"

#include "engine/core/World.h"
#include "fight/session/Frames.h"
#include "simulation/model/RuntimeConfig.h"
#include "simulation/session/Session.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace devtools {

namespace {

engine::Ref<TrainingModeLayer> instance;

bool IsTraining(const simulation::Session* fight) {
    const simulation::Frame* const f = fight ? fight->PredictedFrame() : nullptr;
    return f && f->Context().RuntimeConfig<simulation::RuntimeConfig>().IsTraining;
}

}  // namespace

TrainingModeLayer* TrainingModeLayer::Instance() { return instance.Get(); }

TrainingModeLayer& TrainingModeLayer::Create() {
    engine::Node& node = engine::Node::Create("TrainingModeLayer");
    engine::World::Current().KeepAcrossLoads(node);
    node.SetActive(false);
    auto& document = node.AddComponent<ui::UIDocument>();
    document.Layout = "TrainingModeLayer";
    document.PanelSettings.Name = "TrainingModeLayer";
    document.PanelSettings.SortOrder = 900;
    auto& layer = node.AddComponent<TrainingModeLayer>();
    node.SetActive(true);
    return layer;
}

void TrainingModeLayer::OnEnable() {
    instance = this;
    const auto& document = SceneNode().GetComponent<ui::UIDocument>()->Root();
    _root = &ui::MustQ(*document, "training-mode-layer");
    _isShown = false;
}

void TrainingModeLayer::OnDisable() { _root = nullptr; }

void TrainingModeLayer::LateUpdate() {
    const bool isTraining = IsTraining(fight::LattixUtils::GetLattixGame());
    if (std::exchange(_isShown, isTraining) == isTraining) return;
    _root->EnableClass("hidden", !isTraining);
}

}  // namespace devtools
