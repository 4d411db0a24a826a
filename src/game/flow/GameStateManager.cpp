/*
 * Runs the switches between game states on the main thread. A request either starts a transition
 * at once or waits in a queue while another one is running. `Update` advances the transition and
 * then the current state. When a transition ends, its callback runs first; then the next queued
 * request starts, or, after a failure, the queue is dropped and the rollback or a retry dialog
 * follows. The static asset functions forward to whichever state is current.
 */
#include "game/flow/GameStateManager.h"

#include "base/CompositeFormat.h"
#include "base/MainThread.h"
#include "engine/core/CreateKept.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

engine::Ref<GameStateManager> instance;

// The status is used as an index, so the names must stay in the order of the enum's values.
const char* NameOf(BehaviourStatus status) {
    constexpr const char* names[] = {"Ready", "Running", "Succeeded", "Failed"};
    return names[static_cast<int>(status)];
}

/// Calls a callback and logs its exceptions, which mustn't prevent the next callback or switch.
void Call(const GameStateManager::Callback& callback, const std::string& state) {
    try {
        if (callback) callback();
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "A callback of the switch to " + state);
    }
}

}  // namespace

GameState& GameStateContext::CurrentState() const { return StateManager.CurrentState(); }

GameStateManager* GameStateManager::Instance() { return instance.Get(); }

GameStateManager& GameStateManager::GetOrCreateInstance() {
    if (instance) return *instance;
    return engine::CreateKept<GameStateManager>("GameStateManager");
}

void GameStateManager::OnCreate() { instance = this; }
void GameStateManager::OnDestroy() { instance = nullptr; }

// Destroys the node that holds this component, so the manager must not be used afterwards.
void GameStateManager::Shutdown() { engine::DestroyNow(SceneNode()); }

void GameStateManager::AddState(std::unique_ptr<GameState> state) {
    // Copied because the state is moved into the map next. A replaced state is destroyed there, so
    // it must not be the current one, to which `_currentState` is a plain pointer.
    const std::string name = state->Name();
    _states[name] = std::move(state);
}

GameState& GameStateManager::GetState(const std::string& name) const {
    const auto found = _states.find(name);
    if (found != _states.end()) return *found->second;
    engine::Log::Error("Failed to find game state for: " + name);
    // Switching to an unknown name therefore enters the null state, and the switch counts as
    // completed.
    return const_cast<GameStateNull&>(_nullState);
}

void GameStateManager::SwitchState(std::string name, GameStateConfigPtr config,
                                   std::string rollbackName, Callback onComplete,
                                   Callback onFailed) {
    StateChange change{std::move(name), std::move(config), std::move(rollbackName),
                       std::move(onComplete), std::move(onFailed)};
    // On the main thread the switch starts before this returns, and an exception from building the
    // trees reaches the caller. From other threads it is posted, and such an exception is logged
    // and reported through `onFailed`.
    if (base::MainThread::IsCurrent()) return Switch(std::move(change));
    base::MainThread::Post([self = engine::Ref(this), change = std::move(change)] {
        if (self) self->SwitchWithoutCaller(change);
    });
}

void GameStateManager::Switch(StateChange change) {
    if (_transition.IsTransitioning()) {
        _queuedStates.push_back(std::move(change));
        return;
    }
    GameState& state = GetState(change.StateName);
    engine::Log::Information("[GameStateManager] Switching to state: " + state.Name());
    // Copied out because the failure lambda below takes `change` by move. The braced list is
    // evaluated from left to right, so the completion lambda still copies an intact name before
    // that.
    const GameStateConfigPtr config = change.Config;
    const Callback onComplete = change.OnStateChangeComplete;
    _transition.Start({*_currentState, state, config,
                       [this, onComplete, name = change.StateName] {
                           Call(onComplete, name);
                           SwitchToNextStateInQueue();
                       },
                       [this, change = std::move(change)] { OnTransitionFailed(change); }},
                      _context);
    // Reached only if `Start` hasn't thrown, so a switch whose trees can't be built leaves the old
    // state current.
    _currentState = &state;
}

void GameStateManager::ReloadCurrentState() {
    SwitchState(CurrentStateName(), _currentState->Config());
}

