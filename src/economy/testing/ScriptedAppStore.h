#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/services/AppStore.h"

namespace economy {

/// A phone's store whose answers are set by the test. It is the device's store as long as the
/// result of `Install` lives.
class ScriptedAppStore : public engine::AppStore {
public:
    struct Removed {
        ~Removed() { SetCurrent(nullptr); }
    };
    static std::shared_ptr<ScriptedAppStore> Install() {
        const auto store = std::make_shared<ScriptedAppStore>();
        SetCurrent(store);
        return {store.get(), [store, removed = std::make_shared<Removed>()](void*) {}};
    }

    /// The outcome of the next purchase.
    Payment Next;
    std::vector<Product> ForSale;
    bool IsReachable = true;
    /// If set, requests for products wait until this completes.
    std::optional<base::TaskCompletionSource<void>> Silence;
    std::map<std::string, Order> Unconfirmed;  ///< by transaction
    const base::Subject<Order> Cleared;

    void Pay(const Order& order) {
        Unconfirmed[order.TransactionId] = order;
        Cleared.OnNext(order);
    }

    base::Task<> Connect() override { return _never.Task(); }
    base::Task<std::vector<Product>> FetchProducts(std::vector<std::string>) override {
        if (!IsReachable) throw base::IoError("no store");
        if (Silence) co_await Silence->Task();
        co_return ForSale;
    }
    base::Task<Payment> Purchase(std::string productId, Account) override {
        Payment payment = Next;
        payment.Order.ProductId = std::move(productId);
        if (payment.State == Payment::Paid) {
            Unconfirmed[payment.Order.TransactionId] = payment.Order;
        }
        co_return payment;
    }
    base::Observable<Order> Paid() const override { return Cleared; }
    base::Task<std::vector<Order>> FetchPurchases() override {
        std::vector<Order> orders;
        for (const auto& [id, order] : Unconfirmed) orders.push_back(order);
        co_return orders;
    }
    base::Task<> Confirm(std::string transactionId) override {
        Unconfirmed.erase(transactionId);
        co_return;
    }

private:
    const base::TaskCompletionSource<void> _never;
};

}  // namespace economy
