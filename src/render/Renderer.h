#pragma once

#include "engine/Application.h"
#include "engine/assets/AddressableManager.h"
#include "render/characters/MxCharacterLighting.h"
#include "render/characters/MxTextureRequests.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// The component classes that content may name.
void RegisterComponents();

/// The game's own pipeline for as long as it lives. What shows a mesh is an `engine::Renderer`.
class Renderer {
public:
    explicit Renderer(engine::Application& application);
    /// Takes the materials that the pipeline draws with by itself out of the program's content.
    /// Without one of them its part of the picture is missing.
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
