#include "game/operators/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "game/platform/ZEK.h"
#include "screens/brokerage/BrokerageScreen.h"
#include "ui/core/messages/EconomyMessages.h"

namespace game {
namespace {

/// Doesn't wait for the player.
base::Task<> OnTransaction(ui::TrovTransactionLedgerMessage message) {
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
