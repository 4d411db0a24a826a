#pragma once

#include <functional>
#include <span>
#include <vector>

#include "engine/graphics/Camera.h"
#include "engine/graphics/CommandList.h"
#include "engine/graphics/Renderer.h"

namespace engine {

/// Determines when a pass of a camera runs. Numbers in between are possible too. Passes before
/// `BeforeOpaques` draw into their own textures.
namespace PassEvent {
constexpr int BeforeRendering = 0, BeforeShadows = 50, Shadows = 75, AfterShadows = 100,
              BeforeOpaques = 250, AfterOpaques = 300, BeforeSkybox = 350, AfterSkybox = 400,
              BeforeTransparents = 450, AfterTransparents = 500, BeforePostProcessing = 550,
              AfterPostProcessing = 600, AfterRendering = 1000;
}

constexpr int LastOpaqueQueue = 2500, LastQueue = 5000;

/// Selects which of the objects that a camera sees are drawn, and how. Opaque objects are drawn
/// first, from front to back, then transparent ones from back to front.
struct RenderList {
    /// Values of the LightMode tag. For each object, all passes with the first value are drawn,
    /// then those with the next one. The tags must live as long as the list.
    std::span<const PropertyId> Tags;
    int FirstQueue = 0, LastQueue = engine::LastQueue;
    int Layers = -1;                        ///< one bit for each layer of nodes
    std::uint32_t RenderingLayers = ~0u;    ///< one bit for each layer of renderers
    std::optional<StencilState> Stencil{};  ///< replaces the stencil state of the shaders
};

/// A light that reaches what a camera sees.
struct VisibleLight {
    const Light* Source;
    Color FinalColor;  ///< linear, multiplied by the intensity
};

/// A camera whose picture is being rendered. Passes record their draws in `Commands`. Passes from
/// `PassEvent::BeforeOpaques` on start with the camera's own target, and needn't restore it after
/// setting another one.
class CameraView {
public:
    engine::Camera& Camera;
    CommandList& Commands;
    Matrix4x4 View, Projection;
    int Width = 0, Height = 0;  ///< size in pixels, including the render scale
    std::span<const VisibleLight> Lights;
    int MainLight = -1;  ///< index in `Lights`, or -1

    CameraView(engine::Camera& camera, CommandList& commands)
        : Camera(camera), Commands(commands) {}
    virtual ~CameraView() = default;

    /// Draws the objects that the list selects into the current target.
    virtual void Draw(const RenderList& list) = 0;
    /// Draws the passes of an object that have this tag, whether the camera sees the object or not.
    virtual void DrawCaster(Renderer& renderer, const Mesh& mesh, PropertyId tag) = 0;
    /// Sets whether all following triangles are mirrored, as in a reflection.
    virtual void SetMirrored(bool on) = 0;

    /// Draws into another texture from now on, using its whole area.
    virtual void SetTarget(const Texture& target) = 0;
    /// Returns to the camera's own target and viewport.
    virtual void SetOwnTarget() = 0;

    /// Returns what the camera has drawn so far. Only available for cameras that draw on the
    /// screen, and only in passes from `PassEvent::BeforeOpaques` on.
    virtual Texture* Color() = 0;
    /// Returns a second texture of the same kind, into which a pass can draw a modified picture.
    /// `TakeNextColor` then makes this texture the new `Color`. Depth and stencil values are kept.
    virtual Texture* NextColor() = 0;
    virtual void TakeNextColor() = 0;

    /// Draws a pass over the whole target. The shader gets `source` as _BlitTexture.
    virtual void Blit(Texture* source, const Material& material, const ShaderPass& pass) = 0;
};

/// A step in the rendering of each camera.
class ScenePass {
public:
    ScenePass(std::string name, int event) : Name(std::move(name)), Event(event) {}
    virtual ~ScenePass() = default;

    const std::string Name;
    const int Event;

    /// An exception ends only this pass.
    virtual void Execute(CameraView& view) = 0;
};

/// Draws either the opaque or the transparent objects, using the default tags of the pipeline.
class DrawObjectsPass : public ScenePass {
public:
    explicit DrawObjectsPass(bool isOpaque);

    void Execute(CameraView& view) override;

    /// Returns "SRPDefaultUnlit", "UniversalForward" and "UniversalForwardOnly".
    static std::span<const PropertyId> DefaultTags();

protected:
    const bool _isOpaque;
    /// Returns a list with the queues of this pass.
    RenderList List(std::span<const PropertyId> tags) const;
};

/// A part of the main light's shadow map. The main light's view is computed for each camera.
struct ShadowSlice {
    Matrix4x4 View, Projection;
    /// Transforms from world space to this part of the shadow map.
    Matrix4x4 ShadowTransform;
    int OffsetX = 0, OffsetY = 0, Resolution = 0;  ///< in pixels

    /// Selects the objects that cast shadows here.
    struct Split {
        std::array<Vector4, 10> Planes{};  ///< points with normal · point + w < 0 lie outside
        int PlaneCount = 0;
        Vector4 Sphere;  ///< center and radius
        float BlendCullingFactor = 0;
        float NearPlane = 0;
        Matrix4x4 CullingMatrix;
    } SplitData;
};

/// Can modify each part of the shadow map before the objects that cast shadows are selected.
class ShadowController {
public:
    virtual ~ShadowController() = default;
    virtual void ApplyCascade(int index, ShadowSlice& slice) = 0;
};

/// Customizes how `SceneRenderer` draws a frame. This base class provides the default behavior.
class RendererData {
public:
    virtual ~RendererData() = default;

    /// Called once per frame before anything is drawn, even if there is no camera.
    virtual void OnBeforeRender() {}
    /// Called before and after all cameras of the frame are rendered.
    virtual void OnBeginContextRendering(CommandList& commands, std::span<Camera* const> cameras) {}
    virtual void OnEndContextRendering(CommandList& commands, std::span<Camera* const> cameras) {}
    /// `OnBeginCameraRendering` is called before a camera's visible objects are collected,
    /// `BeginCamera` afterwards and before its passes.
    virtual void OnBeginCameraRendering(Camera& camera) {}
    virtual void BeginCamera(CameraView& view) {}
    /// Adds further passes for this camera, which remain owned by the implementation.
    virtual void AddRenderPasses(CameraView& view, std::vector<ScenePass*>& passes) {}

    virtual ShadowController* GetShadowController() { return nullptr; }
    virtual bool AllowShadowMain() const { return true; }
    virtual bool AllowShadowAdditional() const { return true; }
    virtual bool AllowSkybox() const { return true; }
    /// Returns true while all cameras are suspended. The last picture then stays on the screen.
    virtual bool KeepsPicture() const { return false; }
    virtual bool AllowScreenSpaceUI() const { return true; }
    /// Calls `draw` to record the draws of the user interface.
    virtual void DrawScreenSpaceUI(CommandList& commands,
                                   const std::function<void(CommandList&)>& draw) {
        draw(commands);
    }

    virtual std::unique_ptr<ScenePass> CreateDrawObjectsPass(bool isOpaque) {
        return std::make_unique<DrawObjectsPass>(isOpaque);
    }
    /// Sets the global shader values for the main light, the ambient light and up to eight lamps.
    virtual void SetUpLights(CameraView& view);
    static constexpr size_t MostLamps = 8;
};

}  // namespace engine
