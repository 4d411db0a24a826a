#pragma once

#include <array>
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/graphics/Harmonics.h"
#include "engine/graphics/RenderBackend.h"
#include "engine/graphics/ScenePass.h"
#include "engine/graphics/ShadowPass.h"

namespace engine {

/// Draws what the cameras see, and the user interface on top of it, once per frame. The objects
/// that a camera sees are collected once and then drawn by its passes, in the order of their
/// events. Cameras without a target texture share one with linear colors, which is copied to the
/// screen at the end of the frame. Main thread only.
class SceneRenderer {
public:
    explicit SceneRenderer(RenderBackend& backend);
    ~SceneRenderer();

    /// Sets the object that customizes the rendering. It has to live as long as it is set; null
    /// restores the default.
    void SetData(RendererData* data);

    /// Draws the user interface on top of all cameras. The command list starts with the screen as
    /// its target.
    std::function<void(CommandList&)> Interface;
    /// Can be turned off while nobody sees the cameras' picture. All callbacks are still made, but
    /// cameras draw nothing on the screen.
    bool DrawsCameras = true;

    /// Renders a frame. Called by the frame loop.
    void RenderFrame();
    /// Renders a single camera into its target immediately.
    void Render(Camera& camera);

    /// Returns the ambient light.
    static Harmonics Ambient();

private:
    class OneCamera;
    struct Item {
        Renderer* Shown;
        const Mesh* Shape;
        const Material* Look;
        int Slot;
        int Queue;
        float Distance;
        bool IsMirrored;
        size_t Order;  // in which the renderers were enabled: decides at equal distances
    };
    /// The data that decides whether an item is drawn, stored compactly because it is searched for
    /// each list.
    struct Key {
        std::uint32_t RenderingLayers;
        int Layer;  // as a bit
        int Queue;
        std::uint64_t Tags;  // of the shader's passes
    };

    void Prepare(Renderer& renderer);
    void Collect(const OneCamera& view);
    void CollectLights(OneCamera& view);
    void RunPasses(OneCamera& view);
    void BeginPicture(OneCamera& view);
    void DrawSkybox(OneCamera& view);
    void PrepareScreens();
    void Finish();
    void Blit(Texture* source, const Material& material, const ShaderPass& pass);
    /// Runs a step and returns whether it succeeded. An exception ends only this step, and its
    /// commands are removed. Each exception is logged once.
    template <class Step>
    bool Guard(std::string_view name, Step&& step);

    RenderBackend& _backend;
    RendererData _default;
    RendererData* _data = &_default;
    ShadowPass _shadows;
    std::unique_ptr<ScenePass> _opaque, _transparent;
    std::uint64_t _picture = 0;  // number of the current camera picture

    CommandList _commands;
    std::vector<Camera*> _cameras;  // of this frame
    std::vector<Item> _items;
    std::vector<Key> _keys;
    std::vector<VisibleLight> _lights;
    std::vector<ScenePass*> _passes;
    std::set<std::string> _reported;

    std::array<std::unique_ptr<Texture>, 2> _screens;  // the first one contains the current picture
    // Whether a camera has drawn on the screen in this frame, or the last picture is kept.
    bool _hasPicture = false;
    Shader _copyShader;
    Material _copy;
    std::unique_ptr<Mesh> _quad = Mesh::Quad(), _cube = Mesh::Cube();
};

}  // namespace engine
