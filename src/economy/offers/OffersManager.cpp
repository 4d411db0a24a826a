/*
 * Fetches store tabs from the server, turns their offers into objects that can be shown, and
 * streams these to observers. Answers to fetches, saves and group refreshes go through Take(),
 * which stores them in `_tabs`; Show() then builds the instances and Publish() emits them on
 * `_instances`. PurchaseOffer() reads just the exchange result from its answer. Other calls can
 * change `_tabs` during a `co_await`, so code that resumes looks up its tab again and checks that
 * it is still the same. Forget() runs at login, logout and shutdown, so that answers to earlier
 * requests are dropped.
 */
#include "economy/offers/OffersManager.h"

#include <algorithm>

#include "base/ScopeGuard.h"
#include "base/Text.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "monetization/services/offers/game/v1/offers.pb.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/data/AssetManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace economy {

using namespace monetization::assets::offers::client;
using namespace monetization::services::offers::game::v1;
using platform::LogLevel;

namespace {

// The two ids together name the offer for buying, saving and unsaving. A purchase adds its pricing
// and quantity.
PurchaseOfferRequest RequestFor(const OfferInstance& instance) {
    PurchaseOfferRequest request;
    request.set_activation_id(instance.Asset().activation_id());
    request.set_offer_instance_id(instance.Asset().offer_instance_id());
    return request;
}

}  // namespace

OffersManager::OffersManager(platform::Root& root)
    : Manager(root, "offers"), _client{root.CallInvoker()} {}

void OffersManager::Init() {
    _storeTabAssets.emplace(*this);
    _subs.Add(_storeTabAssets->AllById().ForwardTo(_storeTabs));
    // Lets callers of PurchaseOffer() catch a typed exception with the server's details. The
    // method itself doesn't check whether an offer is sold out.
    Root().RegisterException<OfferSoldOutError>(
        [](const auto& status, const OfferSoldOutError& details) {
            return OfferSoldOutException(details, status.message());
        });
    // The manager's fields have no lock, so both push handlers are moved to the main thread.
    const auto& pushes = Root().MustGetManagerOfType<platform::NotificationsManager>();
    _subs.Add(
        pushes.ObserveNotification<OfferPurchasedNotification>().ObserveOnMainThread().Subscribe(
            [this](const auto& push) { OnPurchased(push); }));
    _subs.Add(
        pushes.ObserveNotification<OfferRefreshedNotification>().ObserveOnMainThread().Subscribe(
            [this](const auto& push) { OnRefreshed(push); }));
    // The first id is no change and is skipped. The order of the operators matters: the ids A, A,
    // B yield just B, but with Skip(1) in front the second A would pass as a change.
    _subs.Add(Root()
                  .MustGetManagerOfType<platform::AssetManager>()
                  .DatasetID()
                  .DistinctUntilChanged()
                  .Skip(1)
                  .Subscribe(
                      [this](const std::string& id) {
                          Logger().Logf(LogLevel::Info,
                                        "Dataset changed to {0}, refreshing open store tabs", id);
                          RefreshOpenStoreTabs();
                      },
                      [this](const std::exception_ptr& error) {
                          Logger().Logf(LogLevel::Error,
                                        "Dataset subscription failed; offers will no longer "
                                        "refresh on dataset change: {0}",
                                        error);
                      }));
}

base::Task<> OffersManager::Shut() {
    // Unsubscribing comes first, so that no push or dataset change can start new work after the
    // tabs are cleared.
    _subs.Clear();
    Forget();
    co_return;
}

base::Task<> OffersManager::OnLogin() {
    // Copied because Forget() clears `_tabs`, while the refresh needs the ids and contexts of the
    // tabs.
    const Tabs before = _tabs;
    Forget();
    if (_storeScreenVisible) Refresh(before);  // the screen still observes its tabs
    co_return;
}

base::Task<> OffersManager::OnLogout() {
    Forget();
    co_return;
}

