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

/// Thrown when the phone's store doesn't sell a product.
class StoreException : public base::Exception {
public:
    using Base = base::Exception;
    using Exception::Exception;
};

/// A product that the phone's store currently sells.
struct ProductWithPricing {
    monetization::assets::iap::client::Product Product;
    std::string Pricing;  ///< the localized price
};

/// A payment by the player and its outcome.
struct Order {
    std::string TransactionID;
    std::string StoreProductId;  ///< may be empty
    std::string ReceiptData;
    double Price = 0;
    std::string Currency;
    std::string PurchaseIntentID;  ///< empty if this device doesn't know it
    std::exception_ptr Error;      ///< why the goods couldn't be delivered yet
};

struct CompletedOrder {
    std::shared_ptr<const economy::Order> Order;
    ExchangeResultPtr ExchangeResult;
};

using OrderPtr = std::shared_ptr<const Order>;
using CompletedOrderPtr = std::shared_ptr<const CompletedOrder>;

/// Sells offers for real money. The phone's store takes the payment, and the server delivers the
/// goods in exchange for the receipt. If that fails, it is tried again later, even in another run
/// of the app. Only after the delivery is the payment confirmed to the store. Main thread only.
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

    /// Emits nothing until the phone's store has answered or failed, or a timeout has passed.
    base::Observable<ProductList> Products() const { return _products; }
    /// Emits a payment after each attempt to deliver its goods.
    base::Observable<OrderPtr> Orders() const { return _orders; }
    /// Emits each payment once, when its goods have been delivered.
    base::Observable<CompletedOrderPtr> CompletedOrders() const { return _completedOrders; }

    /// Returns null if the player doesn't pay, or pays later; in that case, the goods arrive
    /// through `CompletedOrders`. Throws if the goods can't be delivered yet.
    base::Task<CompletedOrderPtr> Purchase(OfferInstancePtr instance, std::string pricingId);

    /// Returns nullopt while the product isn't for sale.
    std::optional<std::string> GetProductPrice(const std::string& productId) const;
    base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) override;

private:
    using Product = monetization::assets::iap::client::Product;
    using ProductLists =
        platform::TypedAssetBehaviorSubject<monetization::assets::iap::client::ProductList>;

    /// Waits for the store's answer. Throws `CancelledError` if the client shuts down first.
    template <class T>
    base::Task<T> Answer(base::Task<T> task) const;

    base::Task<> FetchPricings(std::vector<Product> products);
    /// Delivers the goods of all payments that haven't been confirmed yet.
    base::Task<> VerifyPurchases();
    /// Calls `VerifyPurchases` again after 1 min, then after 2 min and so on until it succeeds.
    void TryAgainLater();
    void SetValidProducts(ProductList products);
    const ProductWithPricing* FindProduct(const std::string& productId) const;

    /// Delivers the goods of a payment. Concurrent calls for the same payment share one attempt.
    base::Task<CompletedOrderPtr> VerifyOrder(const engine::AppStore::Order& paid);
    base::Task<CompletedOrderPtr> Deliver(std::shared_ptr<Order> order);
    /// Verifies a payment that doesn't result from a call of `Purchase`, and logs failures.
    void VerifyUnasked(const engine::AppStore::Order& paid);
    base::Task<> ConfirmOrder(std::string transactionId);
    base::Task<> CancelIntent(std::string purchaseIntentID, std::string reason);

    void StoreTransactionID(const std::string& transactionId, const std::string& purchaseIntentID);
    void SaveIntents() const;

    const monetization::services::iap::game::v1::InAppPurchaseServiceClient _client;
    const std::string _bundleId;
    std::optional<ProductLists> _productLists;
    int _fetches = 0;
    std::shared_ptr<const ProductList> _validProducts;  ///< null until the first products are known
    const base::ReplaySubject<ProductList> _products;
    const base::Subject<OrderPtr> _orders;
    const base::Subject<CompletedOrderPtr> _completedOrders;
    /// The intents by transaction, for all players who use this device.
    std::map<std::string, std::string> _intents;
    std::map<std::string, base::Task<CompletedOrderPtr>> _underWay;  ///< by transaction
    base::Subscription _silence;  ///< timeout for the first prices
    base::Subscription _retry;
    int _retries = 0;
    base::DisposableCollection _subs;
};

}  // namespace economy
