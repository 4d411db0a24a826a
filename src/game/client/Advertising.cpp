/*
 * Connects the marketing service to the game's events. `Init` starts the service and the lookup of
 * the advertising id, then subscribes to purchases, consent, age restriction and tutorials. The
 * caller's collection holds these subscriptions, whose handlers run on the main thread. The ids
 * arrive separately and may outlast the root, so their code holds it only weakly.
 */
#include "game/client/Advertising.h"

#include <set>

#include "base/DisposableCollection.h"
#include "base/MainThread.h"
#include "economy/purchases/IAPManager.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/services/Marketing.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "pursuits/tutorials/TutorialsManager.h"

namespace game::Advertising {
namespace {

/// Adds an id to the client's config, on the main thread because the login reads it there.
void SetPlatformId(const std::weak_ptr<platform::Root>& weak, const std::string& key,
                   const std::string& id) {
    // The posted call has its own copies of the arguments. If the root is gone when it runs, the
    // id is dropped.
    base::MainThread::Post([=] {
        if (const auto root = weak.lock()) root->Config().AdditionalPlatformIds[key] = id;
    });
}

// The pointer is passed by value because a coroutine keeps its parameters in its frame, whereas a
// reference could dangle after the first suspension.
base::Task<> AddAdvertisingId(std::weak_ptr<platform::Root> weak) {
    const auto& getId = engine::Device::Current().GetAdvertisingId;
    const std::string id = getId ? co_await getId() : "";
    if (!id.empty()) SetPlatformId(weak, "gaid", id);
    engine::Log::Information("Advertising initialized, idfv: " + id);
}

void ReportPurchase(const economy::Order& order) {
    const auto orElse = [](const std::string& text, const char* otherwise) {
        return text.empty() ? otherwise : text;
    };
    // The price is passed on unchanged, so an order of 4.99 without a currency is reported as 4.99
    // USD.
    engine::Marketing::Current().ReportPurchase(orElse(order.StoreProductId, "unknown"),
                                                orElse(order.TransactionID, "unknown"), order.Price,
                                                orElse(order.Currency, "USD"));
}

/// Reports tutorials as the player completes them, but not those completed before the login.
class TutorialReports {
public:
    void Update(const pursuits::TutorialsManager& tutorials) {
        // The first update with known progress only fills the set, since `wasKnown` is still
        // false. If A and B are completed by then and C follows later, only C is reported. The
        // same happens whenever the progress becomes known again.
        const bool wasKnown = std::exchange(_isKnown, tutorials.IsProgressKnown());
        if (!_isKnown) return;
        for (const auto& [id, progress] : tutorials.CompletedTutorialsMap()) {
            // The insertion has to come first in the condition, so that ids are remembered even
            // when they aren't reported.
            if (!_completed.insert(id.FullAssetID).second || !wasKnown) continue;
            engine::Marketing::Current().ReportTutorial(id.FullAssetID);
        }
    }

private:
    bool _isKnown = false;
    std::set<std::string> _completed;
};

}  // namespace

void Init(platform::Root& root, base::DisposableCollection& subs) {
    const auto weak = root.weak_from_this();
    engine::Marketing::Current().Initialize(
        [weak](const std::string& id) { SetPlatformId(weak, "sdid", id); });
    base::FireAndForget(AddAdvertisingId(weak));

    subs.Add(root.MustGetManagerOfType<economy::IAPManager>()
                 .CompletedOrders()
                 // Errors while reporting must not interrupt the delivery of the purchase.
                 .ObserveOnMainThread()
                 .Subscribe([](const economy::CompletedOrderPtr& completed) {
                     ReportPurchase(*completed->Order);
                 }));

    const auto& login = root.MustGetManagerOfType<platform::LoginManager>();
    // The first value is skipped, so only later ones reach the service. After false and then true,
    // it receives just true.
    subs.Add(
        login.IsMarketingOptInObservable().Skip(1).ObserveOnMainThread().Subscribe([](bool optIn) {
            engine::Log::Information(std::string("Advertising optIn: ") +
                                     (optIn ? "True" : "False"));
            engine::Marketing::Current().SetTracking(optIn);
        }));
    subs.Add(login.IsAgeRestrictedObservable().Skip(1).ObserveOnMainThread().Subscribe(
        [](bool isAgeRestricted) {
            engine::Log::Information(std::string("Advertising isAgeRestricted: ") +
                                     (isAgeRestricted ? "True" : "False"));
            // Only the restriction is passed on. A later false is logged but doesn't lift it.
            if (isAgeRestricted) engine::Marketing::Current().RestrictToChild();
        }));

    const auto& tutorials = root.MustGetManagerOfType<pursuits::TutorialsManager>();
    // The handler refers to the manager, which must therefore outlive the subscription. The shared
    // pointer lets copies of the handler use the same set of completed tutorials.
    subs.Add(tutorials.Changed().ObserveOnMainThread().Subscribe(
        [&tutorials, reports = std::make_shared<TutorialReports>()](base::Unit) {
            reports->Update(tutorials);
        }));
}

void OnLoggedIn(const std::string& playerId) { engine::Marketing::Current().SetUser(playerId); }
void SetAge(int age) { engine::Marketing::Current().SetAge(age); }

}  // namespace game::Advertising
