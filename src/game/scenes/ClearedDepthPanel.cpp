/*
 * Makes the first started panel reachable through a static reference, and reads or switches the
 * enabled state of the document on its node.
 */
#include "game/scenes/ClearedDepthPanel.h"

#include "engine/core/Node.h"
#include "engine/device/Log.h"
#include "ui/foundation/UIDocument.h"

namespace game {
namespace {

engine::Ref<ClearedDepthPanel> instance;

}  // namespace

ClearedDepthPanel* ClearedDepthPanel::Instance() { return instance.Get(); }

void ClearedDepthPanel::OnStart() {
    // The first panel keeps its place, and a later one is only logged.
    if (instance) return engine::Log::Error("Error: Creating multiple ClearedDepthPanels.");
    instance = this;
}

bool ClearedDepthPanel::Active() const {
    const auto* document = SceneNode().GetComponent<ui::UIDocument>();
    // Without a document the panel counts as inactive.
    return document && document->Enabled();
}

void ClearedDepthPanel::SetActive(bool active) {
    if (auto* document = SceneNode().GetComponent<ui::UIDocument>()) document->SetEnabled(active);
}

}  // namespace game
