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
    /// The player only looks at it: there is nothing to be done, but a way back.
    const bool ViewMapOnly;
};

/// A mission's map, on which the player goes from node to node, with its `MissionHud`. Once the
/// mission is won its completion opens.
class MissionGridScreen : public Screen<MissionGridScreenData> {
protected:
    void Bind() override;
    void OnDetach() override;

private:
    /// There may be another one with other config data.
    void FollowMap(const missions::MapPtr& map);
    void FollowEnd();
    /// It may end by itself, or the server ends it.
    void FollowLoss();
    void SelectNode(const missions::NodePtr& node);

    std::optional<HeroCardCache> _portraits;
    std::optional<PanAndZoomController> _panAndZoom;
    missions::MapPtr _map;
    missions::NodePtr _here;
    missions::MapWithState::NodeList _nodes;  // on show
    missions::MapWithState::EdgeList _edges;
    base::Subscription _mapChanges;
    base::AnyTask _step;  // that the last tap has begun
};

}  // namespace ui
