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

/// The flow of the whole game: leads from one state to the next, one switch at a time. The others
/// wait in a queue, which a failed switch empties. A component of a node that outlives all scenes.
class GameStateManager : public engine::Component, public engine::IGameService {
public:
    static constexpr const char* ServiceName = "GameStateManager";
    using Callback = std::function<void()>;

    /// Null when there is none.
    static GameStateManager* Instance();
    static GameStateManager& GetOrCreateInstance();

    void Initialize(engine::IGameServiceProvider&) override {}
    void Shutdown() override;
    /// Replaces one of the same name.
    void AddState(std::unique_ptr<GameState> state);

    GameStateContext& Context() { return _context; }
    /// During a switch the one that is being entered.
    GameState& CurrentState() const { return *_currentState; }
    const std::string& CurrentStateName() const { return _currentState->Name(); }
    bool IsTransitioning() const { return _transition.IsTransitioning(); }
    /// The null state, after an error in the log, for an unknown name.
    GameState& GetState(const std::string& name) const;
    GameStateConfigPtr GetLastConfigForState(const std::string& name) const {
        return GetState(name).Config();
    }
    template <class T>
    GameStateConfigPtr GetLastConfigForState() const {
        return GetLastConfigForState(T::StateName);
    }

    /// Leaves the current state, even for itself, and enters the named one. When that fails, goes
    /// to the rollback state, if one is named, with the config that it had last. One of the
    /// callbacks is called in any case. Any thread.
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

    /// A tree as text, for debugging.
    static void DrawNode(std::string& text, const BehaviourNode& node, int depth = 0);

    // What the current state does with assets, for those who don't know it. Without a state or a
    // key they log an error, and callbacks get null.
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

    /// Throws where the state can't even begin, and then stays in the present one.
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
