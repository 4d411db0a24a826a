/*
 * Finds the arena's scene controller on waking and takes its map data from the current frame on
 * initialization.
 */
#include "fight/visuals/VisualMap.h"

#include "engine/core/Node.h"

namespace fight {

void VisualMap::OnPostAwake() {
    _sceneController = SceneNode().GetComponent<fight::SceneController>();
}

void VisualMap::OnPostInit(const Frames& frames) {
    _mapData = &simulation::MapService::GetMapData(*frames.Curr);
}

}  // namespace fight
