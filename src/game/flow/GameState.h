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

/// Base class of the parameters with which a game state is entered.
class IGameStateConfig {
public:
    virtual ~IGameStateConfig() = default;
};
class EmptyGameStateConfig : public IGameStateConfig {};
using GameStateConfigPtr = std::shared_ptr<const IGameStateConfig>;

/// An object that belongs to a game state and is updated with it.
class IGameStateComponent {
public:
    virtual ~IGameStateComponent() = default;
    virtual bool IsInitializing() const = 0;
    virtual bool IsUnInitializing() const = 0;
    /// `Initialize` and `UnInitialize` are called once a frame until no component of the state
    /// reports that it is still initializing or uninitializing.
    virtual void Initialize(GameState& state) = 0;
    virtual void UnInitialize(GameState& state) = 0;
    virtual void Update(GameState& state, GameStateContext& context) = 0;
};

/// A stage of the game's flow, such as the home screen or a fight. It knows how to enter and leave
/// the stage, and owns the assets that are loaded while it lasts. Each class has one instance,
/// whose name is a constant of the class:
///     static constexpr const char* StateName = "GameStateHome";
class GameState {
public:
    explicit GameState(std::string name);
    GameState(const GameState&) = delete;
    virtual ~GameState() = default;

    const std::string& Name() const { return _name; }

    /// Returns the config of the latest switch to this state. Never null.
    const GameStateConfigPtr& Config() const { return _config; }
    /// Returns null if the config is of another class.
    template <class T>
    std::shared_ptr<const T> ConfigAs() const {
        return std::dynamic_pointer_cast<const T>(_config);
    }
    void SetConfig(GameStateConfigPtr config);

    /// Build the trees that enter and leave the state. When a switch starts, both the old state's
    /// exit tree and the new state's enter tree are built before the old state is left.
    virtual BehaviourNodePtr BuildEnterTree(GameStateContext& context);
    virtual BehaviourNodePtr BuildExitTree(GameStateContext& context);
    virtual void OnStateEntered() {}
    /// Destroys the nodes that the state has instantiated and releases its assets.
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
    /// Returns null if the state has no such component.
    template <class T>
    T* GetStateComponent() const {
        return static_cast<T*>(Find(typeid(T)));
    }

    // Assets of the state, which are released when it is left. If an asset can't be loaded, an
    // error is logged and the result is null.
    /// Loads an asset. Concurrent loads of the same key share one asset.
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
    /// Returns true even while the asset is still loading.
    bool IsAssetLoaded(const std::string& key) const;
    bool IsLoadingAssets() const { return !_assets->Loading.empty(); }
    void UnloadAsset(const std::string& key);
    /// Releases the assets in reverse order of loading.
    void UnloadAllAssets();

    // Instances of loaded node assets, which are destroyed when the state is left. If there is no
    // such asset, the callback gets null.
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
    /// Shared with pending loads, which may outlive the state.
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

/// The state of the game while it is in no other state (null object).
class GameStateNull : public GameState {
public:
    static constexpr const char* StateName = "GameStateNull";
    GameStateNull() : GameState(StateName) {}
};

/// Returns the shared tree of states that have nothing to do. It succeeds at once.
const BehaviourNodePtr& EmptyBehaviourTree();

}  // namespace game
