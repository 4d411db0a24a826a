#pragma once

#include <string>

#include "engine/assets/AssetHandle.h"
#include "engine/core/Scene.h"
#include "game/flow/TrovBehaviour.h"

namespace game {

/// Replaces all scenes by one that is packed with the program, given by its name.
class Behaviour_LoadScene : public TrovTimedBehaviour {
public:
    explicit Behaviour_LoadScene(std::string sceneName);

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext& context) override;
    void OnReset(BehaviourStatus lastStatus) override;

private:
    const std::string _sceneName;
    engine::AssetHandle<engine::Scene> _operation;
};

enum class LoadSceneMode { Single, Additive };

/// Loads a scene of the asset catalog.
class Behaviour_LoadAddressableScene : public TrovTimedBehaviour {
public:
    explicit Behaviour_LoadAddressableScene(std::string sceneAddress,
                                            LoadSceneMode mode = LoadSceneMode::Single);

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext& context) override;
    void OnReset(BehaviourStatus lastStatus) override;

private:
    const std::string _sceneAddress;
    const LoadSceneMode _loadMode;
    engine::AssetHandle<engine::Scene> _sceneHandle;
};

}  // namespace game
