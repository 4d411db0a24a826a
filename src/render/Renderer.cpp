#include "render/Renderer.h"

#include "engine/core/Template.h"
#include "engine/device/Log.h"
#include "render/features/MxBuiltinPostProcessFeature.h"
#include "render/features/MxEnvironmentSettingsFeature.h"
#include "render/features/MxScreenBlurFeature.h"
#include "render/pipeline/MxEnvironmentSettings.h"
#include "render/pipeline/MxSceneBuildConfig.h"
#include "render/pipeline/MxTransformRequester.h"

namespace render {

void RegisterComponents() {
    engine::ComponentClasses::Add<MxCamera, MxEnvironmentEffect, MxEnvironmentSettings,
                                  MxEnvPostProcessComponent, MxSceneBuildConfig,
                                  MxTransformRequester, PostProcessLayer, PostProcessVolume>();
    engine::DataAssetClasses::Add<PostProcessProfile>();
}

Renderer::Renderer(engine::Application& application)
    : _application(application), _data(application.World()) {
    // What runs in each frame, and in which order.
    _data.Features.push_back(std::make_unique<MxEnvironmentSettingsFeature>());
    _data.Features.push_back(std::make_unique<MxBuiltinPostProcessFeature>());
    _data.Features.push_back(std::make_unique<MxScreenBlurFeature>());
    _data.Create();
    application.Scenes().SetData(&_data);
}

void Renderer::LoadResources() {
    engine::DataAssetClasses::Add<MxValkResources>();
    _resources = engine::AddressableManager::Instance().LoadManagedAssetAsync<MxValkResources>(
        "render/Resources");
    _resources.Handle().Wait();
    _data.Resources = _resources.Handle().Result();
    if (!_data.Resources) engine::Log::Error("The renderer's materials can't be loaded");
}

Renderer::~Renderer() { _application.Scenes().SetData(nullptr); }

}  // namespace render