void OffersManager::Forget() {
    // Take() compares this number after its wait, so answers to requests from before this point
    // are discarded.
    ++_login;
    _refreshPending = false;
    _tabs.clear();
    Publish();
}

base::Observable<StoreTabInstancePtr> OffersManager::ObserveOffers(const OfferContext& context,
                                                                   const std::string& storeTabId) {
    LogFailure(FetchIfNeeded(context, storeTabId), "fetch store tabs [" + storeTabId + "]");
    // A list without the tab becomes null and is dropped, so after a logout observers get no empty
    // tab and simply keep what they have.
    return _instances
        .Select([storeTabId](const StoreTabInstances& tabs) {
            const auto found = std::ranges::find(tabs, storeTabId, &StoreTabInstance::StoreTabID);
            return found == tabs.end() ? nullptr : *found;
        })
        .WhereNotNull();
}

base::Observable<std::vector<OfferInstancePtr>> OffersManager::ObserveOfferInstances(
    const OfferContext& context, const std::string& offerID, const std::string& storeTabId) {
    LogFailure(FetchIfNeeded(context, storeTabId), "fetch store tabs [" + storeTabId + "]");
    // The filter waits for the given tab, but the search then covers all published tabs. The
    // result is an empty list if none of them has the offer.
    return _instances
        .Where([storeTabId](const StoreTabInstances& tabs) {
            return std::ranges::find(tabs, storeTabId, &StoreTabInstance::StoreTabID) != tabs.end();
        })
        .Select([offerID](const StoreTabInstances& tabs) {
            std::vector<OfferInstancePtr> instances;
            for (const auto& tab : tabs) {
                for (const OfferGroup& group : tab->OfferGroups) {
                    std::ranges::copy_if(group.Offers, std::back_inserter(instances),
                                         [&](const OfferInstancePtr& offer) {
                                             return offer->Asset().offer().id() == offerID;
                                         });
                }
            }
            return instances;
        });
}

std::optional<base::UtcTime> OffersManager::GetNextRefreshTime(
    const std::string& storeTabId) const {
    const auto tab = _tabs.find(storeTabId);
    return tab == _tabs.end() ? std::nullopt : tab->second.RefreshTime;
}

// The parameters are values because the coroutine may still run when the caller's arguments are
// gone. The result can also be null if a logout clears the tabs during the wait.
base::Task<StoreTabInstancePtr> OffersManager::GetOffers(OfferContext context,
                                                         std::string storeTabId) {
    const auto hold = Hold();
    co_await FetchIfNeeded(context, storeTabId);
    const auto tab = _tabs.find(storeTabId);
    co_return tab == _tabs.end() ? nullptr : tab->second.Instance;
}

// This is no coroutine, so it is done with both references when it returns; Take() gets a copy of
// the context.
base::Task<> OffersManager::FetchIfNeeded(const OfferContext& context,
                                          const std::string& storeTabId) {
    const auto known = _tabs.find(storeTabId);
    if (known != _tabs.end() && known->second.Instance) {
        // A tab without a refresh time stays current until something else replaces it. With one,
        // it counts as stale from that very moment on: a refresh time of 12:00 leads to a request
        // at 12:00.
        const auto& refresh = known->second.RefreshTime;
        const auto now = Root().MustGetManagerOfType<platform::ClockManager>().ServerNow();
        if (!refresh || *refresh > now) return base::Task<>::FromResult();
    }
    // The login number in the key keeps a new login from waiting for an old request, whose answer
    // Take() would drop. A finished task is replaced by a new request. References into a std::map
    // stay valid when other entries are added.
    base::Task<>& asked = _asked[{_login, storeTabId}];  // all observers share one request
    if (!asked || asked.IsDone()) asked = FetchStoreTabs(context, {storeTabId});
    return asked;
}

base::Task<> OffersManager::FetchStoreTabs(const OfferContext& context,
                                           std::vector<std::string> ids) {
    Logger().Logf(LogLevel::Info, "Fetching store tabs [{0}]", base::Join(ids, ", "));
    GetOffersRequest request;
    *request.mutable_context() = context;
    request.mutable_store_tab_ids()->Assign(ids.begin(), ids.end());
    return Take(context, _client.GetOffers(std::move(request)).Response());
}

