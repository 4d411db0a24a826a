/*
 * Owns the single store of the interface and passes messages from the views to the game. The
 * instance is created on demand and can be destroyed and created again, which starts over from the
 * initial state. Messages take a separate path through one subject that doesn't belong to the
 * instance.
 */
#include "ui/core/store/GameUIManager.h"

#include "engine/device/Log.h"
#include "ui/core/store/RootReducers.h"

namespace ui {
namespace {

// Never destroyed, since they may be used until the very end of the program.
std::unique_ptr<GameUIManager>& Current() {
    static auto& current = *new std::unique_ptr<GameUIManager>;
    return current;
}

// Lives outside the instance, so subscriptions to messages survive `Destroy`.
const base::Subject<UICommand>& Commands() {
    static const auto& commands = *new base::Subject<UICommand>;
    return commands;
}

}  // namespace

GameUIManager::GameUIManager() : Store(RootReducers::CreateReducers(), RootState::InitialState()) {}

GameUIManager& GameUIManager::Instance() {
    if (!Current()) Current().reset(new GameUIManager);
    return *Current();
}

void GameUIManager::Destroy() { Current().reset(); }

void GameUIManager::SendUIMessage(UICommand command) {
    if (command.Message) Commands().OnNext(command);
}

base::Task<> GameUIManager::Ask(UIMessagePtr message, std::function<void()> done) {
    const base::TaskCompletionSource<> answer;
    SendUIMessage({std::move(message),
                   [answer, done = std::move(done)](const auto&) {
                       // `done` runs first, so its effects are in place before code that awaits
                       // the task continues.
                       if (done) done();
                       answer.TrySetResult();
                   },
                   [answer](const auto&, const auto&) { answer.TrySetCancelled(); }});
    return answer.Task();
}

base::Observable<UICommand> GameUIManager::OnUIMessage() { return Commands(); }

bool GameUIManager::CheckIdIsLocalTeam(uint32_t id) const {
    if (!LeftTeam) {
        engine::Log::Information("LocalPlayerTeam HAS NOT BEEN SET BUT YOU'RE TRYING TO ACCESS IT");
    }
    // An empty optional equals no id, so the result is false while the team is unset.
    return LeftTeam == id;
}

}  // namespace ui
