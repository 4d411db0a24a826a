#pragma once

#include <exception>
#include <functional>
#include <string>
#include <vector>

#include "engine/assets/AssetHandle.h"
#include "engine/core/Component.h"
#include "engine/core/Scene.h"
#include "render/pipeline/MxRenderingConfig.h"

namespace fight {

class PropsController;

/// Loads the additional scenes of an arena. One of them is active: the first, until another is
/// chosen. The active scene shows its default props, the others those of their state "Off".
class SceneController final : public engine::Component {
public:
    struct SceneInfo {
        std::string Key;
        std::string Scene;      ///< address of the scene
        std::string SceneLod3;  ///< version with less detail, or empty if there is none
        FIELDS(SceneInfo, Key, Scene, SceneLod3)

        const std::string& GetSceneToLoad(render::MxSceneLodId lod) const {
            return lod == render::MxSceneLodId::LOD3 && !SceneLod3.empty() ? SceneLod3 : Scene;
        }
    };
    std::vector<SceneInfo> Scenes;
    OBJECT_FIELDS(SceneController, Component, Scenes)

    /// Returns the level of detail that suits the device, unless the configuration overrides it.
    static render::MxSceneLodId GetDesiredLod();

    /// Called for each scene that can't be loaded.
    using FailureListener =
        std::function<void(const std::string& address, const std::exception_ptr& error)>;

    void LoadScenes(FailureListener onFailed = {});
    void UnloadScenes();
    /// Returns true once all scenes are loaded. Scenes that can't be loaded are logged and skipped.
    bool IsReady() const;
    /// Does nothing for an unknown key.
    void SetActiveScene(std::string_view key);

    void OnDestroy() override { UnloadScenes(); }

private:
    struct RuntimeSceneInfo {
        std::string Address;
        engine::Ref<engine::Scene> Scene;
        engine::AssetHandle<engine::Scene> Loading;
        engine::Ref<PropsController> Props;
        bool Ready = false;
    };

    void OnSceneLoaded(size_t index, engine::Scene* scene);
    void SetActiveScene(const RuntimeSceneInfo& info);
    static void RefreshSceneProps(const RuntimeSceneInfo& info);

    // One entry for each of `Scenes`, or none if they aren't loaded.
    std::vector<RuntimeSceneInfo> _runtimeScenes;
    FailureListener _onFailed;
};

}  // namespace fight
