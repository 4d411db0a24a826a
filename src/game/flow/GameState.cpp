/*
 * Supplies what every game state shares: default trees that do nothing, a config that is never
 * null, polled components, and a record of assets and node instances. A load enters its handle in
 * the record before waiting, so later loads, lookups and unloads of the key all find the same
 * entry. Instances are made from finished assets in that record and tracked by id. Leaving the
 * state destroys the instances first and then releases the assets they were made from.
 */
#include "game/flow/GameState.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "base/ScopeGuard.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"

namespace game {
namespace {

using engine::Log::Error;
using engine::Log::Information;
using engine::Log::Warning;

class EmptyGameStateBehaviourTree : public BehaviourNode {
public:
    EmptyGameStateBehaviourTree() : BehaviourNode("(EmptyTree)") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }
};

// One shared object stands in for a missing config, so code that reads a state's config needs no
// null check.
const GameStateConfigPtr& EmptyConfig() {
    static const GameStateConfigPtr config = std::make_shared<EmptyGameStateConfig>();
    return config;
}

}  // namespace

const BehaviourNodePtr& EmptyBehaviourTree() {
    static const BehaviourNodePtr tree = std::make_shared<EmptyGameStateBehaviourTree>();
    return tree;
}

GameState::GameState(std::string name) : _name(std::move(name)), _config(EmptyConfig()) {}

// Null is replaced here and in the constructor, which together keep `_config` from ever being
// null.
void GameState::SetConfig(GameStateConfigPtr config) {
    _config = config ? std::move(config) : EmptyConfig();
}

BehaviourNodePtr GameState::BuildEnterTree(GameStateContext&) { return EmptyBehaviourTree(); }
BehaviourNodePtr GameState::BuildExitTree(GameStateContext&) { return EmptyBehaviourTree(); }

// The order matters: the nodes were instantiated from the assets, so they must be gone before the
// assets are released. An override that still needs this cleanup has to call it.
void GameState::OnStateExited() {
    DestroyInstantiatedAssets();
    UnloadAllAssets();
}

// A component must not add or remove components of the same state in its `Update`, because that
// would invalidate the iteration.
void GameState::Update(GameStateContext& context) {
    for (const auto& [_, component] : _components) component->Update(*this, context);
}

// Calls every component before asking whether any is busy. With one component ready at once and
// another busy for three frames, the ready one is initialized again in each of them, so
// `Initialize` must tolerate repeated calls.
BehaviourStatus GameState::InitializeComponents(GameStateContext&) {
    for (const auto& [_, component] : _components) component->Initialize(*this);
    const bool busy = std::ranges::any_of(
        _components, [](const auto& each) { return each.Component->IsInitializing(); });
    return busy ? BehaviourStatus::Running : BehaviourStatus::Succeeded;
}

// Polled like `InitializeComponents`: a component that has finished is still called again while
// another one is busy.
BehaviourStatus GameState::UnInitializeComponents(GameStateContext&) {
    for (const auto& [_, component] : _components) component->UnInitialize(*this);
    const bool busy = std::ranges::any_of(
        _components, [](const auto& each) { return each.Component->IsUnInitializing(); });
    return busy ? BehaviourStatus::Running : BehaviourStatus::Succeeded;
}

// The duplicate check comes before `create`, so a second component of a type is never even
// constructed and the first one keeps its data.
void GameState::Add(std::type_index type, std::unique_ptr<IGameStateComponent> (*create)()) {
    if (Find(type)) {
        Warning(base::CompositeFormat("Component of type {0} already exists in game state '{1}'",
                                      std::string(type.name()), _name));
        return;
    }
    _components.push_back({type, create()});
}

void GameState::Remove(std::type_index type) {
    std::erase_if(_components, [&](const auto& each) { return each.Class == type; });
}

IGameStateComponent* GameState::Find(std::type_index type) const {
    const auto found = std::ranges::find(_components, type, &StateComponent::Class);
    return found == _components.end() ? nullptr : found->Component.get();
}

std::vector<GameState::Asset>::const_iterator GameState::Assets::Find(
    const std::string& key) const {
    return std::ranges::find(All, key, &Asset::Key);
}

