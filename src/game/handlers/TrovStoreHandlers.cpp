/*
 * Carries out what the store screens ask for in UI messages: buying, saving or unsaving an offer,
 * buying and selling game store items, and telling the player which resource is missing. OnOffer
 * passes its message to Purchase or Save and reports the outcome to the message's callback. What
 * the player gains is shown through ShowGiven, which sends a ledger message on to that message's
 * own handler. OnShowNsf fills a dialog whose OnBuyMore sends TrovZEKPurchaseGameStoreItems, so
 * that purchase comes back to OnPurchaseItems.
 */
#include <algorithm>
#include <cmath>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/offers/OffersManager.h"
#include "economy/purchases/IAPManager.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/UIMessageOperator.h"
#include "screens/store/ModalNotEnoughResources.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/strings/RefusalNotice.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

using economy::GamestoreManager, economy::OffersManager;

// Awaits the processing of the ledger message, so a caller's callback runs after it. A null result
// sends a message with a null transaction.
base::Task<> ShowGiven(economy::ExchangeResultPtr result) {
    co_await UIMessageOperator::Process(
        ui::TrovTransactionLedgerMessage(result ? result->Gives() : nullptr));
}

// Null if the message has no offer instance. IsPayment then answers false, which leaves the
// message in the queue, and Purchase throws.
economy::PricingPtr PricingOf(const ui::TrovOfferMessage& message) {
    return message.Instance ? message.Instance->FindPricing(message.PricingId) : nullptr;
}

/// Returns true for purchases with real money. They run beside the queue, because the player may
/// take a long time in the phone's store.
bool IsPayment(const ui::TrovOfferMessage& message) {
    const auto pricing = PricingOf(message);
    return message.Type == ui::TrovOfferMessage::OfferType::Purchase && pricing &&
           pricing->IsRealMoney();
}

/// Returns true if the player has received the goods, or is certain to receive them.
base::Task<bool> Purchase(ui::TrovOfferMessage message) {
    const auto pricing = PricingOf(message);
    if (!pricing) {
        throw base::ArgumentError("Pricing not found for offer " +
                                  (message.Instance ? message.Instance->Asset().offer().id() : ""));
    }
    // Real money goes through IAPManager, where a null result becomes false. This branch sends no
    // ledger message and doesn't pass on the quantity.
    if (pricing->IsRealMoney()) {
        co_return co_await ManagerOf<economy::IAPManager>().Purchase(message.Instance,
                                                                     message.PricingId) != nullptr;
    }
    co_await ShowGiven(co_await ManagerOf<OffersManager>().PurchaseOffer(
        message.Instance, message.PricingId, message.Quantity));
    co_return true;
}

/// Saves an offer for later or removes it from the saved ones. Returns false on failure, so that
/// the sender informs the player. Throws only if the server refuses all calls.
base::Task<bool> Save(ui::TrovOfferMessage message) {
    auto& offers = ManagerOf<OffersManager>();
    // OnOffer sends all types except Purchase here, so whatever isn't SaveForLater removes the
    // offer.
    const bool saves = message.Type == ui::TrovOfferMessage::OfferType::SaveForLater;
    try {
        co_await (saves ? offers.SaveOffer(message.Context, message.Instance)
                        : offers.UnsaveOffer(message.Context, message.Instance));
        co_return true;
    } catch (const std::exception&) {
        // A refusal has to leave this coroutine as an exception, so that it reaches the error
        // handling of the registration. Other errors end here as a logged false.
        if (ui::FindRefusalNotice(std::current_exception())) throw;
        engine::Log::Exception(std::current_exception(), "Saving an offer for later");
        co_return false;
    }
}

base::Task<> OnOffer(ui::TrovOfferMessage message) {
    const bool buys = message.Type == ui::TrovOfferMessage::OfferType::Purchase;
    // The conditional evaluates just one of its operands, so the other coroutine is never created.
    // If the chosen one throws, the callback below is skipped and the registered OnError takes
    // over.
    const bool succeeded = co_await (buys ? Purchase(message) : Save(message));
    if (message.Callback) message.Callback(succeeded);
}

/// Returns the same key for repeated requests of the same kind.
std::string KeyOf(const ui::TrovOfferMessage& message) {
    // The type is part of the key, so saving an offer and then unsaving it are two different
    // requests: offer "a1" with pricing "p2" gives "a1 p2 0" for type 0 and "a1 p2 1" for type 1.
    // The quantity is left out, so requests that differ only in it share a key.
    const std::string offer = message.Instance ? message.Instance->Asset().offer_instance_id() : "";
    return offer + " " + message.PricingId + " " + std::to_string(static_cast<int>(message.Type));
}

base::Task<> OnPurchaseItems(ui::TrovZEKPurchaseGameStoreItems message) {
    const auto result =
        co_await ManagerOf<GamestoreManager>().Buy(message.PriceID, message.Quantity);
    // The ledger comes before the success callback. If Buy throws, neither of them happens.
    if (message.ShowLedger) co_await ShowGiven(result);
    if (message.OnPurchaseSuccess) message.OnPurchaseSuccess();
}

