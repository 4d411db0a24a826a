/*
 * Sells products for real money through Google Play and has the server deliver the goods. Product
 * lists lead to `FetchPricings`, which publishes the products that the store can sell, with their
 * prices. `Purchase` creates an intent on the server, takes the payment and remembers which intent
 * belongs to the transaction. Every paid order then goes through `VerifyOrder` and `Deliver`, and
 * is confirmed to the store only after the server has accepted it. Orders that the store reports
 * by itself take the same path, and failures lead to a later `VerifyPurchases`.
 */
#include "economy/purchases/IAPManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "base/CompositeFormat.h"
#include "base/Operators.h"
#include "base/ScopeGuard.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/offers/OffersManager.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "monetization/services/iap/game/v1/iap.pb.h"
#include "platform/core/Root.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace economy {

using namespace monetization::services::iap::game::v1;
using namespace std::chrono_literals;
using engine::AppStore;
using platform::LogLevel;

namespace {

constexpr auto Store = monetization::assets::iap::common::STORE_GOOGLEPLAY;
constexpr const char* PREFS_KEY_PURCHASE_INTENT_ID = "purchase_intent_ids";

// Parsing doesn't throw here: invalid text gives a discarded value, which isn't an object, so the
// result is an empty map. Entries that aren't strings are skipped.
std::map<std::string, std::string> LoadIntents() {
    const auto json = nlohmann::json::parse(
        engine::Preferences::GetString(PREFS_KEY_PURCHASE_INTENT_ID), nullptr, false);
    std::map<std::string, std::string> intents;
    if (!json.is_object()) return intents;
    for (const auto& [transaction, intent] : json.items()) {
        if (intent.is_string()) intents[transaction] = intent;
    }
    return intents;
}

// Gives a task without a result a value, so that `ConfirmOrder` can pass it through `Answer`.
base::Task<base::Unit> Ended(base::Task<> task) {
    co_await task;
    co_return base::Unit();
}

}  // namespace

// Intents saved by an earlier run are loaded here, before `Init` subscribes to paid orders that
// may need them.
IAPManager::IAPManager(platform::Root& root)
    : Manager(root, "iap"),
      _client{root.CallInvoker()},
      _bundleId(engine::Device::Current().AppId),
      _intents(LoadIntents()) {}

void IAPManager::Init() {
    const std::string assetId = _bundleId + "/" + std::to_string(Store);
    _productLists.emplace(*this);
    // Products of all lists with this id are joined into one vector, and each update starts a new
    // fetch.
    _subs.Add(_productLists->Filter([assetId](const auto& id) { return id.Id() == assetId; })
                  .Subscribe([this](const auto& lists) {
                      std::vector<Product> products;
                      for (const auto& list : lists) {
                          products.insert(products.end(), list.Value->products().begin(),
                                          list.Value->products().end());
                      }
                      (void)FetchPricings(std::move(products));
                  }));
    _subs.Add(AppStore::Current().Paid().Subscribe(
        [this](const AppStore::Order& paid) { VerifyUnasked(paid); }));
    if (auto* const presentation = Root().GetManagerOfType<BrokeragePresentationManager>()) {
        presentation->RegisterBrokeragePresentationProvider(RealMoneyTransactionBrokerageType,
                                                            *this);
    }
}

// The subscriptions and both timers call back through a bare `this`, so they must end here.
base::Task<> IAPManager::Shut() {
    _subs.Clear();
    _silence.End();
    _retry.End();
    co_return;
}

base::Task<> IAPManager::OnLogin() {
    // Don't wait for the store, which may never answer.
    base::FireAndForget(
        AppStore::Current().Connect(), [weak = weak_from_this()](const std::exception_ptr& error) {
            // A weak reference, so a connection attempt that never ends doesn't keep the manager
            // alive.
            if (const auto self = weak.lock()) {
                self->Logger().Logf(LogLevel::Error, "Failed to connect to store: {0}", error);
            }
        });
    if (_validProducts) (void)VerifyPurchases();  // otherwise, `FetchPricings` does it later
    co_return;
}

// Resetting the count makes the next session's first retry wait one minute again.
base::Task<> IAPManager::OnLogout() {
    _retry.End();
    _retries = 0;
    co_return;
}

// Waits for the store only until the root closes, since the store may never answer. Callers must
// then expect `base::CancelledError`.
template <class T>
base::Task<T> IAPManager::Answer(base::Task<T> task) const {
    return base::FirstAsync(base::ToObservable(std::move(task)), Root().Closing());
}

