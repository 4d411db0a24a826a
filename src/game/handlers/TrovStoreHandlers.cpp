#include <algorithm>
#include <cmath>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/offers/OffersManager.h"
#include "economy/purchases/IAPManager.h"
#include "game/operators/HandlerFamilies.h"
#include "game/operators/UIMessageOperator.h"
#include "game/platform/ZEK.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

using economy::GamestoreManager, economy::OffersManager;

base::Task<> ShowGiven(economy::ExchangeResultPtr result) {
    co_await UIMessageOperator::Process(
        ui::TrovTransactionLedgerMessage(result ? result->Gives() : nullptr));
}

/// Whether the player has the goods, or will have them without a doubt.
base::Task<bool> Purchase(ui::TrovOfferMessage message) {
    const auto pricing =
        message.Instance ? message.Instance->FindPricing(message.PricingId) : nullptr;
    if (!pricing) {
        throw base::ArgumentError("Pricing not found for offer " +
                                  (message.Instance ? message.Instance->Asset().offer().id() : ""));
    }
    if (pricing->IsRealMoney()) {
        co_return co_await ManagerOf<economy::IAPManager>().Purchase(message.Instance,
                                                                     message.PricingId) != nullptr;
    }
    co_await ShowGiven(co_await ManagerOf<OffersManager>().PurchaseOffer(
        message.Instance, message.PricingId, message.Quantity));
    co_return true;
}

base::Task<> OnOffer(ui::TrovOfferMessage message) {
    using enum ui::TrovOfferMessage::OfferType;
    bool succeeded = true;
    if (message.Type == Purchase) {
        succeeded = co_await game::Purchase(message);
    } else if (message.Type == SaveForLater) {
        co_await ManagerOf<OffersManager>().SaveOffer(message.Context, message.Instance);
    } else {
        co_await ManagerOf<OffersManager>().UnsaveOffer(message.Context, message.Instance);
    }
    if (message.Callback) message.Callback(succeeded);
}

/// The same for what would be done twice.
std::string KeyOf(const ui::TrovOfferMessage& message) {
    const std::string offer = message.Instance ? message.Instance->Asset().offer_instance_id() : "";
    return offer + " " + message.PricingId + " " + std::to_string(static_cast<int>(message.Type));
}

base::Task<> OnPurchaseItems(ui::TrovZEKPurchaseGameStoreItems message) {
    const auto result =
        co_await ManagerOf<GamestoreManager>().Buy(message.PriceID, message.Quantity);
    if (message.ShowLedger) co_await ShowGiven(result);
    if (message.OnPurchaseSuccess) message.OnPurchaseSuccess();
}

base::Task<> OnSell(ui::TrovGamestoreSellMessage message) {
    const auto result = co_await ManagerOf<GamestoreManager>().Sell(message.PriceQuantities);
    if (message.OnSold) {
        message.OnSold(result);
    } else {
        co_await ShowGiven(result);
    }
}

/// What the player calls the thing.
base::Task<std::string> NameOf(economy::BrokerageEntryPtr entry) {
    const auto shown =
        co_await ManagerOf<economy::BrokeragePresentationManager>().ConvertToPresentation(entry);
    co_return shown && !shown->empty() ? shown->front()->Title : entry->ID();
}

/// Offers the missing amount at the first price for which it is sold, if there is any.
base::Task<> OnShowNsf(ui::TrovZEKMessageShowNsf message) {
    const auto missing = std::make_shared<economy::SimpleBrokerageEntry>(
        message.BrokerType, message.BrokerID, std::trunc(message.QuantityNeeded));
    const auto data = std::make_shared<ui::ModalConfirmationScreenData>();
    data->Title = ui::CommonStrings::GetMoreText;
    data->Description = ui::StringUtils::Format(
        ui::StoreStrings::NsfTopUpPurchaseRequiredWarning, co_await NameOf(missing),
        economy::WholeQuantity(std::ceil(message.QuantityNeeded)));
    data->OnCancelClicked = message.OnCancel;
    const auto prices =
        co_await ManagerOf<GamestoreManager>().GetPrices(message.BrokerType, message.BrokerID);
    const auto price = std::ranges::find_if(prices, [](const auto& each) {
        return each->has_buy_price() && each->buy_price().entries_size() > 0;
    });
    if (price != prices.end()) {
        const GamestoreManager::PricePtr sold = *price;
        const economy::BrokerageEntryAsset unit({sold, &sold->entry()});
        const double count = std::ceil(message.QuantityNeeded / unit.Q());
        data->ConfirmCosts = Mult(economy::BrokerageListAsset({sold, &sold->buy_price()}), count);
        data->BrokerageBalances =
            (co_await ManagerOf<economy::BrokerageManager>().CanTake(data->ConfirmCosts, true))
                .Balances;
        data->ConfirmButtonText = ui::StoreStrings::Buy;
        data->OnConfirmClicked = [sold, count, message] {
            ui::GameUIManager::SendUIMessage(
                ui::TrovZEKPurchaseGameStoreItems(sold->i_d(), count, message.OnPurchaseSuccess));
        };
    }
    // It takes the place of the last one: whoever answered both would buy twice.
    static ui::ModalUtils::Question question;
    question.Close();
    question = ui::ModalUtils::Ask(data);
}

}  // namespace

void TrovStoreHandlers(Operator& registry) {
    // The player may take his time to pay. Whoever taps twice pays once.
    registry.On<ui::TrovOfferMessage>(OnOffer, {.BesideQueue = true,
                                                .OnError = TellCallback(false),
                                                .RateLimit = RateLimit{RateLimit::Kinds::Dedupe},
                                                .RateLimitKey = KeyOf});
    registry.On<ui::TrovZEKPurchaseGameStoreItems>(OnPurchaseItems);
    registry.On<ui::TrovZEKMessageShowNsf>(OnShowNsf);
    registry.On<ui::TrovGamestoreSellMessage>(OnSell);
}

}  // namespace game
