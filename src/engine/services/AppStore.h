#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "base/Task.h"

namespace engine {

/// The phone's app store, in which players pay for products. It delivers a payment again and again,
/// even in later runs of the app, until the payment is confirmed. Main thread only.
class AppStore {
public:
    struct Product {
        std::string Id;
        bool IsAvailable = true;
        std::string Price;  ///< formatted for the player
    };
    /// Something that the player has paid for. Anyone who has the receipt can use it as proof, so
    /// never log it.
    struct Order {
        std::string TransactionId;
        std::string ProductId;  ///< may be empty
        std::string Receipt;
        double Price = 0;
        std::string Currency;  ///< such as "EUR"
    };
    /// The account that a payment is for. Each store records the fields that it supports.
    struct Account {
        std::string Token;  ///< a UUID
        std::string Id;
        std::string ProfileId;
    };
    struct Payment {
        enum States { Paid, Deferred, Failed };
        States State = Failed;
        /// While the payment is deferred, this contains only the transaction's id.
        engine::AppStore::Order Order;
        std::string Reason;  ///< why the payment failed, such as "UserCancelled"
        std::string Details;
    };

    virtual ~AppStore() = default;

    /// Returns the device's own implementation, or the one that was passed to `SetCurrent`. Passing
    /// null restores the device's own. On a desktop, nothing is for sale.
    static AppStore& Current();
    static void SetCurrent(std::shared_ptr<AppStore> store);

    virtual base::Task<> Connect() = 0;
    /// Returns the products with these ids that the store knows. If the store doesn't answer, it is
    /// asked again after 1 s, 2 s and so on up to 30 s.
    virtual base::Task<std::vector<Product>> FetchProducts(std::vector<std::string> ids) = 0;
    /// Lets the player pay, which may take a long time.
    virtual base::Task<Payment> Purchase(std::string productId, Account account) = 0;
    /// Sent for payments that complete while no `Purchase` is waiting for them, such as deferred
    /// ones.
    virtual base::Observable<Order> Paid() const = 0;
    /// Returns everything that has been paid for and isn't confirmed yet.
    virtual base::Task<std::vector<Order>> FetchPurchases() = 0;
    /// Confirms that the player has received what was paid for.
    virtual base::Task<> Confirm(std::string transactionId) = 0;
};

}  // namespace engine
