#pragma once

#include <exception>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/Exception.h"
#include "economy/brokerage/ExchangeResult.h"
#include "economy/offers/Offers.h"
#include "engine/services/AppStore.h"
#include "monetization/assets/iap/client/products.pb.h"
#include "monetization/services/iap/game/v1/iap.client.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"

namespace economy {

/// The phone's store doesn't sell it.
class StoreException : public base::Exception {
public:
    using Base = base::Exception;
    using Exception::Exception;
};

/// What the phone's store sells now.
struct ProductWithPricing {
    monetization::assets::iap::client::Product Product;
    std::string Pricing;  ///< the price as the player reads it
};

/// What the player has paid for, and what became of it.
struct Order {
    std::string TransactionID;
    std::string StoreProductId;  ///< may be empty
    std::string ReceiptData;
    double Price = 0;
    std::string Currency;
    std::string PurchaseIntentID;  ///< empty where this device doesn't know it
    std::exception_ptr Error;      ///< why it isn't delivered yet
};

struct CompletedOrder {
    std::shared_ptr<const economy::Order> Order;
    ExchangeResultPtr ExchangeResult;
};

using OrderPtr = std::shared_ptr<const Order>;
using CompletedOrderPtr = std::shared_ptr<const CompletedOrder>;

/// Sells offers for real money. The phone's store takes the payment; the server gives the goods for
/// its receipt, at once or whenever it can, also in a later run of the app, and only then the store
/// is told that the payment is done with. Main thread.
class IAPManager : public platform::Manager,
                   public platform::LoginCallbacks,
                   public IBrokeragePresentationProvider {
public:
    using ProductList = std::vector<ProductWithPricing>;

    explicit IAPManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// Nothing until the phone's store has answered, has failed or is silent for too long.
    base::Observable<ProductList> Products() const { return _products; }
    /// Everything that was paid, after each attempt to deliver it.
    base::Observable<OrderPtr> Orders() const { return _orders; }
    /// What was delivered, each payment once.
    base::Observable<CompletedOrderPtr> CompletedOrders() const { return _completedOrders; }

    /// Null if the player doesn't pay, or only later: the goods come with `CompletedOrders` then.
    /// Fails if they can't be delivered yet.
    base::Task<CompletedOrderPtr> Purchase(OfferInstancePtr instance, std::string pricingId);

    /// None while the product isn't for sale.
    std::optional<std::string> GetProductPrice(const std::string& productId) const;
    base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) override;

private:
    using Product = monetization::assets::iap::client::Product;
    using ProductLists =
        platform::TypedAssetBehaviorSubject<monetization::assets::iap::client::ProductList>;

    /// What the store answers, unless the client is shut before.
    template <class T>
    base::Task<T> Answer(base::Task<T> task) const;

    base::Task<> FetchPricings(std::vector<Product> products);
    /// Delivers whatever is paid and not confirmed.
    base::Task<> VerifyPurchases();
    /// That, after 1 min, 2 min and so on until it succeeds.
    void TryAgainLater();
    void SetValidProducts(ProductList products);
    const ProductWithPricing* FindProduct(const std::string& productId) const;

    /// Delivers what is paid. One attempt at a time for each payment.
    base::Task<CompletedOrderPtr> VerifyOrder(const engine::AppStore::Order& paid);
    base::Task<CompletedOrderPtr> Deliver(std::shared_ptr<Order> order);
    /// Verifies a payment that comes without a purchase here, and logs a failure.
    void VerifyUnasked(const engine::AppStore::Order& paid);
    base::Task<> ConfirmOrder(std::string transactionId);
    base::Task<> CancelIntent(std::string purchaseIntentID, std::string reason);

    void StoreTransactionID(const std::string& transactionId, const std::string& purchaseIntentID);
    void SaveIntents() const;

    const monetization::services::iap::game::v1::InAppPurchaseServiceClient _client;
    const std::string _bundleId;
    std::optional<ProductLists> _productLists;
    int _fetches = 0;
    std::shared_ptr<const ProductList> _validProducts;  ///< null before the first
    const base::ReplaySubject<ProductList> _products;
    const base::Subject<OrderPtr> _orders;
    const base::Subject<CompletedOrderPtr> _completedOrders;
    std::map<std::string, std::string> _intents;  ///< by transactions; of all players of the device
    std::map<std::string, base::Task<CompletedOrderPtr>> _underWay;  ///< by transactions
    base::Subscription _silence;  ///< ends the wait for the first prices
    base::Subscription _retry;
    int _retries = 0;
    base::DisposableCollection _subs;
};

}  // namespace economy
