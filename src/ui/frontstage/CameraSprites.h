#pragma once

#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"

namespace ui {

/// Keeps the sprite beside it before the menus' camera, as large as all that this sees.
class FullScreenBgSprite final : public engine::Component {
public:
    engine::Ref<engine::Camera> Cam;  ///< none: that of the `BackgroundAnimator`
    float Depth = 1.6f;               ///< ahead of the camera
    float BleedPercent = 0.04f;       ///< how much larger it is
    OBJECT_FIELDS(FullScreenBgSprite, Component, Cam, Depth, BleedPercent)

    void LateUpdate() override;
};

enum class ViewEdge { Top, Bottom };
ENUM_NAMES(ViewEdge, Top, Bottom)

/// Keeps the sprite beside it at an edge of what a camera sees, as wide as that.
class WorldEdgeAnchor final : public engine::Component {
public:
    ViewEdge Edge = ViewEdge::Top;
    float Depth = 1.6f;
    float BleedPercent = 0.04f;
    float HidePercent = 0;  ///< 0: all of it is seen, 1: it lies beyond the edge
    engine::Ref<engine::Camera> Cam;
    OBJECT_FIELDS(WorldEdgeAnchor, Component, Edge, Depth, BleedPercent, HidePercent, Cam)

    void SetVisible(bool visible);
    void LateUpdate() override;
};

}  // namespace ui
