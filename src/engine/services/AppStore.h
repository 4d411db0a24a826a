#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "base/Task.h"

namespace engine {

/// The phone's store, which takes the player's money. It hands on a payment again and again until
/// that is confirmed, also in later runs of the app. Main thread.
class AppStore {
public:
    struct Product {
        std::string Id;
        bool IsAvailable = true;
        std::string Price;  ///< as the player is to read it
    };
    /// What the player has paid for. The receipt proves it, to whoever has it: log it nowhere.
    struct Order {
        std::string TransactionId;
        std::string ProductId;  ///< may be empty
        std::string Receipt;
        double Price = 0;
        std::string Currency;  ///< "EUR"
    };
    /// Whom a payment is for. A store notes what it has a place for.
    struct Account {
        std::string Token;  ///< a UUID
        std::string Id;
        std::string ProfileId;
    };
    struct Payment {
        enum States { Paid, Deferred, Failed };
        States State = Failed;
        engine::AppStore::Order Order;  ///< only its transaction's id while it is deferred
        std::string Reason;             ///< why it failed: "UserCancelled"
        std::string Details;
    };

    virtual ~AppStore() = default;

    /// The device's own, or what `SetCurrent` has put in its place until it is given null. A
    /// desktop has none: nothing is for sale there.
    static AppStore& Current();
    static void SetCurrent(std::shared_ptr<AppStore> store);

    virtual base::Task<> Connect() = 0;
    /// The products of these ids that the store knows. While it doesn't answer it is asked again,
    /// after 1 s, 2 s and so on up to 30 s.
    virtual base::Task<std::vector<Product>> FetchProducts(std::vector<std::string> ids) = 0;
    /// Lets the player pay, which may take long.
    virtual base::Task<Payment> Purchase(std::string productId, Account account) = 0;
    /// What is paid while nobody waits for it, such as a payment that was deferred.
    virtual base::Observable<Order> Paid() const = 0;
    /// All that is paid and not confirmed.
    virtual base::Task<std::vector<Order>> FetchPurchases() = 0;
    /// The player has what was paid for.
    virtual base::Task<> Confirm(std::string transactionId) = 0;
};

}  // namespace engine
