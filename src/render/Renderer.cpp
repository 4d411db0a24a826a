#include "render/Renderer.h"

#include "engine/core/Template.h"
#include "render/pipeline/MxSceneBuildConfig.h"
#include "render/pipeline/MxTransformRequester.h"

namespace render {

void RegisterComponents() { engine::ComponentClasses::Add<MxCamera, MxSceneBuildConfig, MxTransformRequester>(); }

Renderer::Renderer(engine::Application& application)
    : _application(application), _data(application.World()) {
    // What runs in each frame, and in which order.
    _data.Create();
    application.Scenes().SetData(&_data);
}

Renderer::~Renderer() { _application.Scenes().SetData(nullptr); }

}  // namespace render
