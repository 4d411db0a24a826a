#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "screens/brokerage/BrokerageScreen.h"
#include "screens/pvp/GameInfo.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/GameUIManager.h"

namespace game {
namespace {

/// Shows the milestones that the player's points have reached, one after the other.
void ShowMilestones() {
    const auto& reached = ui::GameUIManager::Instance().Store.State()->PendingMilestoneRewards;
    if (!reached.empty()) ui::ShowMilestone(reached.front(), ShowMilestones);
}

/// Shows the rewards without waiting for the player to close them. If the session has been lost in
/// the meantime, the player sees a message about that instead.
base::Task<> OnTransaction(ui::TrovTransactionLedgerMessage message) {
    const auto* const login = FindManager<platform::LoginManager>();
    if (login && !login->IsLoggedIn()) co_return;
    const auto data = std::make_shared<ui::BrokerageData>(message.Transaction);
    data->HideCallback = ShowMilestones;
    co_await ui::BrokerageScreen::ShowIfPresentableAsync(data);
}

base::Task<> OnCheckCanTake(ui::TrovCheckBrokerageCanTake message) {
    const auto result =
        co_await ManagerOf<economy::BrokerageManager>().CanTake(message.Costs, true);
    if (message.OnResult) message.OnResult(result);
}

}  // namespace

void TrovTransactionHandlers(Operator& registry) {
    registry.On<ui::TrovTransactionLedgerMessage>(OnTransaction);
    registry.On<ui::TrovCheckBrokerageCanTake>(OnCheckCanTake);
}

}  // namespace game
