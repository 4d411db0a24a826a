#include "ui/widgets/buttons/ButtonAction.h"

#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/buttons/ButtonData.h"

namespace ui {

namespace {

base::Task<> Wake(std::shared_ptr<BaseButtonData> button, base::AnyTask task) {
    co_await task.Ended();
    button->SetIsResting(false);
    try {
        if (task.Error()) std::rethrow_exception(task.Error());
    } catch (const base::CancelledError&) {  // there is no error to show
    } catch (...) {
        GameUIManager::SendUIMessage(TrovFailureMessage(std::current_exception()));
    }
}

}  // namespace

void ButtonAction::Rest(BaseButtonData& data, const Start& start) {
    if (data.IsResting()) return;
    // Set this before the action starts, because the action may click the button again.
    data.SetIsResting(true);
    base::AnyTask task;
    try {
        task = start(data);
    } catch (...) {
        data.SetIsResting(false);
        throw;
    }
    if (!task) return static_cast<void>(data.SetIsResting(false));
    base::FireAndForget(Wake(data.shared_from_this(), std::move(task)));
}

}  // namespace ui
