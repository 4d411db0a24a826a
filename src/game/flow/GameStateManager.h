#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/GameServices.h"
#include "game/flow/GameState.h"
#include "game/flow/GameStateContext.h"
#include "game/flow/GameStateTransition.h"

namespace game {

/// Switches between the game's states, one switch at a time. Further requests wait in a queue,
/// which is emptied if a switch fails. The component's node outlives all scenes.
class GameStateManager : public engine::Component, public engine::IGameService {
public:
    static constexpr const char* ServiceName = "GameStateManager";
    using Callback = std::function<void()>;

    /// Returns null if there is no manager.
    static GameStateManager* Instance();
    static GameStateManager& GetOrCreateInstance();

    void Initialize(engine::IGameServiceProvider&) override {}
    void Shutdown() override;
    /// Adds a state, or replaces the one with the same name.
    void AddState(std::unique_ptr<GameState> state);

    GameStateContext& Context() { return _context; }
    /// Returns the current state; during a switch, the one that is being entered.
    GameState& CurrentState() const { return *_currentState; }
    const std::string& CurrentStateName() const { return _currentState->Name(); }
    bool IsTransitioning() const { return _transition.IsTransitioning(); }
    /// Logs an error and returns the null state if the name is unknown.
    GameState& GetState(const std::string& name) const;
    GameStateConfigPtr GetLastConfigForState(const std::string& name) const {
        return GetState(name).Config();
    }
    template <class T>
    GameStateConfigPtr GetLastConfigForState() const {
        return GetLastConfigForState(T::StateName);
    }

    /// Leaves the current state and enters the named one, even if they are the same. If that fails,
    /// switches to the rollback state, if one is given, with the config it had last. Exactly one of
    /// the callbacks is called in any case. Can be called from any thread.
    void SwitchState(std::string name, GameStateConfigPtr config, std::string rollbackName = {},
                     Callback onComplete = {}, Callback onFailed = {});
    template <class T>
    void SwitchState(GameStateConfigPtr config, Callback onComplete = {}, Callback onFailed = {}) {
        SwitchState(T::StateName, std::move(config), {}, std::move(onComplete),
                    std::move(onFailed));
    }
    template <class T, class Rollback>
    void SwitchState(GameStateConfigPtr config, Callback onComplete = {}, Callback onFailed = {}) {
        SwitchState(T::StateName, std::move(config), Rollback::StateName, std::move(onComplete),
                    std::move(onFailed));
    }
    void ReloadCurrentState();

    /// Appends a behavior tree to `text`, for debugging.
    static void DrawNode(std::string& text, const BehaviourNode& node, int depth = 0);

    // Shortcuts to the asset functions of the current state. If there is no manager or the key is
    // empty, they log an error, and callbacks get null.
    template <class T>
    static void LoadAssetAsync(const std::string& key, std::function<void(T*)> callback) {
        if (GameState* state = StateFor("Failed to load asset: ", key)) {
            state->LoadAssetAsync<T>(key, std::move(callback));
        }
    }
    template <class T>
    static T* GetLoadedAsset(const std::string& key) {
        GameState* const state = StateFor("Failed to get loaded asset: ", key);
        return state ? state->GetLoadedAsset<T>(key) : nullptr;
    }
    static void LoadAndInstantiateAsset(const std::string& key, GameState::NodeCallback callback);
    static void InstantiateAsset(const std::string& key, const GameState::NodeCallback& callback);
    static void UnloadAsset(const std::string& key);
    static bool IsAssetLoaded(const std::string& key);

    void OnCreate() override;
    void OnDestroy() override;
    void Update() override;

private:
    struct StateChange {
        std::string StateName;
        GameStateConfigPtr Config;
        std::string RollbackStateName;
        Callback OnStateChangeComplete;
        Callback OnTransitionFailed;
    };

    /// Throws if the trees of the switch can't be built. The current state then stays as it is.
    void Switch(StateChange change);
    void SwitchWithoutCaller(const StateChange& change);
    void SwitchToNextStateInQueue();
    void OnTransitionFailed(const StateChange& change);
    static GameState* StateFor(std::string_view failure, const std::string& key);

    GameStateContext _context{*this};
    GameStateNull _nullState;
    std::map<std::string, std::unique_ptr<GameState>> _states;
    GameState* _currentState = &_nullState;
    std::deque<StateChange> _queuedStates;
    GameStateTransition _transition;
};

}  // namespace game
