#pragma once

#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <unordered_set>
#include <vector>

#include "base/Task.h"
#include "engine/assets/AddressableManager.h"
#include "engine/core/Node.h"
#include "game/flow/BehaviourTree.h"

namespace game {

class GameState;

/// What a state is entered with.
class IGameStateConfig {
public:
    virtual ~IGameStateConfig() = default;
};
class EmptyGameStateConfig : public IGameStateConfig {};
using GameStateConfigPtr = std::shared_ptr<const IGameStateConfig>;

/// Lives with a state and is updated with it.
class IGameStateComponent {
public:
    virtual ~IGameStateComponent() = default;
    virtual bool IsInitializing() const = 0;
    virtual bool IsUnInitializing() const = 0;
    /// These are called once a frame for as long as any component is still at it.
    virtual void Initialize(GameState& state) = 0;
    virtual void UnInitialize(GameState& state) = 0;
    virtual void Update(GameState& state, GameStateContext& context) = 0;
};

/// A stage of the game's flow, such as the home screen or a fight: how to enter and to leave it,
/// and what is loaded for as long as it lasts. There is one object of each class, named after it:
///     static constexpr const char* StateName = "GameStateHome";
class GameState {
public:
    explicit GameState(std::string name);
    GameState(const GameState&) = delete;
    virtual ~GameState() = default;

    const std::string& Name() const { return _name; }

    /// What the latest switch to this state brought along; never null.
    const GameStateConfigPtr& Config() const { return _config; }
    /// Null when it is of another class.
    template <class T>
    std::shared_ptr<const T> ConfigAs() const {
        return std::dynamic_pointer_cast<const T>(_config);
    }
    void SetConfig(GameStateConfigPtr config);

    /// Both are asked when a switch starts, before the old state is left.
    virtual BehaviourNodePtr BuildEnterTree(GameStateContext& context);
    virtual BehaviourNodePtr BuildExitTree(GameStateContext& context);
    virtual void OnStateEntered() {}
    /// Destroys what the state has instantiated and releases its assets.
    virtual void OnStateExited();

    // Components.
    void Update(GameStateContext& context);
    BehaviourStatus InitializeComponents(GameStateContext& context);
    BehaviourStatus UnInitializeComponents(GameStateContext& context);
    template <class T>
    void AddComponent() {
        Add(typeid(T), [] { return std::unique_ptr<IGameStateComponent>(new T()); });
    }
    template <class T>
    void RemoveComponent() {
        Remove(typeid(T));
    }
    /// Null when there is none.
    template <class T>
    T* GetStateComponent() const {
        return static_cast<T*>(Find(typeid(T)));
    }

    // Assets that are released when the state is left. What can't be loaded is logged and null.
    /// Several loads of one key share it.
    template <class T>
    base::Task<T*> LoadAssetAsync(std::string key) {
        co_return dynamic_cast<T*>(co_await Load(
            _assets, std::move(key), [](const std::string& key) -> engine::AnyAssetHandle {
                return engine::AddressableManager::Instance().LoadAssetAsync<T>(key);
            }));
    }
    template <class T>
    void LoadAssetAsync(std::string key, std::function<void(T*)> callback) {
        base::FireAndForget(
            LoadAssetAsync<T>(std::move(key)), {},
            std::function<void(T* const&)>([callback = std::move(callback)](T* const& asset) {
                if (callback) callback(asset);
            }));
    }
    template <class T>
    T* GetLoadedAsset(const std::string& key) const {
        engine::Object* const asset = FindLoaded(key);
        T* const typed = dynamic_cast<T*>(asset);
        if (asset && !typed) LogWrongType(key, typeid(T).name());
        return typed;
    }
    engine::AssetHandle<engine::Object> GetLoadedAssetHandle(const std::string& key) const;
    /// Also while it is still loading.
    bool IsAssetLoaded(const std::string& key) const;
    bool IsLoadingAssets() const { return !_assets->Loading.empty(); }
    void UnloadAsset(const std::string& key);
    /// The last one first.
    void UnloadAllAssets();

    // Copies of loaded nodes, which are destroyed when the state is left. The callback gets null
    // when there is none.
    using NodeCallback = std::function<void(engine::Node*)>;
    void LoadAndInstantiateAsset(std::string key, NodeCallback callback);
    void InstantiateAsset(const std::string& key, const NodeCallback& callback);
    void DestroyInstantiatedAsset(int instanceId);
    void DestroyInstantiatedAssets();

private:
    struct Asset {
        std::string Key;
        engine::AssetHandle<engine::Object> Handle;
    };
    /// Shared with the loads under way, which may outlive the state.
    struct Assets {
        std::vector<Asset> All;  // in the order in which their loads started
        std::unordered_set<std::string> Loading;

        std::vector<Asset>::const_iterator Find(const std::string& key) const;
    };
    struct StateComponent {
        std::type_index Class;
        std::unique_ptr<IGameStateComponent> Component;
    };

    void Add(std::type_index type, std::unique_ptr<IGameStateComponent> (*create)());
    void Remove(std::type_index type);
    IGameStateComponent* Find(std::type_index type) const;

    static base::Task<engine::Object*> Load(std::shared_ptr<Assets> assets, std::string key,
                                            engine::AnyAssetHandle (*start)(const std::string&));
    engine::Object* FindLoaded(const std::string& key) const;
    static void LogWrongType(const std::string& key, const char* type);

    const std::string _name;
    GameStateConfigPtr _config;
    std::vector<StateComponent> _components;
    const std::shared_ptr<Assets> _assets = std::make_shared<Assets>();
    std::vector<std::pair<int, engine::Ref<engine::Node>>> _instances;  // by instance id
    const std::shared_ptr<bool> _isAlive = std::make_shared<bool>(true);
};

/// Stands for the absence of a state.
class GameStateNull : public GameState {
public:
    static constexpr const char* StateName = "GameStateNull";
    GameStateNull() : GameState(StateName) {}
};

/// The tree of a state that has nothing to do. There is one.
const BehaviourNodePtr& EmptyBehaviourTree();

}  // namespace game