base::Task<> OffersManager::Take(OfferContext context, base::Task<GetOffersResponse> call) {
    const auto hold = Hold();
    // Both numbers must be taken before the wait, since they describe the moment at which the
    // request was made.
    const int login = _login;
    const int request = ++_requests;
    std::shared_ptr<const GetOffersResponse> response;
    {
        // The guard lowers the count even if the call throws. The block ends before the tabs are
        // presented, so that time isn't counted as waiting for an answer.
        ++_unanswered;
        const base::ScopeGuard answered([this] { --_unanswered; });
        response = std::make_shared<const GetOffersResponse>(co_await std::move(call));
    }
    if (login != _login) co_return;

    std::vector<std::string> ids;
    bool refreshes = false;
    // Tabs that the response doesn't mention stay as they are.
    for (const Message& asset : response->tabs()) {
        Tab& tab = _tabs[asset.store_tab_id()];
        // If request 5 is answered before request 4, the tab already has number 5 and the late
        // answer is skipped. A tab just created here has 0 and accepts any request.
        if (tab.Request > request) continue;
        // The pointer shares ownership of the whole response, in which the tab lives. The old
        // instance is kept, so that observers still have something to see until Show() has built
        // the new one. `Bought` starts empty again.
        tab = {context,      request, MessagePtr(response, &asset), RefreshTimeOf(asset),
               tab.Instance, {}};
        refreshes |= tab.RefreshTime.has_value();
        ids.push_back(asset.store_tab_id());
    }
    if (refreshes) RescheduleLocalNotifications();
    co_await Show(std::move(ids));
}

std::optional<base::UtcTime> OffersManager::RefreshTimeOf(const Message& tab) const {
    const auto now = Root().MustGetManagerOfType<platform::ClockManager>().ServerNow();
    std::optional<base::UtcTime> next;
    for (const auto& group : tab.offer_groups()) {
        if (!group.has_refresh_time()) continue;
        const base::UtcTime time = base::ToUtcTime(group.refresh_time());
        // Picks the earliest time still ahead: at 10:00, the times 9:00, 12:00 and 11:00 give
        // 11:00. Storing a time in the past would make FetchIfNeeded() send a request at each
        // observation.
        if (time > now && (!next || time < *next)) next = time;
    }
    return next;
}

base::Task<> OffersManager::Show(std::vector<std::string> ids) {
    const auto hold = Hold();
    for (const std::string& id : ids) {
        // If the tab changes during the presentation, for example because of a purchase, present it
        // again.
        for (auto tab = _tabs.find(id); tab != _tabs.end();) {
            const MessagePtr asset = tab->second.Asset;
            const StoreTabInstancePtr instance = co_await Present(asset);
            // The old iterator may be invalid after the wait. If the tab is gone, the loop ends;
            // if its message was replaced, the loop runs again with the new one.
            tab = _tabs.find(id);
            if (tab != _tabs.end() && tab->second.Asset == asset) {
                tab->second.Instance = instance;
                break;
            }
        }
    }
    Publish();
}

base::Task<StoreTabInstancePtr> OffersManager::Present(MessagePtr tab) {
    const auto hold = Hold();
    auto shown = std::make_shared<StoreTabInstance>();
    shown->Asset = tab;
    for (const auto& group : tab->offer_groups()) {
        // Empty groups are left out, so positions in `OfferGroups` can differ from those in the
        // message.
        if (group.offers().empty()) continue;
        OfferGroup& to = shown->OfferGroups.emplace_back();
        to.Asset = {tab, &group};
        for (const auto& offer : group.offers()) {
            to.Offers.push_back(co_await Present({tab, &offer}));
        }
    }
    co_return shown;
}

