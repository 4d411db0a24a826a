/*
 * Turns a node's state into classes and a looping glow on the content element, in methods that can
 * be called again after each change of that state.
 */
#include "screens/missions/map/GridNodeBase.h"

#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void GridNodeSigns::BindSigns() {
    MustQ<AsyncImage>(*this, "grid-node__here").SetImageKey("node_here_pin");
    MustQ<AsyncImage>(*this, "grid-node__exit").SetImageKey("map_exit_badge");
}

void GridNodeSigns::ShowSigns(const GridNodeElementData& node) {
    EnableClass("grid-node--is-here", node.IsHere());
    EnableClass("grid-node--is-exit", node.IsExit());

    const bool isNext = node.Reachability() == MapElementReachability::Choosable;
    Element* const glow = Q({}, "map-node__glow");
    // Compared with the running animation, so that further changes to a node that stays choosable
    // don't restart the glow halfway.
    if (!glow || isNext == _glow.IsPlaying()) return;
    _glow.End();
    if (!isNext) return;
    const auto breath = _glow.Begin();
    breath->Loops = -1;
    breath->LoopType = engine::LoopType::BackAndForth;
    breath->Insert(0,
                   MarbolenTween::ScaleFromTo(*glow, 1.2f, 0.9f, 1.05f, engine::Ease::InOutSine));
}

void GridNodeSigns::ShowReachability(const std::string& prefix,
                                     MapElementReachability reachability) {
    // Each of the three classes is either set or cleared: Reachable leaves only the one ending in
    // "reachable", whichever was there before.
    for (const auto& [value, name] : {std::pair(MapElementReachability::Unreachable, "unreachable"),
                                      {MapElementReachability::Reachable, "reachable"},
                                      {MapElementReachability::Choosable, "choosable"}}) {
        EnableClass(prefix + name, value == reachability);
    }
}

}  // namespace ui
