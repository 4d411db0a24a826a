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

/// Thrown when the player has already bought an offer as often as allowed, or it has ended.
class OfferSoldOutException : public platform::CustomException {
public:
    using Base = CustomException;
    using OfferSoldOutError = monetization::assets::offers::client::OfferSoldOutError;

    OfferSoldOutException(const OfferSoldOutError& details, std::string message)
        : CustomException(std::move(message)), Details(details) {}

    const OfferSoldOutError Details;
};

/// Provides the offers in the tabs of the store. A tab is fetched when it is first observed, and
/// again once its offers have changed. Main thread only.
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

    /// The store's tabs as defined by the config data.
    base::Observable<platform::EntityState<std::string, StoreTab>> StoreTabs() const {
        return _storeTabs;
    }

    /// Returns the tab, fetching it unless the known version is up to date. Returns null if there
    /// is no such tab.
    base::Task<StoreTabInstancePtr> GetOffers(OfferContext context, std::string storeTabId);

    // These streams emit the current offers, and again whenever any tab changes. They emit nothing
    // until the tab has been fetched. `context` tells the server what brought the player to the
    // store.
    base::Observable<StoreTabInstancePtr> ObserveOffers(const OfferContext& context,
                                                        const std::string& storeTabId);
    /// Emits all instances of one offer in all known tabs. Starts once the given tab is known.
    base::Observable<std::vector<OfferInstancePtr>> ObserveOfferInstances(
        const OfferContext& context, const std::string& offerID, const std::string& storeTabId);

    /// Returns when the tab's offers change next, or nullopt if that isn't known. After that time,
    /// observing the tab fetches it again.
    std::optional<base::UtcTime> GetNextRefreshTime(const std::string& storeTabId) const;

    /// New config data refreshes the tabs only while the store is visible, otherwise when it is
    /// opened.
    void SetStoreScreenVisible(bool visible);
    /// Called when the prices in real money have changed. Presents all offers again.
    void OnPricesChanged();

    /// Buys an offer for anything except real money, which `IAPManager` handles. The number of
    /// remaining purchases is updated by the push that follows.
    base::Task<ExchangeResultPtr> PurchaseOffer(OfferInstancePtr instance, std::string pricingId,
                                                int32_t quantity);
    // Save an offer for later, or undo that.
    base::Task<> SaveOffer(const OfferContext& context, OfferInstancePtr instance);
    base::Task<> UnsaveOffer(const OfferContext& context, OfferInstancePtr instance);
    /// Replaces the offers of the group with new ones, for which the player pays.
    base::Task<> RefreshGroup(const OfferContext& context, const std::string& groupId);

    base::Task<> GetLocalNotificationMetadata(
        std::map<std::string, platform::LocalNotificationMetadata>& triggers) override;

private:
    using Message = StoreTabInstance::Message;
    using MessagePtr = std::shared_ptr<const Message>;
    using GetOffersResponse = monetization::services::offers::game::v1::GetOffersResponse;

    struct Tab {
        OfferContext Context;  ///< of the request that fetched the tab
        int Request = 0;       ///< its number; responses may arrive out of order
        MessagePtr Asset;
        std::optional<base::UtcTime> RefreshTime;
        StoreTabInstancePtr Instance;  ///< null until it has been presented
        /// How often each offer was bought on this device since the tab was fetched, not counting
        /// purchases that the server has already confirmed with a push.
        std::map<std::string, int> Bought;
    };
    using Tabs = std::map<std::string, Tab>;

    base::Task<> FetchIfNeeded(const OfferContext& context, const std::string& storeTabId);
    base::Task<> FetchStoreTabs(const OfferContext& context, std::vector<std::string> ids);
    /// Fetches the tabs again in the background, with one request for each context.
    void Refresh(const Tabs& tabs);
    void RefreshOpenStoreTabs();

    /// Replaces the known tabs with those of the response.
    base::Task<> Take(OfferContext context, base::Task<GetOffersResponse> call);
    /// Presents the given tabs and then publishes all of them.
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
    /// Runs a task in the background. If it fails, logs "Failed to " followed by `what`.
    void LogFailure(base::Task<> task, std::string what);

    const monetization::services::offers::game::v1::OffersServiceClient _client;
    std::optional<platform::TypedAssetBehaviorSubject<StoreTab>> _storeTabAssets;
    const base::ReplaySubject<platform::EntityState<std::string, StoreTab>> _storeTabs;
    Tabs _tabs;
    const base::BehaviorSubject<StoreTabInstances> _instances;
    /// Requests for single tabs, keyed by login number and tab id.
    std::map<std::pair<int, std::string>, base::Task<>> _asked;
    int _login = 0;  ///< changes with each login and logout
    int _requests = 0, _unanswered = 0;
    bool _storeScreenVisible = false;
    bool _refreshPending = false;
    base::DisposableCollection _subs;
};

}  // namespace economy
