#include "economy/brokerage/BrokeragePresentationManager.h"
#include "game/operators/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "game/platform/ZEK.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalItemConfirmation.h"

namespace game {
namespace {

/// Shows what an exchange gave, if there is anything to be seen.
base::Task<> OnTransaction(ui::TrovTransactionLedgerMessage message) {
    if (!message.Transaction) co_return;
    const auto given =
        co_await ManagerOf<economy::BrokeragePresentationManager>().ConvertToPresentation(
            economy::FlattenToFinalGives(*message.Transaction));
    auto* const screens = ui::ScreenManager::Instance();
    if (!given || given->empty() || !screens) co_return;
    const auto data = std::make_shared<ui::ModalItemConfirmationScreenData>();
    data->IgnoreDuplicates = false;
    data->Title = ui::CommonStrings::RewardsText;
    data->Description = "";
    data->Items = *given;
    data->IncludeCancelButton = false;
    data->ConfirmButtonText = ui::CommonStrings::ContinueText;
    data->OnConfirmClicked = [] {};
    screens->ShowOverlay<ui::ModalItemConfirmation>(data);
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
