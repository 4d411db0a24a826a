#include "fight/effects/SceneController.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "engine/assets/AssetSystem.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "fight/effects/PropsController.h"

namespace fight {

render::MxSceneLodId SceneController::GetDesiredLod() {
    using enum render::MxSceneLodId;
    const render::MxSceneLodId wanted = render::MxRenderingConfig::Instance.sceneLodOverride;
    const bool isWithinBudget = render::MxSceneWorkload::GetWorkload(0).IsWithinBudget(
        render::MxSceneWorkload::GetCurrent());
    const render::MxSceneLodId lod = wanted != Unspecified ? wanted : isWithinBudget ? LOD0 : LOD3;
    engine::Log::Information(base::CompositeFormat(
        "[SceneController] desired LOD = {0} (source: {1})", base::TextOf(lod),
        wanted != Unspecified ? "MxRenderingConfig.sceneLodOverride" : "MxSceneWorkload"));
    return lod;
}

void SceneController::LoadScenes(FailureListener onFailed) {
    UnloadScenes();
    const render::MxSceneLodId lod = GetDesiredLod();
    _onFailed = std::move(onFailed);
    _runtimeScenes.resize(Scenes.size());
    for (size_t i = 0; i < Scenes.size(); ++i) {
        _runtimeScenes[i].Address = Scenes[i].GetSceneToLoad(lod);
        _runtimeScenes[i].Loading =
            engine::AssetSystem::Current().LoadScene(_runtimeScenes[i].Address, true);
        _runtimeScenes[i].Loading.OnDone(
            [self = engine::Ref<SceneController>(this), i](engine::Scene* scene) {
                if (self) self->OnSceneLoaded(i, scene);
            });
    }
}

void SceneController::OnSceneLoaded(size_t index, engine::Scene* scene) {
    RuntimeSceneInfo& info = _runtimeScenes[index];
    info.Ready = true;
    info.Scene = scene;
    if (!scene) {
        engine::Log::Error("OnSceneLoadFailed " + info.Address);
        if (_onFailed) _onFailed(info.Address, info.Loading.Error());
        return;
    }
    for (const auto& root : scene->Roots()) {
        info.Props = root->GetComponentInChildren<PropsController>(true);
        if (info.Props) break;
    }
    if (info.Props) info.Props->ResolveProps();
    if (index == 0) {
        SetActiveScene(info);
    } else {
        RefreshSceneProps(info);
    }
}

bool SceneController::IsReady() const {
    return _runtimeScenes.size() == Scenes.size() &&
           std::all_of(_runtimeScenes.begin(), _runtimeScenes.end(),
                       [](const RuntimeSceneInfo& info) { return info.Ready; });
}

void SceneController::SetActiveScene(std::string_view key) {
    for (size_t i = 0; i < _runtimeScenes.size(); ++i) {
        if (Scenes[i].Key != key || !_runtimeScenes[i].Scene) continue;
        return SetActiveScene(_runtimeScenes[i]);
    }
}

void SceneController::SetActiveScene(const RuntimeSceneInfo& info) {
    engine::World::Current().SetActiveScene(*info.Scene);
    for (const RuntimeSceneInfo& each : _runtimeScenes) RefreshSceneProps(each);
}

void SceneController::RefreshSceneProps(const RuntimeSceneInfo& info) {
    if (!info.Props) return;
    if (info.Scene == &engine::World::Current().ActiveScene()) {
        info.Props->SwitchToDefaultState();
    } else {
        info.Props->SwitchState("Off");
    }
}

void SceneController::UnloadScenes() {
    for (RuntimeSceneInfo& info : _runtimeScenes) {
        info.Loading.Release();
        if (info.Scene) engine::World::Current().UnloadScene(*info.Scene);
    }
    _runtimeScenes.clear();
}

}  // namespace fight
