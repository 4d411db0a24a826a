#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "screens/brokerage/BrokerageScreen.h"
#include "ui/core/messages/EconomyMessages.h"

namespace game {
namespace {

/// Shows the rewards without waiting for the player to close them. If the session has been lost in
/// the meantime, the player sees a message about that instead.
base::Task<> OnTransaction(ui::TrovTransactionLedgerMessage message) {
    const auto* const login = FindManager<platform::LoginManager>();
    if (login && !login->IsLoggedIn()) co_return;
    co_await ui::BrokerageScreen::ShowIfPresentableAsync(
        std::make_shared<ui::BrokerageData>(message.Transaction));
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
