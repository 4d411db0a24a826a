#pragma once

#include "engine/Application.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// The component classes that content may name.
void RegisterComponents();

/// The game's own pipeline for as long as it lives: made by `main` once assets can be loaded.
class Renderer {
public:
    explicit Renderer(engine::Application& application);
    ~Renderer();

    MxScriptableRendererData& Data() { return _data; }

private:
    engine::Application& _application;
    MxScriptableRendererData _data;
};

}  // namespace render
