#pragma once

#include <optional>
#include <vector>

#include "engine/core/MxGraphicsComponent.h"
#include "engine/graphics/Material.h"

namespace engine {

enum class CameraKind { Game, SceneView, Preview, VR, Reflection };
ENUM_NAMES(CameraKind, Game, SceneView, Preview, VR, Reflection)
/// Where there is no skybox, its colour is taken.
enum class ClearMode { Color, Depth, Nothing, Skybox };
ENUM_NAMES(ClearMode, Color, Depth, Nothing, Skybox)

/// Looks along its node's forward axis. Enabled cameras draw once a frame, by `Depth`.
///
/// Viewport points run from (0, 0) at the bottom left to (1, 1), screen points the same in pixels;
/// their z is the distance from the camera along its forward axis.
class Camera final : public MxGraphicsComponent<Camera> {
public:
    /// The first running one on a node with the tag "MainCamera"; null if there is none. While a
    /// scene wakes, also one whose turn is yet to come.
    static Camera* Main();
    /// The cameras that are running, in drawing order.
    static const std::vector<Camera*>& All();

    float FieldOfView = 60;  ///< from bottom to top, in degrees
    bool Orthographic = false;
    float OrthographicSize = 5;  ///< half the height that it sees
    float NearClip = 0.3f, FarClip = 1000;
    float Depth = 0;
    ClearMode Clear = ClearMode::Color;
    Color Background{0.2f, 0.3f, 0.5f, 0};
    int CullingMask = -1;  ///< a bit for each layer that it sees
    CameraKind Kind = CameraKind::Game;
    bool IsOverlay = false;
    Rect Viewport{0, 0, 1, 1};
    Ref<Texture> Target;  ///< none: the screen
    Ref<Material> Skybox;

    OBJECT_FIELDS(Camera, Component, FieldOfView, Orthographic, OrthographicSize, NearClip, FarClip,
                  Depth, Clear, Background, CullingMask, Kind, IsOverlay, Viewport, Target, Skybox)

    /// Take the place of what follows from the node and the fields above.
    std::optional<float> AspectOverride;
    std::optional<Matrix4x4> ViewOverride, ProjectionOverride, CullingOverride;

    int PixelWidth() const;
    int PixelHeight() const;
    float Aspect() const;
    Matrix4x4 View() const;
    Matrix4x4 Projection() const;
    /// From the world to the clip space in which things are dropped that lie outside.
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
