#include "screens/missions/map/GridNodeBase.h"

#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void BindNodeSigns(toolkit::Element& content) {
    MustQ<AsyncImage>(content, "grid-node__here").SetImageKey("node_here_pin");
    MustQ<AsyncImage>(content, "grid-node__exit").SetImageKey("map_exit_badge");
}

void ShowNodeSigns(toolkit::Element& content, const GridNodeElementData& node) {
    content.EnableClass("grid-node--is-here", node.IsHere());
    content.EnableClass("grid-node--is-exit", node.IsExit());
}

void ShowReachability(toolkit::Element& content, const std::string& prefix,
                      MapElementReachability reachability) {
    for (const auto& [value, name] : {std::pair(MapElementReachability::Unreachable, "unreachable"),
                                      {MapElementReachability::Reachable, "reachable"},
                                      {MapElementReachability::Choosable, "choosable"}}) {
        content.EnableClass(prefix + name, value == reachability);
    }
}

}  // namespace ui
