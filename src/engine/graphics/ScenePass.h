#pragma once

#include <functional>
#include <span>
#include <vector>

#include "engine/graphics/Camera.h"
#include "engine/graphics/CommandList.h"
#include "engine/graphics/Renderer.h"

namespace engine {

/// When a pass of a camera runs; others fit in between by their numbers. What comes before the
/// opaque things draws into textures of its own.
namespace PassEvent {
constexpr int BeforeRendering = 0, BeforeShadows = 50, Shadows = 75, AfterShadows = 100,
              BeforeOpaques = 250, AfterOpaques = 300, BeforeSkybox = 350, AfterSkybox = 400,
              BeforeTransparents = 450, AfterTransparents = 500, BeforePostProcessing = 550,
              AfterPostProcessing = 600, AfterRendering = 1000;
}

constexpr int LastOpaqueQueue = 2500, LastQueue = 5000;

/// Which of the things that a camera sees are drawn, and how. Opaque ones come first, from the
/// front to the back; then transparent ones the other way.
struct RenderList {
    /// Values of the tag LightMode. Of each thing all passes with the first one are drawn, then
    /// those with the next. Must live as long as the list.
    std::span<const PropertyId> Tags;
    int FirstQueue = 0, LastQueue = engine::LastQueue;
    int Layers = -1;                        ///< a bit for each layer of nodes
    std::uint32_t RenderingLayers = ~0u;    ///< of renderers
    std::optional<StencilState> Stencil{};  ///< in place of the shaders' own
};

/// A light that reaches what a camera sees.
struct VisibleLight {
    const Light* Source;
    Color FinalColor;  ///< with its intensity, as an amount of light
};

/// A camera while its picture is made. Passes record what they draw in `Commands`. Those from
/// `PassEvent::BeforeOpaques` on begin in the camera's own target; whoever leaves it needn't come
/// back.
class CameraView {
public:
    engine::Camera& Camera;
    CommandList& Commands;
    Matrix4x4 View, Projection;
    int Width = 0, Height = 0;  ///< pixels that are drawn: the render scale counts
    std::span<const VisibleLight> Lights;
    int MainLight = -1;  ///< in `Lights`

    CameraView(engine::Camera& camera, CommandList& commands)
        : Camera(camera), Commands(commands) {}
    virtual ~CameraView() = default;

    /// Draws what the list names into the present target.
    virtual void Draw(const RenderList& list) = 0;
    /// Draws one thing by its passes with that tag, whether the camera sees it or not.
    virtual void DrawCaster(Renderer& renderer, const Mesh& mesh, PropertyId tag) = 0;
    /// All triangles are mirrored from now on, as in a reflection.
    virtual void SetMirrored(bool on) = 0;

    /// Draws into another texture from now on, the whole of it.
    virtual void SetTarget(const Texture& target) = 0;
    /// Back into the camera's own, with its viewport.
    virtual void SetOwnTarget() = 0;

    /// What the camera has drawn so far. Only cameras that draw on the screen have it, and only
    /// passes from `PassEvent::BeforeOpaques` on may read it.
    virtual Texture* Color() = 0;
    /// A second texture of the same kind, to draw a changed picture into, which `TakeNextColor`
    /// then puts into the place of `Color`. Depths and stencil values stay.
    virtual Texture* NextColor() = 0;
    virtual void TakeNextColor() = 0;

    /// Covers the target with a pass, which gets `source` as _BlitTexture.
    virtual void Blit(Texture* source, const Material& material, const ShaderPass& pass) = 0;
};

/// A step of each camera's picture.
class ScenePass {
public:
    ScenePass(std::string name, int event) : Name(std::move(name)), Event(event) {}
    virtual ~ScenePass() = default;

    const std::string Name;
    const int Event;

    /// An error ends only this pass.
    virtual void Execute(CameraView& view) = 0;
};

/// Draws the opaque or the transparent things, all with the tags of the pipeline's own.
class DrawObjectsPass : public ScenePass {
public:
    explicit DrawObjectsPass(bool isOpaque);

    void Execute(CameraView& view) override;

    /// "SRPDefaultUnlit", "UniversalForward", "UniversalForwardOnly".
    static std::span<const PropertyId> DefaultTags();

protected:
    const bool _isOpaque;
    /// The pass's queues.
    RenderList List(std::span<const PropertyId> tags) const;
};

/// One part of the main light's shadow map. The main light's own view is made anew for each camera.
struct ShadowSlice {
    Matrix4x4 View, Projection;
    Matrix4x4 ShadowTransform;  ///< from the world to the part's place in the shadow map
    int OffsetX = 0, OffsetY = 0, Resolution = 0;  ///< pixels

    /// What casts shadows there.
    struct Split {
        std::array<Vector4, 10> Planes{};  ///< outside lies where normal · point + w is below 0
        int PlaneCount = 0;
        Vector4 Sphere;  ///< middle and radius
        float BlendCullingFactor = 0;
        float NearPlane = 0;
        Matrix4x4 CullingMatrix;
    } SplitData;
};

/// May aim each part anew before what casts shadows is looked for.
class ShadowController {
public:
    virtual ~ShadowController() = default;
    virtual void ApplyCascade(int index, ShadowSlice& slice) = 0;
};

/// What `SceneRenderer` asks and tells while it draws a frame. This class is what it does by
/// itself.
class RendererData {
public:
    virtual ~RendererData() = default;

    /// Once a frame, before anything of it is drawn, also where no camera is.
    virtual void OnBeforeRender() {}
    /// Around all cameras of the frame.
    virtual void OnBeginContextRendering(CommandList& commands, std::span<Camera* const> cameras) {}
    virtual void OnEndContextRendering(CommandList& commands, std::span<Camera* const> cameras) {}
    /// Before a camera looks for what it sees; then after that, before its passes.
    virtual void OnBeginCameraRendering(Camera& camera) {}
    virtual void BeginCamera(CameraView& view) {}
    /// Further passes for this camera. They stay with whoever adds them.
    virtual void AddRenderPasses(CameraView& view, std::vector<ScenePass*>& passes) {}

    virtual ShadowController* GetShadowController() { return nullptr; }
    virtual bool AllowShadowMain() const { return true; }
    virtual bool AllowShadowAdditional() const { return true; }
    virtual bool AllowSkybox() const { return true; }
    virtual bool AllowScreenSpaceUI() const { return true; }
    /// Lets the interface record what it draws.
    virtual void DrawScreenSpaceUI(CommandList& commands,
                                   const std::function<void(CommandList&)>& draw) {
        draw(commands);
    }

    virtual std::unique_ptr<ScenePass> CreateDrawObjectsPass(bool isOpaque) {
        return std::make_unique<DrawObjectsPass>(isOpaque);
    }
    /// Tells shaders what shines: the main light, that from everywhere, and up to eight lamps.
    virtual void SetUpLights(CameraView& view);
    static constexpr size_t MostLamps = 8;
};

}  // namespace engine