base::Task<> IAPManager::FetchPricings(std::vector<Product> products) {
    const auto hold = Hold();
    // Numbers the fetches so that a late answer can be recognized. If fetch 1 is still waiting
    // when fetch 2 starts, `_fetches` is 2 and the answer to fetch 1 is dropped.
    const int fetch = ++_fetches;
    if (products.empty()) {
        SetValidProducts({});
        co_return;
    }
    // Needed only until something has been published. Later fetches leave the previous prices in
    // place while they wait.
    if (!_validProducts) {
        // Don't let a silent store hold up the offers: show them without the prices in real money.
        _silence = base::Timer(5s).Subscribe([this] {
            Logger().Log(LogLevel::Warn, "The store doesn't respond");
            // This doesn't change `_fetches`, so an answer that comes after the five seconds still
            // replaces the empty list.
            SetValidProducts({});
        });
    }
    ProductList valid;
    try {
        std::vector<std::string> ids;
        for (const Product& product : products) ids.push_back(product.store_product_id());
        const auto found = co_await Answer(AppStore::Current().FetchProducts(std::move(ids)));
        if (fetch != _fetches) co_return;
        for (const AppStore::Product& one : found) {
            // The store knows products by their store id, while `FindProduct` looks them up by our
            // own id.
            const auto product = std::ranges::find(products, one.Id, &Product::store_product_id);
            if (!one.IsAvailable) {
                Logger().Logf(LogLevel::Warn, "Product {0} is not available for purchase", one.Id);
            } else if (product == products.end()) {
                Logger().Logf(LogLevel::Warn, "Product {0} not found in fetched products", one.Id);
            } else {
                valid.push_back({*product, one.Price});
            }
        }
        Logger().Logf(LogLevel::Info, "AddProductsUpdatedAction: total {0}, available {1}",
                      found.size(), valid.size());
    } catch (const std::exception&) {
        // When closing, don't log a failure or publish anything.
        if (Root().Closing().IsCancelled()) co_return;
        Logger().Logf(LogLevel::Error, "Failed to fetch products: {0}", std::current_exception());
        // Publish the previous products, so that nobody keeps waiting for prices.
        if (fetch == _fetches) SetValidProducts(_validProducts ? *_validProducts : ProductList());
        co_return;
    }
    // Nothing has been awaited since `fetch` was checked, so this is still the newest fetch.
    SetValidProducts(std::move(valid));
    (void)VerifyPurchases();
}

base::Task<> IAPManager::VerifyPurchases() {
    const auto hold = Hold();
    // Clears the retry that may have led here. If it stayed set, `TryAgainLater` would return
    // early and schedule nothing.
    _retry.End();
    try {
        const auto purchases = co_await Answer(AppStore::Current().FetchPurchases());
        Logger().Logf(LogLevel::Info, "Fetched purchases: {0}", purchases.size());
        // Errors of one order go to its own callback and don't stop the loop.
        for (const AppStore::Order& paid : purchases) VerifyUnasked(paid);
    } catch (const base::CancelledError&) {
    } catch (const std::exception&) {
        Logger().Logf(LogLevel::Error, "Failed to fetch purchases: {0}", std::current_exception());
        TryAgainLater();
    }
}

// Keeps at most one retry waiting, so several orders that fail together count once. The delay
// grows by a minute each time: 1, 2, 3 and so on, until a confirmation succeeds or the player logs
// out.
void IAPManager::TryAgainLater() {
    if (_retry || Root().Closing().IsCancelled()) return;
    _retry = base::Timer(++_retries * 1min).Subscribe([this] { (void)VerifyPurchases(); });
}

void IAPManager::SetValidProducts(ProductList products) {
    // Stop the timer first, or it could replace these products with an empty list.
    _silence.End();
    // Stored before it is published, so that subscribers who ask for a price already get the new
    // one.
    _validProducts = std::make_shared<const ProductList>(std::move(products));
    _products.OnNext(*_validProducts);
    if (auto* const offers = Root().GetManagerOfType<OffersManager>()) offers->OnPricesChanged();
}

// Null means either that no products have been published yet or that the id isn't among them. The
// pointer leads into the current list, so don't keep it across a `co_await`: `SetValidProducts`
// may replace the list meanwhile.
const ProductWithPricing* IAPManager::FindProduct(const std::string& productId) const {
    if (!_validProducts) return nullptr;
    const auto found = std::ranges::find(*_validProducts, productId,
                                         [](const auto& product) { return product.Product.id(); });
    return found == _validProducts->end() ? nullptr : &*found;
}

