#pragma once

#include <string>
#include <vector>

#include "engine/assets/AssetHandle.h"
#include "engine/core/Component.h"
#include "engine/core/Scene.h"

namespace fight {

/// The further scenes of an arena. One of them is the active one: the first, until another is asked
/// for.
class SceneController final : public engine::Component {
public:
    struct SceneInfo {
        std::string Key;
        std::string Scene;  ///< its address
        FIELDS(SceneInfo, Key, Scene)
    };
    std::vector<SceneInfo> Scenes;
    OBJECT_FIELDS(SceneController, Component, Scenes)

    void LoadScenes();
    void UnloadScenes();
    /// All are there. One that can't be loaded is logged and done without.
    bool IsReady() const;
    /// Does nothing for an unknown key.
    void SetActiveScene(std::string_view key);

    void OnDestroy() override { UnloadScenes(); }

private:
    void OnSceneLoaded(size_t index, engine::Scene* scene);

    struct RuntimeSceneInfo {
        engine::Ref<engine::Scene> Scene;
        engine::AssetHandle<engine::Scene> Loading;
        bool Ready = false;
    };
    std::vector<RuntimeSceneInfo> _runtimeScenes;  // as long as `Scenes` while they are there
};

}  // namespace fight
