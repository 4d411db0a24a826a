#pragma once

#include <optional>
#include <vector>

#include "engine/core/MxGraphicsComponent.h"
#include "engine/graphics/Material.h"

namespace engine {

enum class CameraKind { Game, SceneView, Preview, VR, Reflection };
ENUM_NAMES(CameraKind, Game, SceneView, Preview, VR, Reflection)
/// `Skybox` clears to the background color if the camera has no skybox.
enum class ClearMode { Color, Depth, Nothing, Skybox };
ENUM_NAMES(ClearMode, Color, Depth, Nothing, Skybox)

/// Looks along its node's forward axis. Enabled cameras draw once per frame, in the order of
/// `Depth`.
///
/// Viewport points range from (0, 0) at the bottom left to (1, 1); screen points are the same in
/// pixels. In both, z is the distance from the camera along its forward axis.
class Camera final : public MxGraphicsComponent<Camera> {
public:
    /// Returns the first running camera on a node tagged "MainCamera", or null if there is none.
    /// While a scene is being activated, this may also be a camera that isn't running yet.
    static Camera* Main();
    /// Returns the running cameras in drawing order.
    static const std::vector<Camera*>& All();

    float FieldOfView = 60;  ///< vertical, in degrees
    bool Orthographic = false;
    float OrthographicSize = 5;  ///< half the visible height
    float NearClip = 0.3f, FarClip = 1000;
    float Depth = 0;
    ClearMode Clear = ClearMode::Color;
    Color Background{0.2f, 0.3f, 0.5f, 0};
    int CullingMask = -1;  ///< one bit for each visible layer
    CameraKind Kind = CameraKind::Game;
    bool IsOverlay = false;
    Rect Viewport{0, 0, 1, 1};
    Ref<Texture> Target;  ///< if null, the camera draws on the screen
    Ref<Material> Skybox;

    OBJECT_FIELDS(Camera, Component, FieldOfView, Orthographic, OrthographicSize, NearClip, FarClip,
                  Depth, Clear, Background, CullingMask, Kind, IsOverlay, Viewport, Target, Skybox)

    /// These replace the values that follow from the node and the fields above.
    std::optional<float> AspectOverride;
    std::optional<Matrix4x4> ViewOverride, ProjectionOverride, CullingOverride;

    int PixelWidth() const;
    int PixelHeight() const;
    float Aspect() const;
    Matrix4x4 View() const;
    Matrix4x4 Projection() const;
    /// Returns the matrix from world space to the clip space outside of which objects aren't drawn.
    Matrix4x4 Culling() const;

    Vector3 WorldToViewport(Vector3 world) const;
    Vector3 ViewportToWorld(Vector3 viewport) const;
    Vector3 WorldToScreen(Vector3 world) const { return ToPixels(WorldToViewport(world)); }
    Vector3 ScreenToWorld(Vector3 screen) const { return ViewportToWorld(FromPixels(screen)); }

private:
    Vector3 ToPixels(Vector3 viewport) const;
    Vector3 FromPixels(Vector3 screen) const;
};

}  // namespace engine
