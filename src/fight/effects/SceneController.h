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

/// The further scenes of an arena. One of them is the active one: the first, until another is asked
/// for. It shows its default props, and the others theirs of the state "Off".
class SceneController final : public engine::Component {
public:
    struct SceneInfo {
        std::string Key;
        std::string Scene;      ///< its address
        std::string SceneLod3;  ///< with less detail; empty without
        FIELDS(SceneInfo, Key, Scene, SceneLod3)

        const std::string& GetSceneToLoad(render::MxSceneLodId lod) const {
            return lod == render::MxSceneLodId::LOD3 && !SceneLod3.empty() ? SceneLod3 : Scene;
        }
    };
    std::vector<SceneInfo> Scenes;
    OBJECT_FIELDS(SceneController, Component, Scenes)

    /// As much detail as the device bears, unless the config asks for another one.
    static render::MxSceneLodId GetDesiredLod();

    /// Told of each scene that can't be loaded.
    using FailureListener =
        std::function<void(const std::string& address, const std::exception_ptr& error)>;

    void LoadScenes(FailureListener onFailed = {});
    void UnloadScenes();
    /// All are there. One that can't be loaded is logged and done without.
    bool IsReady() const;
    /// Does nothing for an unknown key.
    void SetActiveScene(std::string_view key);

    void OnDestroy() override { UnloadScenes(); }

private:
    struct RuntimeSceneInfo {
        engine::Ref<engine::Scene> Scene;
        engine::AssetHandle<engine::Scene> Loading;
        engine::Ref<PropsController> Props;
        bool Ready = false;
    };

    void OnSceneLoaded(size_t index, engine::Scene* scene);
    void SetActiveScene(const RuntimeSceneInfo& info);
    static void RefreshSceneProps(const RuntimeSceneInfo& info);

    std::vector<RuntimeSceneInfo> _runtimeScenes;  // as long as `Scenes` while they are there
    FailureListener _onFailed;
};

}  // namespace fight
