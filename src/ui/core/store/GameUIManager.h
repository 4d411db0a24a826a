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

/// A message on its way to the game. Either callback may be none.
struct UICommand {
    UIMessagePtr Message;
    std::function<void(const IUIMessage&)> OnComplete;
    std::function<void(const IUIMessage&, const std::exception_ptr&)> OnError;
};

/// Where the game and its interface meet. The game tells the interface through the state in
/// `Store`, which views read by `RootSelectors`; views ask the game by messages. Main thread,
/// except that messages may be sent on any.
class GameUIManager {
public:
    /// Made on first use.
    static GameUIManager& Instance();
    /// The next `Instance` begins with a new state.
    static void Destroy();

    /// The subscribers run before this returns. None is ignored.
    static void SendUIMessage(UICommand command);
    /// The callbacks take the message, and the second one the error as a `std::exception_ptr` too.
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
    /// The same for whoever awaits it: the task ends once the game has done what it was asked for.
    /// If that fails the player has read why, and the task is cancelled. `done` runs at the very
    /// moment of success.
    template <std::derived_from<IUIMessage> T>
    static base::Task<> Ask(T message, std::function<void()> done = {}) {
        return Ask(std::make_shared<const T>(std::move(message)), std::move(done));
    }
    static base::Task<> Ask(UIMessagePtr message, std::function<void()> done);
    static base::Observable<UICommand> OnUIMessage();
    /// The messages of that class.
    template <class T>
    static base::Observable<T> OnUIMessage() {
        return OnUIMessage().SelectNotNull(
            [](const UICommand& command) { return dynamic_cast<const T*>(command.Message.get()); });
    }

    /// The platform's manager of that type; null where there is none, or no client.
    template <class T>
    static T* ManagerOfType() {
        const auto root = Instance().Store.State()->ZEKRoot.lock();
        return root ? root->GetManagerOfType<T>() : nullptr;
    }

    /// The ids of the teams in the present or the last fight; the left one is the player's own.
    std::optional<uint32_t> LeftTeam, RightTeam;
    std::optional<uint32_t> LocalTeam() const { return LeftTeam; }
    std::optional<uint32_t> EnemyTeam() const { return RightTeam; }
    bool CheckIdIsLocalTeam(uint32_t id) const;

    /// None outside the home scene, whose controller sets itself and takes itself off.
    IHome* Home() const { return _home; }
    void SetHome(IHome* home) { _home = home; }

    platform::ReduxStore<RootState> Store;

private:
    GameUIManager();

    IHome* _home = nullptr;
};

}  // namespace ui
