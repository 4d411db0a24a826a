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

/// Draws once a frame what the cameras see, and the interface over it. Each camera looks once for
/// what it sees; its passes draw that, in the order of their events. Those without a texture of
/// their own share one, which holds light and reaches the screen at the frame's end. Main thread
/// only.
class SceneRenderer {
public:
    explicit SceneRenderer(RenderBackend& backend);
    ~SceneRenderer();

    /// Who is asked and told from now on, for as long as it lives; none gives back the default.
    void SetData(RendererData* data);

    /// Draws what lies over all cameras. It begins on the screen.
    std::function<void(CommandList&)> Interface;
    /// Off where nobody looks: all is asked and told as ever, but cameras draw nothing on the
    /// screen.
    bool DrawsCameras = true;

    /// The step of the frame.
    void RenderFrame();
    /// One camera now, into its target.
    void Render(Camera& camera);

    /// The light from everywhere.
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
    /// What decides whether an item is drawn, close together: there are many lists.
    struct Key {
        std::uint32_t RenderingLayers;
        int Layer;  // its bit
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
    /// An error ends only this step, and takes back what it has recorded. Each is logged once.
    template <class Step>
    bool Guard(std::string_view name, Step&& step);

    RenderBackend& _backend;
    RendererData _default;
    RendererData* _data = &_default;
    ShadowPass _shadows;
    std::unique_ptr<ScenePass> _opaque, _transparent;
    std::uint64_t _picture = 0;  // counts cameras' pictures

    CommandList _commands;
    std::vector<Camera*> _cameras;  // of this frame
    std::vector<Item> _items;
    std::vector<Key> _keys;
    std::vector<VisibleLight> _lights;
    std::vector<ScenePass*> _passes;
    std::set<std::string> _reported;

    std::array<std::unique_ptr<Texture>, 2> _screens;  // the first one is the present picture
    bool _hasPicture = false;                          // in this frame
    Shader _copyShader;
    Material _copy;
    std::unique_ptr<Mesh> _quad = Mesh::Quad(), _cube = Mesh::Cube();
};

}  // namespace engine