std::optional<std::string> IAPManager::GetProductPrice(const std::string& productId) const {
    const auto* const product = FindProduct(productId);
    return product ? std::optional(product->Pricing) : std::nullopt;
}

base::Task<std::optional<PresentationEntries>> IAPManager::TryGetPresentationEntry(
    BrokerageEntryPtr entry, double) {
    const auto hold = Hold();
    // `SetValidProducts` also publishes after a failure or a silent store, so this wait doesn't
    // depend on the store answering.
    co_await base::FirstAsync(Products(), Root().Closing());
    const auto price = GetProductPrice(entry->ID());
    if (entry->Type() != RealMoneyTransactionBrokerageType || !price) co_return std::nullopt;
    co_return PresentationEntries{std::make_shared<StandardPresentationEntry>(
        entry, "", 1, "", "", nullptr, nullptr, *price)};
}

// Throws for bad arguments, an unknown product or a failed server call. Null covers a failed
// payment, a deferred one, and an order whose goods were delivered before. The checks come before
// the intent is created, so a bad request leaves no intent on the server.
base::Task<CompletedOrderPtr> IAPManager::Purchase(OfferInstancePtr instance,
                                                   std::string pricingId) {
    const auto hold = Hold();
    if (!instance || !instance->Asset().has_offer()) throw base::ArgumentError("instance");
    const auto pricing = instance->FindPricing(pricingId);
    if (!pricing) {
        throw base::ArgumentError("Pricing " + pricingId + " not found for offer " +
                                  instance->Asset().offer().id());
    }
    const std::string productId = pricing->Asset().price().i_d();
    if (productId.empty()) {
        throw base::ArgumentError("Product ID not found for pricing " + pricingId);
    }
    const auto* const product = FindProduct(productId);
    if (!product) throw StoreException("Product " + productId + " not found");
    // Copied now, because `product` may dangle after the awaits below.
    const std::string storeProductId = product->Product.store_product_id();

    CreatePurchaseIntentRequest request;
    request.set_store(Store);
    request.set_app_bundle_id(_bundleId);
    auto& offer = *request.mutable_purchase_offer_request();
    offer.set_offer_instance_id(instance->Asset().offer_instance_id());
    offer.set_activation_id(instance->Asset().activation_id());
    offer.set_pricing_id(pricingId);
    offer.set_quantity(1);
    const CreatePurchaseIntentResponse intent =
        co_await _client.CreatePurchaseIntent(std::move(request));

    // The ids from the intent go along with the payment, which ties it to the intent on the
    // store's side.
    const AppStore::Payment payment = co_await Answer(AppStore::Current().Purchase(
        storeProductId, {intent.app_account_token(), intent.obfuscated_account_id(),
                         intent.obfuscated_profile_id()}));
    if (payment.State == AppStore::Payment::Failed) {
        Logger().Logf(LogLevel::Error, "Failed to purchase: {0}", payment.Reason);
        // `CancelIntent` swallows its own errors, so the caller gets null even if the server can't
        // be reached.
        co_await CancelIntent(
            intent.purchase_intent_id(),
            base::CompositeFormat("Failed: code: {0}, msg: {1}", payment.Reason, payment.Details));
        co_return nullptr;
    }
    // Saved before anything else can fail, so the intent is still known if the order is completed
    // later or after a restart.
    StoreTransactionID(payment.Order.TransactionId, intent.purchase_intent_id());
    // Nothing is paid yet. If the store reports the order later, `VerifyUnasked` takes it from
    // there.
    if (payment.State == AppStore::Payment::Deferred) {
        Logger().Logf(LogLevel::Info, "Purchase deferred: {0}", payment.Order.TransactionId);
        co_return nullptr;
    }
    co_return co_await VerifyOrder(payment.Order);
}

base::Task<> IAPManager::CancelIntent(std::string purchaseIntentID, std::string reason) {
    const auto hold = Hold();
    Logger().Logf(LogLevel::Info, "Cancelling purchase intent: {0}, with reason {1}",
                  purchaseIntentID, reason);
    CancelPurchaseIntentRequest request;
    request.set_purchase_intent_id(std::move(purchaseIntentID));
    request.set_reason(std::move(reason));
    try {
        co_await _client.CancelPurchaseIntent(std::move(request));
    } catch (const std::exception&) {
        Logger().Logf(LogLevel::Error, "Failed to cancel purchase intent: {0}",
                      std::current_exception());
    }
}

