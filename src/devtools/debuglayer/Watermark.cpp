/*
 * Creates or destroys a node below the fight's node whose document shows the version of the app.
 * The static reference keeps the node between calls; if it is empty, a new node is created,
 * provided that there is a fight.
 */
#include "devtools/debuglayer/Watermark.h"

#include "engine/core/World.h"
#include "fight/visuals/GameBehaviour.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace devtools {

void ToggleWatermark() {
    static engine::Ref<engine::Node> shown;
    if (shown) {
        engine::DestroyNow(*shown);
        return;
    }
    const auto* const fight = fight::GameBehaviour::Instance();
    if (!fight) return;
    shown = &engine::Node::Create("Watermark", &fight->SceneNode());
    // The node stays inactive until its document is set up, so that activating it uses the final
    // layout and order. The version is written last, since it needs the document's root.
    shown->SetActive(false);
    auto& document = shown->AddComponent<ui::UIDocument>();
    document.Layout = document.PanelSettings.Name = "Watermark";
    document.PanelSettings.SortOrder = 850;
    shown->SetActive(true);
    ui::WriteText(*document.Root(), "version",
                  ui::GameUIManager::Instance().Store.State()->AppVersion);
}

}  // namespace devtools
