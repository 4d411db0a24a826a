#include "engine/services/AppStore.h"

namespace engine {
namespace {

class NoAppStore : public AppStore {
public:
    base::Task<> Connect() override { co_return; }
    base::Task<std::vector<Product>> FetchProducts(std::vector<std::string>) override {
        co_return std::vector<Product>();
    }
    base::Task<Payment> Purchase(std::string, Account) override {
        Payment payment;
        // `State` keeps its default, `Failed`, so only the reason has to be filled in.
        payment.Reason = "PurchasingUnavailable";
        co_return payment;
    }
    base::Observable<Order> Paid() const override { return {}; }
    base::Task<std::vector<Order>> FetchPurchases() override { co_return std::vector<Order>(); }
    base::Task<> Confirm(std::string) override { co_return; }
};

std::shared_ptr<AppStore>& Instance() {
    static std::shared_ptr<AppStore> instance = std::make_shared<NoAppStore>();
    return instance;
}

}  // namespace

AppStore& AppStore::Current() { return *Instance(); }
void AppStore::SetCurrent(std::shared_ptr<AppStore> store) {
    // Null leads to a new `NoAppStore`, so `Current` can always dereference the pointer.
    Instance() = store ? std::move(store) : std::make_shared<NoAppStore>();
}

}  // namespace engine
