/*
 * Loads scenes in steps that span several ticks, either by name from the "scenes/" folder or by an
 * address. Both steps start the load in OnInitialize, publish its progress from OnUpdate until the
 * handle is done, and then decide between success and failure. OnReset drops the handle, so that
 * each run begins without one.
 */
#include "game/steps/flow/SceneSteps.h"

#include "engine/assets/AssetSystem.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "game/downloads/AssetDownloadTelemetry.h"
#include "game/flow/GameStateContext.h"

namespace game {
namespace {

constexpr const char *LoadSceneText = "ID_COMMON_BOOT_BASE_LOAD_SCENE",
                     *LoadCompleteText = "ID_COMMON_BOOT_BASE_LOAD_COMPLETE";

}  // namespace

Behaviour_LoadScene::Behaviour_LoadScene(std::string sceneName)
    : TrovTimedBehaviour("Behaviour_LoadScene", LoadSceneText), _sceneName(std::move(sceneName)) {}

void Behaviour_LoadScene::OnInitialize(GameStateContext& context) {
    TrovTimedBehaviour::OnInitialize(context);
    // A scene that is already in the world isn't loaded again. The handle then stays empty, and
    // the first OnUpdate goes straight on to activate the scene.
    if (!engine::World::Current().FindScene(_sceneName)) {
        _operation = engine::AssetSystem::Current().LoadScene("scenes/" + _sceneName);
    }
}

BehaviourStatus Behaviour_LoadScene::OnUpdate(GameStateContext& context) {
    if (_operation && !_operation.Done()) {
        context.LoadingProgressSubject.OnNext({_operation.Percent(), DEFAULT_LOCALIZED_STRING});
        return BehaviourStatus::Running;
    }
    engine::World& world = engine::World::Current();
    // Success is judged by whether the world has the scene, not by the handle. This covers a scene
    // that was there from the start as well as one just loaded.
    engine::Scene* const scene = world.FindScene(_sceneName);
    if (!scene) {
        engine::Log::Error("Failed to load scene '" + _sceneName + "'");
        return BehaviourStatus::Failed;
    }
    world.SetActiveScene(*scene);
    context.LoadingProgressSubject.OnNext({1.f, LoadCompleteText});
    return BehaviourStatus::Succeeded;
}

void Behaviour_LoadScene::OnReset(BehaviourStatus lastStatus) {
    TrovTimedBehaviour::OnReset(lastStatus);
    // A leftover handle that isn't done would make the next run wait for it, even if the scene is
    // present by then.
    _operation = {};
}

Behaviour_LoadAddressableScene::Behaviour_LoadAddressableScene(std::string sceneAddress,
                                                               LoadSceneMode mode)
    : TrovTimedBehaviour("Behaviour_LoadAddressableScene", LoadSceneText),
      _sceneAddress(std::move(sceneAddress)),
      _loadMode(mode) {}

void Behaviour_LoadAddressableScene::OnInitialize(GameStateContext& context) {
    TrovTimedBehaviour::OnInitialize(context);
    engine::Log::Information("Loading addressable scene '" + _sceneAddress + "'");
    // The second argument is true for Additive, which keeps the present scenes, and false for
    // Single.
    _sceneHandle = engine::AssetSystem::Current().LoadScene(_sceneAddress,
                                                            _loadMode == LoadSceneMode::Additive);
}

BehaviourStatus Behaviour_LoadAddressableScene::OnUpdate(GameStateContext& context) {
    if (_sceneHandle && !_sceneHandle.Done()) {
        context.LoadingProgressSubject.OnNext({_sceneHandle.Percent(), DEFAULT_LOCALIZED_STRING});
        return BehaviourStatus::Running;
    }
    // Here the handle's status decides. The world isn't searched, and this step doesn't set the
    // active scene itself.
    if (_sceneHandle.Status() != engine::AssetStatus::Succeeded) {
        engine::Log::Exception(_sceneHandle.Error(),
                               "Failed to load addressable scene '" + _sceneAddress + "'");
        // The failure is reported with the time since the step began; dividing by one millisecond
        // turns the duration into a plain number, so 1.5 s becomes 1500.
        AssetDownloadTelemetry::SendLoadFailed(
            {.Source = AssetDownloadTelemetry::AssetDownloadFailureSource::LoadScene,
             .AssetKey = _sceneAddress,
             .Fatal = true,
             .ElapsedMilliseconds = ElapsedTime() / std::chrono::milliseconds(1)},
            _sceneHandle.Error());
        return BehaviourStatus::Failed;
    }
    context.LoadingProgressSubject.OnNext({1.f, LoadCompleteText});
    return BehaviourStatus::Succeeded;
}

void Behaviour_LoadAddressableScene::OnReset(BehaviourStatus lastStatus) {
    TrovTimedBehaviour::OnReset(lastStatus);
    _sceneHandle = {};
}

}  // namespace game