// The same transaction can arrive from `Purchase`, from `Paid` and from `VerifyPurchases` at once.
// Later callers share the running task, so the server gets one request and all of them get one
// result.
base::Task<CompletedOrderPtr> IAPManager::VerifyOrder(const AppStore::Order& paid) {
    const std::string id = paid.TransactionId;
    if (const auto known = _underWay.find(id); known != _underWay.end()) return known->second;
    // An order without a saved intent is still sent, with an empty hint.
    const auto intent = _intents.find(id);
    auto delivery = Deliver(
        std::make_shared<Order>(Order{id, paid.ProductId, paid.Receipt, paid.Price, paid.Currency,
                                      intent == _intents.end() ? "" : intent->second, nullptr}));
    // If `Deliver` has already finished, its guard has already run, and an entry added now would
    // never be removed.
    if (!delivery.IsDone()) _underWay.emplace(id, delivery);
    return delivery;
}

base::Task<CompletedOrderPtr> IAPManager::Deliver(std::shared_ptr<Order> order) {
    const auto hold = Hold();
    // Runs on success and failure alike, so that a retry can start a new delivery for this
    // transaction.
    const base::ScopeGuard end([this, &order] { _underWay.erase(order->TransactionID); });
    CompletePurchaseIntentRequest request;
    request.set_store_transaction_id(order->TransactionID);
    request.set_store_product_id(order->StoreProductId);
    request.set_receipt(order->ReceiptData);
    request.set_purchase_intent_id_hint(order->PurchaseIntentID);
    request.set_store(Store);
    request.set_app_bundle_id(_bundleId);
    CompletedOrderPtr completed;
    try {
        const CompletePurchaseIntentResponse response =
            co_await _client.CompletePurchaseIntent(std::move(request));
        (void)ConfirmOrder(order->TransactionID);
        if (response.has_exchange_result()) {  // otherwise, the goods were delivered before
            completed = std::make_shared<const CompletedOrder>(CompletedOrder{
                order, std::make_shared<const ExchangeResult>(response.exchange_result())});
            _completedOrders.OnNext(completed);
        }
    } catch (const std::exception&) {
        // Kept in the order, so that subscribers of `_orders` see the failure too.
        order->Error = std::current_exception();
        TryAgainLater();
    }
    _orders.OnNext(order);
    // Rethrown only after the order has been published. `Purchase` passes the error on to its
    // caller, even though a retry is already planned.
    if (order->Error) std::rethrow_exception(order->Error);
    co_return completed;
}

// Nobody awaits these orders, so their outcome is visible only through `_orders` and
// `_completedOrders`. The id is copied, since `paid` may be gone when the error arrives.
void IAPManager::VerifyUnasked(const AppStore::Order& paid) {
    base::FireAndForget(VerifyOrder(paid), [hold = Hold(), this, id = paid.TransactionId](
                                               const std::exception_ptr& error) {
        Logger().Logf(LogLevel::Error, "Failed to complete purchase {0}: {1}", id, error);
    });
}

base::Task<> IAPManager::ConfirmOrder(std::string transactionId) {
    const auto hold = Hold();
    try {
        co_await Answer(Ended(AppStore::Current().Confirm(transactionId)));
    } catch (const base::CancelledError&) {
        // Closing isn't a failure: the saved intent stays for the next run.
        co_return;
    } catch (const std::exception&) {
        Logger().Logf(LogLevel::Error, "Failed to confirm purchase {0}: {1}", transactionId,
                      std::current_exception());
        // The retry fetches the purchases again, and if this one is still among them, it goes
        // through the server once more before the next confirmation.
        TryAgainLater();
        co_return;
    }
    _retries = 0;
    // Forgotten only after the confirmation, so that retries before it still have the hint.
    // Preferences are written only if there was an entry.
    if (_intents.erase(transactionId)) SaveIntents();
}

void IAPManager::StoreTransactionID(const std::string& transactionId,
                                    const std::string& purchaseIntentID) {
    // The first intent stored for a transaction stays, and a repeated call writes nothing.
    if (!_intents.emplace(transactionId, purchaseIntentID).second) return;
    SaveIntents();
    Logger().Logf(LogLevel::Info, "Stored transaction ID {0} for purchase intent {1}",
                  transactionId, purchaseIntentID);
}

// Writes the whole map as one JSON object, the form that `LoadIntents` expects: transaction T1
// with intent P1 becomes {"T1":"P1"}.
void IAPManager::SaveIntents() const {
    engine::Preferences::SetString(PREFS_KEY_PURCHASE_INTENT_ID, nlohmann::json(_intents).dump());
    engine::Preferences::Save();
}

}  // namespace economy
