/*
 * Shows a map node in two layers, a frame common to all nodes and a content document named by the
 * template key. When the key changes, GridNode empties the overlay, passes the node's state to the
 * frame and fills the overlay anew. The frame then follows that state by itself with the pin and
 * the exit badge.
 */
#include "screens/missions/map/GridNode.h"

#include "toolkit/controls/Documents.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void GridNodeFrame::Bind() {
    auto& here = MustQ<AsyncImage>(*this, "grid-node-frame__here");
    auto& exit = MustQ<AsyncImage>(*this, "grid-node-frame__exit");
    here.SetImageKey("node_here_pin");
    exit.SetImageKey("map_exit_badge");
    RegisterPropertyChangeCallback("IsHere", [this, &here](GridNodeElementData& node) {
        here.EnableClass("here-pin-animate-in", node.IsHere());
        // Ended before the early return too, so the bob stops once the player has left the node.
        _bob.End(true);
        if (!node.IsHere()) return;
        const auto bob = _bob.Begin();
        bob->Loops = -1;
        bob->LoopType = engine::LoopType::BackAndForth;
        bob->Insert(0, MarbolenTween::PosYFromTo(MustQ(*this, "grid-node-frame__pin"), 0, -3, 0.8f,
                                                 engine::Ease::InOutSine));
    });
    RegisterPropertyChangeCallback(
        "IsExit", [&exit](GridNodeElementData& node) { SetVisible(&exit, node.IsExit()); });
}

void GridNode::Bind() {
    auto& overlay = MustQ(*this, "grid-node__content-overlay");
    auto& frame = MustQ<GridNodeFrame>(*this);
    const auto show = [&overlay, &frame](GridNodeData& data) {
        overlay.Clear();
        frame.SetDataSource(data.TemplateData() ? data.TemplateData()->NodeElement() : nullptr);
        // The overlay is already empty here, so an empty key leaves the frame alone.
        if (data.TemplateKey().empty()) return;
        const auto content = UserInterface::Current().Documents().Instantiate(data.TemplateKey());
        if (!content) return;
        content->AddClass("layer");
        VisualElementFromTemplate(content.get())->SetDataSource(data.TemplateData());
        overlay.Add(content);
    };
    // Only the key is watched, so set TemplateData before it.
    RegisterPropertyChangeCallback("TemplateKey", show);
}

}  // namespace ui
