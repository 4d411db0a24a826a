#pragma once

#include <string>
#include <vector>

#include "base/Observable.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/CommandList.h"
#include "engine/graphics/RenderBackend.h"
#include "engine/graphics/Renderer.h"

namespace engine {

/// Draws once a frame what the cameras see: opaque things from the front to the back, then
/// transparent ones the other way; of each, all passes with the tag LightMode=Forward. Main thread
/// only.
class SceneRenderer {
public:
    explicit SceneRenderer(RenderBackend& backend) : _backend(backend) {}

    /// Off while a scene changes: then there is nothing on the screen but the interface.
    bool CamerasEnabled = true;

    /// The step of the frame.
    void RenderFrame();
    /// One camera now, into its target.
    void Render(Camera& camera);

    /// Before the first camera of a frame; then around each.
    const base::Observable<base::Unit>& FrameBegins() const { return _frameBegins; }
    const base::Observable<Camera*>& CameraBegins() const { return _cameraBegins; }
    const base::Observable<Camera*>& CameraEnds() const { return _cameraEnds; }

private:
    struct Item {
        Renderer* Shown;
        const Mesh* Shape;
        const Material* Look;
        int Slot;
        int Queue;
        float Distance;
        size_t Order;  // in which the renderers were enabled: decides at equal distances
    };

    void SetCamera(const Camera& camera);
    void Collect(const Camera& camera);
    void Draw(const Item& item);
    void InvertCulling(bool on);

    RenderBackend& _backend;
    CommandList _commands;
    std::vector<Item> _items;
    bool _cullingInverted = false;
    base::Subject<base::Unit> _frameBegins;
    base::Subject<Camera*> _cameraBegins, _cameraEnds;
};

}  // namespace engine
