#pragma once

#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"

namespace ui {

/// Base class of components that keep the sprite on the same node in the view of a camera.
class CameraSprite : public engine::Component {
public:
    /// Places all sprites. Call it once per frame, after the cameras have moved. Otherwise the
    /// edges of a background would be visible during fast movements.
    static void PlaceAll();

    void OnEnable() override;
    void OnDisable() override;

private:
    virtual void Place() = 0;
};

/// Keeps the sprite in front of the menus' camera, so large that it fills the view.
class FullScreenBgSprite final : public CameraSprite {
public:
    engine::Ref<engine::Camera> Cam;  ///< if null, the camera of the `BackgroundAnimator`
    float Depth = 1.6f;               ///< the distance from the camera
    float BleedPercent = 0.04f;       ///< by which fraction the sprite is larger than the view
    OBJECT_FIELDS(FullScreenBgSprite, Component, Cam, Depth, BleedPercent)

private:
    void Place() override;
};

enum class ViewEdge { Top, Bottom };
ENUM_NAMES(ViewEdge, Top, Bottom)

/// Keeps the sprite at an edge of a camera's view, as wide as the view.
class WorldEdgeAnchor final : public CameraSprite {
public:
    ViewEdge Edge = ViewEdge::Top;
    float Depth = 1.6f;
    float BleedPercent = 0.04f;
    float HidePercent = 0;  ///< 0: fully visible; 1: beyond the edge
    engine::Ref<engine::Camera> Cam;
    OBJECT_FIELDS(WorldEdgeAnchor, Component, Edge, Depth, BleedPercent, HidePercent, Cam)

    void SetVisible(bool visible);

private:
    void Place() override;
};

}  // namespace ui