base::Task<> OnSell(ui::TrovGamestoreSellMessage message) {
    const auto result = co_await ManagerOf<GamestoreManager>().Sell(message.PriceQuantities);
    // A sender with OnSold presents the result itself, and the ledger is shown only without it.
    if (message.OnSold) {
        message.OnSold(result);
    } else {
        co_await ShowGiven(result);
    }
}

/// Returns where the missing item can be acquired.
base::Task<std::vector<ui::ModalNotEnoughResourcesScreenData::WhereToAcquirePresentable>> SourcesOf(
    economy::BrokerageEntryPtr entry) {
    const auto shown =
        co_await ManagerOf<economy::BrokeragePresentationManager>().ConvertToPresentation(entry);
    // No presentation means an empty list, with which the dialog can still be shown.
    if (!shown || shown->empty()) co_return {};
    co_return shown->front()
        ->TryGetPresentables<ui::ModalNotEnoughResourcesScreenData::WhereToAcquirePresentable>();
}

/// Shows what is missing, and offers it at the first price for which it is sold.
base::Task<> OnShowNsf(ui::TrovZEKMessageShowNsf message) {
    auto& brokerage = ManagerOf<economy::BrokerageManager>();
    const auto data = std::make_shared<ui::ModalNotEnoughResourcesScreenData>();
    data->CostBrokerageEntry = std::make_shared<economy::SimpleBrokerageEntry>(
        message.BrokerType, message.BrokerID, std::trunc(message.QuantityNeeded));
    // Without a known balance, OwnedAmount keeps its default.
    if (const auto balance = brokerage.GetBalance(*data->CostBrokerageEntry)) {
        data->OwnedAmount = economy::WholeQuantity(balance->Balance);
    }
    data->WhereToAcquire = co_await SourcesOf(data->CostBrokerageEntry);
    data->OnCancel = message.OnCancel;
    const auto prices =
        co_await ManagerOf<GamestoreManager>().GetPrices(message.BrokerType, message.BrokerID);
    // Prices without an entry in buy_price are skipped, because the first entry of the costs is
    // read below. If none is left, the dialog opens without costs and without OnBuyMore.
    const auto price = std::ranges::find_if(prices, [](const auto& each) {
        return each->has_buy_price() && each->buy_price().entries_size() > 0;
    });
    if (price != prices.end()) {
        // A copy of the pointer, because OnBuyMore may run long after this coroutine and its list
        // of prices are gone. The assets below point into the same price and share its ownership.
        const GamestoreManager::PricePtr sold = *price;
        const economy::BrokerageEntryAsset unit({sold, &sold->entry()});
        // Rounds up to whole units, so that the purchase covers the need: 250 needed at 100 per
        // unit gives 2.5, so 3 units are bought. With a unit price of 5, the costs are then 15.
        const double count = std::ceil(message.QuantityNeeded / unit.Q());
        const auto costs = Mult(economy::BrokerageListAsset({sold, &sold->buy_price()}), count);
        const auto answer = co_await brokerage.CanTake(costs, true);
        data->ConfirmCosts = costs->BrokerageEntries().front();
        if (!answer.Balances.empty()) data->ConfirmBalance = answer.Balances.front();
        // Captures by value, since the player presses the button after this coroutine has ended.
        // OnPurchaseSuccess travels with the new message, and OnPurchaseItems calls it after the
        // purchase.
        data->OnBuyMore = [sold, count, message] {
            ui::GameUIManager::SendUIMessage(
                ui::TrovZEKPurchaseGameStoreItems(sold->i_d(), count, message.OnPurchaseSuccess),
                nullptr, [message](const auto&, const auto&) {
                    if (message.OnCancel) message.OnCancel();
                });
        };
    }
    const std::string id = "ModalNotEnoughResources";
    ui::ScreenManager::Instance()->ReplaceOverlay(id, id, data);
}

}  // namespace

void TrovStoreHandlers(Operator& registry) {
    // A double tap must not pay twice.
    registry.On<ui::TrovOfferMessage>(OnOffer, {.IsBesideQueue = IsPayment,
                                                .OnError = TellCallback(false),
                                                .RateLimit = RateLimit{RateLimit::Kinds::Dedupe},
                                                .RateLimitKey = KeyOf});
    registry.On<ui::TrovZEKPurchaseGameStoreItems>(OnPurchaseItems);
    // If preparing the dialog fails, there is nothing on the screen that the player could cancel,
    // so the sender gets its OnCancel from here.
    registry.On<ui::TrovZEKMessageShowNsf>(OnShowNsf, {.OnError = [](const auto& message) {
                                               if (message.OnCancel) message.OnCancel();
                                           }});
    registry.On<ui::TrovGamestoreSellMessage>(OnSell);
}

}  // namespace game
