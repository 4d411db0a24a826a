#pragma once

#include "engine/Application.h"
#include "engine/assets/AddressableManager.h"
#include "render/characters/MxCharacterLighting.h"
#include "render/characters/MxTextureRequests.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// Registers the component classes to which content may refer.
void RegisterComponents();

/// Installs the game's own render pipeline as long as this object exists. Unrelated to
/// `engine::Renderer`, the component that draws a mesh.
class Renderer {
public:
    explicit Renderer(engine::Application& application);
    /// Loads the pipeline's own materials from the program's content. Passes whose material is
    /// missing draw nothing.
    void LoadResources();
    ~Renderer();

    MxScriptableRendererData& Data() { return _data; }

private:
    void DrawPoses(engine::CameraView& view);

    engine::Application& _application;
    engine::DisposableOperationHandleWrapper<MxValkResources> _resources;
    MxScriptableRendererData _data;
    MxCharacterLighting _lighting{_data};
    MxTextureRequestManager _poses;
};

}  // namespace render
