#pragma once

#include "missions/state/MissionWithState.h"
#include "screens/heroes/HeroCardGrid.h"
#include "screens/missions/map/GridMap.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

class MissionGridScreenData : public ScreenData {
public:
    explicit MissionGridScreenData(missions::MissionPtr mission = nullptr,
                                   bool viewMapOnly = false);

    const missions::MissionPtr Mission;
    /// The player can only look at the map and go back.
    const bool ViewMapOnly;
};

/// The map of a mission, on which the player moves from node to node, with a `MissionHud`. Once the
/// mission is won, the completion screen opens.
class MissionGridScreen : public Screen<MissionGridScreenData> {
protected:
    void Bind() override;
    void OnDetach() override;

private:
    /// The map is replaced if the config data changes.
    void FollowMap(const missions::MapPtr& map);
    void FollowEnd();
    /// The mission may expire, or be ended by the server.
    void FollowLoss();
    void SelectNode(const missions::NodePtr& node);

    std::optional<HeroCardCache> _portraits;
    std::optional<PanAndZoomController> _panAndZoom;
    missions::MapPtr _map;
    missions::NodePtr _here;
    missions::MapWithState::NodeList _nodes;  // currently shown
    missions::MapWithState::EdgeList _edges;
    base::Subscription _mapChanges;
    base::AnyTask _step;  // started by the last tap
};

}  // namespace ui
