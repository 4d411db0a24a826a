#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/ExchangeResult.h"
#include "economy/offers/Offers.h"
#include "monetization/assets/offers/client/offers.pb.h"
#include "monetization/services/offers/game/v1/offers.client.h"
#include "monetization/services/offers/game/v1/offers.fwd.h"
#include "platform/core/Errors.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/push/LocalNotifications.h"

namespace economy {

/// The player has bought an offer as often as they may, or was too late.
class OfferSoldOutException : public platform::CustomException {
public:
    using Base = CustomException;
    using OfferSoldOutError = monetization::assets::offers::client::OfferSoldOutError;

    OfferSoldOutException(const OfferSoldOutError& details, std::string message)
        : CustomException(std::move(message)), Details(details) {}

    const OfferSoldOutError Details;
};

/// The store's tabs with what they offer the player. A tab is fetched when somebody looks at it,
/// and again once its offers have changed. Main thread.
class OffersManager : public platform::Manager,
                      public platform::LocalNotificationMetadataProvider,
                      public platform::LoginCallbacks {
public:
    using StoreTab = monetization::assets::offers::client::StoreTab;
    using OfferContext = monetization::assets::offers::common::OfferContext;
    using StoreTabInstances = std::vector<StoreTabInstancePtr>;

    explicit OffersManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The tabs that there are, as the config says.
    base::Observable<platform::EntityState<std::string, StoreTab>> StoreTabs() const {
        return _storeTabs;
    }

    /// The tab, fetched unless it is known and up to date; null where there is none.
    base::Task<StoreTabInstancePtr> GetOffers(OfferContext context, std::string storeTabId);

    // What is offered now, and whenever any tab changes; nothing until the tab has been fetched.
    // `context` tells the server what brought the player to the store.
    base::Observable<StoreTabInstancePtr> ObserveOffers(const OfferContext& context,
                                                        const std::string& storeTabId);
    /// All instances of one offer in all tabs that are known, once that tab is.
    base::Observable<std::vector<OfferInstancePtr>> ObserveOfferInstances(
        const OfferContext& context, const std::string& offerID, const std::string& storeTabId);

    /// When the tab's offers change next; none when that isn't known. Who observes the tab again
    /// then has it fetched.
    std::optional<base::UtcTime> GetNextRefreshTime(const std::string& storeTabId) const;

    /// New config refreshes the tabs, but only while the player looks at the store.
    void SetStoreScreenVisible(bool visible);
    /// Prices in real money are shown otherwise than before, or no longer.
    void OnPricesChanged();

    /// Buys at any price but one in real money, which `IAPManager` takes. How many are left tells
    /// the push that follows.
    base::Task<ExchangeResultPtr> PurchaseOffer(OfferInstancePtr instance, std::string pricingId,
                                                int32_t quantity);
    // Keeps an offer for later, or no longer.
    base::Task<> SaveOffer(const OfferContext& context, OfferInstancePtr instance);
    base::Task<> UnsaveOffer(const OfferContext& context, OfferInstancePtr instance);
    /// Pays for other offers in the group.
    base::Task<> RefreshGroup(const OfferContext& context, const std::string& groupId);

    base::Task<> GetLocalNotificationMetadata(
        std::map<std::string, platform::LocalNotificationMetadata>& triggers) override;

private:
    using Message = StoreTabInstance::Message;
    using MessagePtr = std::shared_ptr<const Message>;
    using GetOffersResponse = monetization::services::offers::game::v1::GetOffersResponse;

    struct Tab {
        OfferContext Context;  ///< with which it was fetched
        int Request = 0;       ///< by which; replies may come in another order
        MessagePtr Asset;
        std::optional<base::UtcTime> RefreshTime;
        StoreTabInstancePtr Instance;  ///< null until it can be shown
        /// How often each offer was bought here since the tab was fetched, whose push is to come.
        std::map<std::string, int> Bought;
    };
    using Tabs = std::map<std::string, Tab>;

    base::Task<> FetchIfNeeded(const OfferContext& context, const std::string& storeTabId);
    base::Task<> FetchStoreTabs(const OfferContext& context, std::vector<std::string> ids);
    /// Asks for the tabs anew, together where the context is the same. Nobody waits.
    void Refresh(const Tabs& tabs);
    void RefreshOpenStoreTabs();

    /// Puts the reply's tabs in the place of those that are known.
    base::Task<> Take(OfferContext context, base::Task<GetOffersResponse> call);
    /// Publishes all tabs once these can be shown as they are now.
    base::Task<> Show(std::vector<std::string> ids);
    base::Task<StoreTabInstancePtr> Present(MessagePtr tab);
    base::Task<OfferInstancePtr> Present(std::shared_ptr<const OfferInstance::Message> offer);
    void Publish();
    std::optional<base::UtcTime> RefreshTimeOf(const Message& tab) const;

    void OnPurchased(const monetization::assets::offers::client::OfferPurchasedNotification& push);
    void OnRefreshed(const monetization::assets::offers::client::OfferRefreshedNotification& push);
    Tabs::iterator FindByActivation(const std::string& activationId);
    void Forget();
    void RescheduleLocalNotifications();
    /// Logs an error of a task for which nobody waits: "Failed to", and then what.
    void LogFailure(base::Task<> task, std::string what);

    const monetization::services::offers::game::v1::OffersServiceClient _client;
    std::optional<platform::TypedAssetBehaviorSubject<StoreTab>> _storeTabAssets;
    const base::ReplaySubject<platform::EntityState<std::string, StoreTab>> _storeTabs;
    Tabs _tabs;
    const base::BehaviorSubject<StoreTabInstances> _instances;
    /// The requests for single tabs, by logins and tabs.
    std::map<std::pair<int, std::string>, base::Task<>> _asked;
    int _login = 0;  ///< another number after each login and logout
    int _requests = 0, _unanswered = 0;
    bool _storeScreenVisible = false;
    bool _refreshPending = false;
    base::DisposableCollection _subs;
};

}  // namespace economy
