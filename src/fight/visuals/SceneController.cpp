/*
 * Loads an arena's additional scenes in parallel and tracks each one in the `_runtimeScenes` entry
 * with the same index as in `Scenes`. `LoadScenes` starts the requests, and `OnSceneLoaded`
 * records each result.
 */
#include "fight/visuals/SceneController.h"

#include <algorithm>

#include "engine/assets/AssetSystem.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"

namespace fight {

void SceneController::LoadScenes() {
    UnloadScenes();
    // The entries must exist before the first request, as `OnSceneLoaded` accesses them by index.
    _runtimeScenes.resize(Scenes.size());
    for (size_t i = 0; i < Scenes.size(); ++i) {
        _runtimeScenes[i].Loading = engine::AssetSystem::Current().LoadScene(Scenes[i].Scene, true);
        _runtimeScenes[i].Loading.OnDone(
            [self = engine::Ref<SceneController>(this), i](engine::Scene* scene) {
                if (self) self->OnSceneLoaded(i, scene);
            });
    }
}

void SceneController::OnSceneLoaded(size_t index, engine::Scene* scene) {
    RuntimeSceneInfo& info = _runtimeScenes[index];
    // A failed scene counts as ready too, or `IsReady` would never return true.
    info.Ready = true;
    info.Scene = scene;
    if (!scene) {
        engine::Log::Error("OnSceneLoadFailed " + Scenes[index].Scene);
    } else if (index == 0) {
        engine::World::Current().SetActiveScene(*scene);
    }
}

bool SceneController::IsReady() const {
    // The sizes differ until `LoadScenes` is called, unless `Scenes` is empty, which counts as
    // ready.
    return _runtimeScenes.size() == Scenes.size() &&
           std::all_of(_runtimeScenes.begin(), _runtimeScenes.end(),
                       [](const RuntimeSceneInfo& info) { return info.Ready; });
}

// Call this once `IsReady` returns true. Scenes that haven't arrived are skipped, and the first
// one makes itself active when it does.
void SceneController::SetActiveScene(std::string_view key) {
    for (size_t i = 0; i < _runtimeScenes.size(); ++i) {
        if (Scenes[i].Key != key || !_runtimeScenes[i].Scene) continue;
        engine::World::Current().SetActiveScene(*_runtimeScenes[i].Scene);
        return;
    }
}

void SceneController::UnloadScenes() {
    for (RuntimeSceneInfo& info : _runtimeScenes) {
        info.Loading.Release();
        if (info.Scene) engine::World::Current().UnloadScene(*info.Scene);
    }
    // With the list empty, another call does nothing, so `LoadScenes` and `OnDestroy` can call
    // this at any time.
    _runtimeScenes.clear();
}

}  // namespace fight
