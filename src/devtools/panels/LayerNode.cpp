/*
 * Prepares the inactive, persistent node on which `CreateLayer` assembles a layer.
 */
#include "devtools/panels/LayerNode.h"

#include "engine/core/World.h"
#include "ui/foundation/UIDocument.h"

namespace devtools {

engine::Node& MakeLayerNode(const std::string& document, float sortOrder) {
    engine::Node& node = engine::Node::Create(document);
    engine::World::Current().KeepAcrossLoads(node);
    // Inactive before the document is added, so that nothing runs until `CreateLayer` has
    // finished.
    node.SetActive(false);
    auto& shown = node.AddComponent<ui::UIDocument>();
    shown.Layout = shown.PanelSettings.Name = document;
    shown.PanelSettings.SortOrder = sortOrder;
    return node;
}

}  // namespace devtools
