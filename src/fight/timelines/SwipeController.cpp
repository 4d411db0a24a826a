/*
 * Sets the same scale on all axes of one node, which is either given or found by the first
 * matching path and then kept for later calls.
 */
#include "fight/timelines/SwipeController.h"

#include "engine/device/Log.h"

namespace fight {

void SwipeController::ApplyAutoScale(float scale) {
    for (const char* const path : {"ANIM_PIVOT/AUTO_SCALE_PIVOT", "PARENT"}) {
        if (!AutoScalePivot) AutoScalePivot = SceneNode().Find(path);
    }
    if (!AutoScalePivot) {
        return engine::Log::Error("ApplyAutoScale: '_autoScalePivot' == null (" + Name() + ")");
    }
    AutoScalePivot->SetLocalScale({scale, scale, scale});
}

}  // namespace fight