// A static coroutine that holds its own reference to the record instead of using `this`, so it can
// finish after the state is gone. A key that is already listed joins the existing load. The
// iterator isn't used after the wait, since the list may have changed by then.
base::Task<engine::Object*> GameState::Load(std::shared_ptr<Assets> assets, std::string key,
                                            engine::AnyAssetHandle (*start)(const std::string&)) {
    if (const auto known = assets->Find(key); known != assets->All.end()) {
        try {
            co_return co_await known->Handle.Task();
        } catch (const base::CancelledError&) {  // unloaded in the meantime
            co_return nullptr;
        }
    }

    assets->Loading.insert(key);
    // Clears the loading mark on each way out, including a cancelled load and an exception.
    const base::ScopeGuard loaded([&] { assets->Loading.erase(key); });
    const engine::AssetHandle<engine::Object> handle(start(key));
    // Listed before the wait, so that a second load of the key joins this one and `UnloadAsset`
    // can find it while it is still pending.
    assets->All.push_back({key, handle});
    try {
        if (engine::Object* const asset = co_await handle.Task()) co_return asset;
    } catch (const base::CancelledError&) {
        co_return nullptr;
    }
    // Remove only failed loads: another load of the same key may have started in the meantime.
    std::erase_if(assets->All, [&](const Asset& asset) {
        return asset.Key == key && (!asset.Handle.Valid() || asset.Handle.Error());
    });
    handle.Release();
    co_return nullptr;
}

// Doesn't wait or start a load. The two messages tell a key that isn't listed from one that is
// listed but has no result.
engine::Object* GameState::FindLoaded(const std::string& key) const {
    const auto found = _assets->Find(key);
    if (found == _assets->All.end()) {
        Error("Asset '" + key + "' not found in loaded assets");
        return nullptr;
    }
    engine::Object* const asset = found->Handle.Result();
    if (!asset) Error("Asset '" + key + "' not loaded successfully");
    return asset;
}

void GameState::LogWrongType(const std::string& key, const char* type) {
    Error(base::CompositeFormat("Asset '{0}' is not of type {1}", key, std::string(type)));
}

engine::AssetHandle<engine::Object> GameState::GetLoadedAssetHandle(const std::string& key) const {
    const auto found = _assets->Find(key);
    if (found != _assets->All.end()) return found->Handle;
    Error("Asset '" + key + "' not found in loaded assets");
    return {};
}

bool GameState::IsAssetLoaded(const std::string& key) const {
    return _assets->Find(key) != _assets->All.end();
}

void GameState::UnloadAsset(const std::string& key) {
    const auto found = _assets->Find(key);
    if (found == _assets->All.end()) {
        Warning("Attempted to unload non-existent asset '" + key + "'.");
        return;
    }
    found->Handle.Release();
    _assets->All.erase(found);
    Information("Asset '" + key + "' unloaded successfully.");
}

// Works from the back of the list, so the latest load goes first. Each key is copied, because
// `UnloadAsset` still logs it after erasing the entry that holds it.
void GameState::UnloadAllAssets() {
    if (_assets->All.empty()) return;
    Information(
        base::CompositeFormat("Unloading all assets for game state '{0}'. Total assets: {1}", _name,
                              static_cast<int>(_assets->All.size())));
    while (!_assets->All.empty()) UnloadAsset(std::string(_assets->All.back().Key));
}

void GameState::LoadAndInstantiateAsset(std::string key, NodeCallback callback) {
    LoadAssetAsync<engine::NodeAsset>(
        key, [this, alive = std::weak_ptr(_isAlive), key,
              callback = std::move(callback)](engine::NodeAsset* loaded) {
            // The load may end after the state has been destroyed. Then `this` is dangling, so
            // nothing more is done and the callback isn't called.
            if (alive.expired()) return;
            if (loaded) return InstantiateAsset(key, callback);
            Error("Failed to load asset '" + key + "': asset not loaded");
            callback(nullptr);
        });
}

// The callback must not be empty, since it is called without a check on success and on failure
// alike.
void GameState::InstantiateAsset(const std::string& key, const NodeCallback& callback) {
    const auto* original = GetLoadedAsset<engine::NodeAsset>(key);
    if (!original) {
        Error("Failed to instantiate asset '" + key + "': asset not loaded");
        return callback(nullptr);
    }
    engine::Node& instance = engine::Instantiate(original->Tree());
    instance.SetName(original->Tree().Name());
    // Recorded before the callback runs, so the callback can already destroy the node by its id.
    _instances.emplace_back(instance.InstanceId(), instance);
    callback(&instance);
}

void GameState::DestroyInstantiatedAsset(int instanceId) {
    const auto found =
        std::ranges::find(_instances, instanceId, [](auto& each) { return each.first; });
    if (found == _instances.end()) {
        Warning(base::CompositeFormat(
            "Attempted to destroy non-existent instantiated asset with instance ID: {0}",
            instanceId));
        return;
    }
    // Destroy the node now, not at the end of the frame: its asset may be released next, and
    // another frame is drawn after that.
    if (found->second) engine::DestroyNow(*found->second);
    // The entry goes even if the node was already destroyed elsewhere and the reference is null.
    // `DestroyInstantiatedAssets` relies on this to reach the end of its loop.
    _instances.erase(found);
}

void GameState::DestroyInstantiatedAssets() {
    while (!_instances.empty()) DestroyInstantiatedAsset(_instances.back().first);
}

}  // namespace game