// Goes on until a transition is running or the queue is empty. With B, B, C waiting, the first B
// starts and ends the loop. Once B is entered, the second B is merely reported as complete,
// whatever its config, and C starts.
void GameStateManager::SwitchToNextStateInQueue() {
    while (!_queuedStates.empty() && !_transition.IsTransitioning()) {
        // Taken off the queue before any callback runs, since a callback may request further
        // switches.
        const StateChange next = std::move(_queuedStates.front());
        _queuedStates.pop_front();
        if (next.StateName != CurrentStateName()) {
            SwitchWithoutCaller(next);
        } else {
            Call(next.OnStateChangeComplete, next.StateName);
        }
    }
}

// For posted and queued requests, whose original caller can no longer catch an exception. It is
// logged and becomes a failure callback, so the queue can go on.
void GameStateManager::SwitchWithoutCaller(const StateChange& change) {
    try {
        Switch(change);
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "Can't switch to " + change.StateName);
        Call(change.OnTransitionFailed, change.StateName);
    }
}

void GameStateManager::OnTransitionFailed(const StateChange& change) {
    _currentState = &_nullState;
    // The queue is emptied before the callbacks run, so requests that they add aren't dropped with
    // the old ones.
    const auto dropped = std::exchange(_queuedStates, {});
    Call(change.OnTransitionFailed, change.StateName);
    for (const StateChange& each : dropped) Call(each.OnTransitionFailed, each.StateName);
    if (!change.RollbackStateName.empty()) {
        // Passes neither a rollback nor callbacks, so a second failure leads to the dialog below
        // instead of another rollback.
        SwitchState(change.RollbackStateName, GetLastConfigForState(change.RollbackStateName));
    } else if (!change.OnTransitionFailed && ui::ScreenManager::Instance()) {
        // Otherwise the player would wait on the loading screen forever.
        ui::ModalUtils::Inform(ui::ErrorStrings::UnexpectedErrorTitle,
                               ui::ErrorStrings::UnexpectedErrorDescription,
                               [self = engine::Ref(this), change] {
                                   // Something else, such as a logout, may have switched since.
                                   if (!self || self->_currentState != &self->_nullState) return;
                                   // Retries with the same config but without callbacks, so if it
                                   // fails again, the dialog is shown again.
                                   self->SwitchState(change.StateName, change.Config);
                               });
    }
}

void GameStateManager::Update() {
    // In the last frame, begin nothing new, such as a download that the player has just declined.
    if (engine::World::Current().HasQuit()) return;
    _transition.Tick(_context);
    // Read after the tick, whose callbacks may have changed it. During a switch this is already
    // the new state, so its components are updated while the trees are still running.
    _currentState->Update(_context);
}

// Writes one line per node, parents before children, with one more tab for each level.
void GameStateManager::DrawNode(std::string& text, const BehaviourNode& node, int depth) {
    text += std::string(depth, '\t') + node.Name() + " (" + NameOf(node.Status()) + ")\n";
    for (const auto& child : node.Children()) DrawNode(text, *child, depth + 1);
}

// During a switch this is the state being entered, so assets requested by its enter steps belong
// to it.
GameState* GameStateManager::StateFor(std::string_view failure, const std::string& key) {
    if (instance && !key.empty()) return &instance->CurrentState();
    engine::Log::Error(std::string(failure) + (instance ? "addressableKey is null or empty"
                                                        : "GameStateManager instance is null"));
    return nullptr;
}

void GameStateManager::LoadAndInstantiateAsset(const std::string& key,
                                               GameState::NodeCallback callback) {
    if (GameState* state = StateFor("Failed to load and instantiate asset: ", key)) {
        state->LoadAndInstantiateAsset(key, std::move(callback));
    } else {
        callback(nullptr);
    }
}

void GameStateManager::InstantiateAsset(const std::string& key,
                                        const GameState::NodeCallback& callback) {
    if (GameState* state = StateFor("Failed to instantiate asset: ", key)) {
        state->InstantiateAsset(key, callback);
    } else {
        callback(nullptr);
    }
}

void GameStateManager::UnloadAsset(const std::string& key) {
    if (GameState* state = StateFor("Failed to unload asset: ", key)) state->UnloadAsset(key);
}

// Answers false without logging if there is no manager or the key is empty.
bool GameStateManager::IsAssetLoaded(const std::string& key) {
    return instance && !key.empty() && instance->CurrentState().IsAssetLoaded(key);
}

}  // namespace game
