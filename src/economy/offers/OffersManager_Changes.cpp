/*
 * Keeps the store tabs in `_tabs` up to date after they have been fetched, as purchases, refresh
 * pushes, price changes and the opening of the store screen come in. A recorded purchase is
 * applied to a copy of the tab's asset and shown at once, while changes that can't be worked out
 * locally go through `Refresh`, which fetches tabs again by context. Groups with a used-up offer
 * also supply triggers for local notifications. The tasks started here aren't awaited, so their
 * errors end up in `LogFailure`.
 */
#include <algorithm>

#include "base/Equal.h"
#include "base/Text.h"
#include "economy/offers/OffersManager.h"
#include "platform/core/Root.h"
#include "platform/push/PushNotificationsManager.h"

namespace economy {

using namespace monetization::assets::offers::client;
using platform::LogLevel;

void OffersManager::OnPurchased(const OfferPurchasedNotification& push) {
    Logger().Logf(LogLevel::Debug, "Offer purchased {0}, {1}", push.offer_instance_id(),
                  push.activation_id());
    const auto tab = FindByActivation(push.activation_id());
    if (tab == _tabs.end()) {
        Logger().Logf(LogLevel::Error, "Activation {0} not found", push.activation_id());
        return;
    }
    // If the purchase isn't recorded here, it is unknown whether the tab already includes it. Fetch
    // the tab again.
    int& bought = tab->second.Bought[push.offer_instance_id()];
    if (bought == 0) return Refresh({*tab});
    --bought;
    // Edit a copy and swap it in only once the offer is found. Whoever still holds the old asset
    // doesn't see it change.
    const auto changed = std::make_shared<Message>(*tab->second.Asset);
    for (auto& group : *changed->mutable_offer_groups()) {
        if (group.id() != push.activation_id()) continue;
        const auto offer = std::ranges::find(*group.mutable_offers(), push.offer_instance_id(),
                                             &OfferInstance::Message::offer_instance_id);
        if (offer == group.mutable_offers()->end()) continue;
        // The count stops at zero: 3 becomes 2, but 0 stays 0.
        if (offer->num_available() > 0) offer->set_num_available(offer->num_available() - 1);
        Logger().Logf(LogLevel::Debug, "Offer {0} num available {1}", offer->offer_instance_id(),
                      offer->num_available());
        tab->second.Asset = changed;
        // At zero the group starts to qualify in `GetLocalNotificationMetadata`.
        if (offer->num_available() == 0) RescheduleLocalNotifications();
        // Copied before `Show`, so the later `Refresh` doesn't rely on the iterator.
        const Tabs same = {*tab};
        LogFailure(Show({tab->first}), "show store tabs");
        // A pending response may or may not include this purchase.
        if (_unanswered > 0) Refresh(same);
        return;
    }
    Logger().Logf(LogLevel::Error, "Offer {0} not found in store tab {1}", push.offer_instance_id(),
                  tab->first);
}

void OffersManager::OnRefreshed(const OfferRefreshedNotification& push) {
    const auto tab = push.store_tab_id().empty() ? FindByActivation(push.activation_id())
                                                 : _tabs.find(push.store_tab_id());
    if (tab == _tabs.end()) return;
    Logger().Logf(LogLevel::Debug, "Refreshing store tab {0}", tab->first);
    Refresh({*tab});
}

// Activation ids are compared with offer group ids. The first tab with a matching group wins, and
// `end()` means that there is none.
OffersManager::Tabs::iterator OffersManager::FindByActivation(const std::string& activationId) {
    return std::ranges::find_if(_tabs, [&](const auto& tab) {
        const auto& groups = tab.second.Asset->offer_groups();
        return std::ranges::find(groups, activationId, &OfferGroup::Message::id) != groups.end();
    });
}

void OffersManager::SetStoreScreenVisible(bool visible) {
    // Must be set first, because `RefreshOpenStoreTabs` reads it.
    _storeScreenVisible = visible;
    if (visible && _refreshPending) RefreshOpenStoreTabs();
}

// While the screen is hidden, this only leaves a flag, so several requests end in a single refresh
// when the screen opens.
void OffersManager::RefreshOpenStoreTabs() {
    _refreshPending = !_storeScreenVisible;
    if (_storeScreenVisible) Refresh(_tabs);
}

// Sends one request per distinct context: if tabs A and B share a context and C has another, the
// requests are [A, B] and [C]. Grouping is finished before the first fetch, so the second loop no
// longer reads `tabs`, which may be `_tabs` itself.
void OffersManager::Refresh(const Tabs& tabs) {
    std::vector<std::pair<OfferContext, std::vector<std::string>>> byContext;
    for (const auto& [id, tab] : tabs) {
        auto same = std::ranges::find_if(byContext, [&context = tab.Context](const auto& other) {
            return base::Equal(other.first, context);
        });
        if (same == byContext.end()) same = byContext.insert(same, {tab.Context, {}});
        same->second.push_back(id);
    }
    for (auto& [context, ids] : byContext) {
        // Built before `ids` is moved away.
        const std::string what = "refresh store tabs [" + base::Join(ids, ", ") + "]";
        LogFailure(FetchStoreTabs(context, std::move(ids)), what);
    }
}

void OffersManager::OnPricesChanged() {
    std::vector<std::string> ids;
    for (const auto& [id, tab] : _tabs) ids.push_back(id);
    if (!ids.empty()) LogFailure(Show(std::move(ids)), "show store tabs");
}

base::Task<> OffersManager::GetLocalNotificationMetadata(
    std::map<std::string, platform::LocalNotificationMetadata>& triggers) {
    for (const auto& [id, tab] : _tabs) {
        for (const auto& group : tab.Asset->offer_groups()) {
            // One offer at zero is enough: counts of 0 and 4 qualify, 1 and 4 don't.
            const bool isSoldOut =
                std::ranges::find(group.offers(), 0, &OfferInstance::Message::num_available) !=
                group.offers().end();
            if (!isSoldOut || !group.has_refresh_time()) continue;
            // The key depends only on the group, so a group that appears in two tabs gets one
            // trigger, from the later tab.
            triggers["offers:" + group.id()] = {base::ToUtcTime(group.refresh_time()),
                                                {{"storeTabId", id}, {"groupId", group.id()}}};
        }
    }
    co_return;
}

void OffersManager::RescheduleLocalNotifications() {
    if (auto* const manager = Root().GetManagerOfType<platform::PushNotificationsManager>()) {
        LogFailure(manager->RescheduleLocalNotifications(), "reschedule local notifications");
    }
}

void OffersManager::LogFailure(base::Task<> task, std::string what) {
    // The hold lives as long as the callback, which uses `this`.
    base::FireAndForget(std::move(task), [hold = Hold(), this, what](const auto& error) {
        Logger().Logf(LogLevel::Error, "Failed to {0}: {1}", what, error);
    });
}

}  // namespace economy
