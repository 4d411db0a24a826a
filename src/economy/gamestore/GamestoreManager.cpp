/*
 * Publishes the store's prices and sends purchases and sales to the server. `Init` forwards the
 * price assets into `_pricings`, from which the observing methods derive their views. `Buy` and
 * `Sell` for a single price wrap it into a list and call the overload for lists, so each trade
 * takes the same path through `Trade` and returns the server's answer as an `ExchangeResult`.
 */
#include "economy/gamestore/GamestoreManager.h"

#include "base/Operators.h"
#include "platform/core/Root.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace economy {

using namespace services::gamestore::game::v1;

namespace {

// `ids` and `found` must stay parallel, as position links an id to its price. Order is kept, and
// without a match the result is empty.
template <class F>
GamestoreManager::Prices Where(const GamestoreManager::Prices& prices, F test) {
    std::vector<std::string> ids;
    std::vector<GamestoreManager::PricePtr> found;
    for (const auto& price : prices.Entities()) {
        if (!test(price->entry())) continue;
        ids.push_back(price->i_d());
        found.push_back(price);
    }
    return {std::move(ids), std::move(found)};
}

/// Sends a single request for all of them.
template <class Request, class Method>
base::Task<ExchangeResultPtr> Trade(Method method, std::vector<PriceQuantity> priceQuantities) {
    // The parameters are taken by value because the coroutine may suspend, and references could
    // outlive what they refer to.
    Request request;
    request.mutable_price_quantities()->Assign(priceQuantities.begin(), priceQuantities.end());
    const auto result = co_await method(std::move(request));
    co_return std::make_shared<const ExchangeResult>(result);
}

}  // namespace

GamestoreManager::GamestoreManager(platform::Root& root)
    : Manager(root, "gamestore"), _client{root.CallInvoker()} {}

void GamestoreManager::Init() {
    _priceAssets.emplace(*this);
    _subscription = _priceAssets->AllById().ForwardTo(_pricings);
}

base::Task<> GamestoreManager::Shut() {
    _subscription.End();
    co_return;
}

base::Observable<GamestoreManager::PricePtr> GamestoreManager::ObservePricingById(
    const std::string& priceId) const {
    // While no price has this id, observers get an empty pointer rather than silence.
    return _pricings.Select([priceId](const Prices& prices) { return prices.Find(priceId); });
}

base::Observable<GamestoreManager::Prices> GamestoreManager::ObservePricingsForType(
    const std::string& brokerType) const {
    // Captured by value, since the selector runs on later changes, when the argument may be gone.
    // The inner lambda can capture by reference because `Where` is done with it before returning.
    return _pricings.Select([brokerType](const Prices& prices) {
        return Where(prices, [&](const auto& entry) { return entry.type() == brokerType; });
    });
}

base::Observable<GamestoreManager::Prices> GamestoreManager::ObservePricingsForEntry(
    const std::string& brokerType, const std::string& brokerID) const {
    return _pricings.Select([brokerType, brokerID](const Prices& prices) {
        return Where(prices, [&](const auto& entry) {
            return entry.type() == brokerType && entry.i_d() == brokerID;
        });
    });
}

base::Task<std::vector<GamestoreManager::PricePtr>> GamestoreManager::GetPrices(
    std::string brokerType, std::string brokerID) const {
    // Takes one snapshot and ends there; later price changes aren't followed. `Closing()` is
    // passed so that the wait doesn't outlast the root.
    const auto prices =
        co_await base::FirstAsync(ObservePricingsForEntry(brokerType, brokerID), Root().Closing());
    co_return prices.Entities();
}

PriceQuantity GamestoreManager::NewPriceQuantity(std::string priceID, double quantity,
                                                 const PriceContext& priceContext) {
    PriceQuantity one;
    one.set_price_i_d(std::move(priceID));
    one.set_quantity(quantity);
    one.mutable_price_context()->insert(priceContext.begin(), priceContext.end());
    return one;
}

base::Task<ExchangeResultPtr> GamestoreManager::Buy(std::string priceID, double quantity,
                                                    PriceContext priceContext) {
    return Buy({NewPriceQuantity(std::move(priceID), quantity, priceContext)});
}

base::Task<ExchangeResultPtr> GamestoreManager::Buy(std::vector<PriceQuantity> priceQuantities) {
    // `Trade` can't deduce the request type from its arguments, so it is named here.
    return Trade<BuyRequest>(_client.Buy, std::move(priceQuantities));
}

base::Task<ExchangeResultPtr> GamestoreManager::Sell(std::string priceID, double quantity,
                                                     PriceContext priceContext) {
    return Sell({NewPriceQuantity(std::move(priceID), quantity, priceContext)});
}

base::Task<ExchangeResultPtr> GamestoreManager::Sell(std::vector<PriceQuantity> priceQuantities) {
    return Trade<SellRequest>(_client.Sell, std::move(priceQuantities));
}

}  // namespace economy