base::Task<OfferInstancePtr> OffersManager::Present(
    std::shared_ptr<const OfferInstance::Message> offer) {
    const auto hold = Hold();
    auto& presentation = Root().MustGetManagerOfType<BrokeragePresentationManager>();
    // The getter of an absent price returns a default message, so `has` must tell the two apart.
    // An absent price gives null, and so does one without entries; IsValid() later distinguishes
    // them by looking at the message.
    const auto present = [&](bool has, const BrokerageEntryAsset::Message& price)
        -> base::Task<BrokeragePresentationManager::Result> {
        if (!has) return base::Task<BrokeragePresentationManager::Result>::FromResult(std::nullopt);
        return presentation.ConvertToPresentation(std::make_shared<const BrokerageEntryAsset>(
            std::shared_ptr<const BrokerageEntryAsset::Message>(offer, &price)));
    };
    const auto first = [](const BrokeragePresentationManager::Result& entries) {
        return entries && !entries->empty() ? entries->front() : nullptr;
    };
    std::vector<PricingPtr> pricings;
    for (const auto& pricing : offer->pricings()) {
        const auto price = first(co_await present(pricing.has_price(), pricing.price()));
        const auto previous =
            first(co_await present(pricing.has_prev_price(), pricing.prev_price()));
        auto shown = std::make_shared<const Pricing>(
            std::shared_ptr<const Pricing::Message>(offer, &pricing), price, previous);
        if (shown->IsValid()) pricings.push_back(std::move(shown));
    }
    auto items =
        co_await presentation.ConvertToPresentation(std::make_shared<const BrokerageListAsset>(
            std::shared_ptr<const BrokerageListAsset::Message>(offer, &offer->items())));
    co_return std::make_shared<const OfferInstance>(offer, std::move(pricings), std::move(items));
}

void OffersManager::Publish() {
    // A tab that hasn't been presented yet is left out instead of being published as null.
    StoreTabInstances instances;
    for (const auto& [id, tab] : _tabs) {
        if (tab.Instance) instances.push_back(tab.Instance);
    }
    _instances.OnNext(std::move(instances));
}

base::Task<ExchangeResultPtr> OffersManager::PurchaseOffer(OfferInstancePtr instance,
                                                           std::string pricingId,
                                                           int32_t quantity) {
    PurchaseOfferRequest request = RequestFor(*instance);
    request.set_pricing_id(std::move(pricingId));
    request.set_quantity(quantity);
    const auto tab = FindByActivation(request.activation_id());
    // Counted before the request is sent, because the push that confirms the purchase may arrive
    // before the response.
    if (tab != _tabs.end()) tab->second.Bought[request.offer_instance_id()] += quantity;
    // The id is copied because the request is moved away below, and the handler still needs it.
    const std::string activationId = request.activation_id();
    const auto hold = Hold();
    try {
        const PurchaseOfferResponse response = co_await _client.PurchaseOffer(std::move(request));
        // The exception is thrown inside the `try`, so a response without a result also refreshes
        // the tab.
        if (!response.has_exchange_result()) {
            throw base::InvalidOperationError(
                "The server's response lacks the result of the purchase");
        }
        co_return std::make_shared<const ExchangeResult>(response.exchange_result());
    } catch (...) {
        // The offer may no longer exist, so fetch the tab again.
        if (const auto now = FindByActivation(activationId); now != _tabs.end()) Refresh({*now});
        throw;
    }
}

// The response contains tabs, so it takes the same path as a fetch. It gets a request number as
// well, which keeps an older, slower answer from undoing the change.
base::Task<> OffersManager::SaveOffer(const OfferContext& context, OfferInstancePtr instance) {
    return Take(context, _client.SaveOffer(RequestFor(*instance)).Response());
}

base::Task<> OffersManager::UnsaveOffer(const OfferContext& context, OfferInstancePtr instance) {
    return Take(context, _client.UnsaveOffer(RequestFor(*instance)).Response());
}

base::Task<> OffersManager::RefreshGroup(const OfferContext& context, const std::string& groupId) {
    GroupRefreshRequest request;
    request.set_group_id(groupId);
    return Take(context, _client.GroupRefresh(std::move(request)).Response());
}

}  // namespace economy
