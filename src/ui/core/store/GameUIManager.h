#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>

#include "base/Observable.h"
#include "base/Task.h"
#include "platform/core/Root.h"
#include "platform/statestore/ReduxStore.h"
#include "ui/core/store/IHome.h"
#include "ui/core/store/RootState.h"
#include "ui/foundation/screens/IUIMessage.h"

namespace ui {

/// A message to the game. Either callback may be empty.
struct UICommand {
    UIMessagePtr Message;
    std::function<void(const IUIMessage&)> OnComplete;
    std::function<void(const IUIMessage&, const std::exception_ptr&)> OnError;
};

/// Connects the game and its interface. The game publishes its state in `Store`, which views read
/// with `RootSelectors`. Views send requests to the game as messages. Main thread, except that
/// messages can be sent on any thread.
class GameUIManager {
public:
    /// Created on first use.
    static GameUIManager& Instance();
    /// After this, `Instance` creates a new instance with the initial state.
    static void Destroy();

    /// The subscribers are called before this returns. A command without a message is ignored.
    static void SendUIMessage(UICommand command);
    /// The callbacks receive the message. `onError` also receives the error as a
    /// `std::exception_ptr`.
    template <std::derived_from<IUIMessage> T, class Complete = std::nullptr_t,
              class Error = std::nullptr_t>
    static void SendUIMessage(T message, Complete onComplete = {}, Error onError = {}) {
        UICommand command{std::make_shared<const T>(std::move(message))};
        if constexpr (!std::is_null_pointer_v<Complete>) {
            command.OnComplete = [onComplete](const IUIMessage& sent) {
                onComplete(static_cast<const T&>(sent));
            };
        }
        if constexpr (!std::is_null_pointer_v<Error>) {
            command.OnError = [onError](const IUIMessage& sent, const std::exception_ptr& error) {
                onError(static_cast<const T&>(sent), error);
            };
        }
        SendUIMessage(std::move(command));
    }
    /// Sends a message and returns a task that ends when the game has handled it. If that fails,
    /// the player is told why and the task is cancelled. `done` is called immediately on success.
    template <std::derived_from<IUIMessage> T>
    static base::Task<> Ask(T message, std::function<void()> done = {}) {
        return Ask(std::make_shared<const T>(std::move(message)), std::move(done));
    }
    static base::Task<> Ask(UIMessagePtr message, std::function<void()> done);
    static base::Observable<UICommand> OnUIMessage();
    /// Emits the messages of type `T`.
    template <class T>
    static base::Observable<T> OnUIMessage() {
        return OnUIMessage().SelectNotNull(
            [](const UICommand& command) { return dynamic_cast<const T*>(command.Message.get()); });
    }

    /// Returns the platform's manager of that type, or null if it doesn't exist or there is no
    /// client.
    template <class T>
    static T* ManagerOfType() {
        const auto root = Instance().Store.State()->ZEKRoot.lock();
        return root ? root->GetManagerOfType<T>() : nullptr;
    }

    /// The ids of the teams in the current or last fight. The left team is the player's own.
    std::optional<uint32_t> LeftTeam, RightTeam;
    std::optional<uint32_t> LocalTeam() const { return LeftTeam; }
    std::optional<uint32_t> EnemyTeam() const { return RightTeam; }
    bool CheckIdIsLocalTeam(uint32_t id) const;

    /// Null outside of the home scene. The scene's controller sets and resets it.
    IHome* Home() const { return _home; }
    void SetHome(IHome* home) { _home = home; }

    platform::ReduxStore<RootState> Store;

private:
    GameUIManager();

    IHome* _home = nullptr;
};

}  // namespace ui
