/*
 * Keeps track of which activities are running for the player and decides whether another one may
 * start. The collection is filled from the server's reply at login and then follows the
 * notifications about starts and ends; each accepted change is published. The limits come from the
 * category configuration, which is forwarded from the assets. The debug methods exchange brokerage
 * entries and don't touch the collection themselves.
 */
#include "pursuits/activities/ActivitiesManager.h"

#include <algorithm>

#include "economy/brokerage/DebugBrokerageManager.h"
#include "platform/core/Root.h"
#include "player/assets/activities/common/activities.pb.h"
#include "player/services/activities/common/activities.pb.h"
#include "player/services/activities/game/v1/activities.pb.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace pursuits {

using namespace player::services::activities::common;
using namespace player::services::activities::game::v1;
using economy::ExchangeResultPtr;
using zek::assets::brokerage::common::NewBrokerageEntry;

namespace {

economy::BrokerageEntryAsset::Message EntryFor(const std::string& category, const std::string& id) {
    // An entry has only a type, an id and a quantity of its own, so the category travels as an
    // extra value under a fixed key.
    auto entry = NewBrokerageEntry(ActivitiesManager::ActivityBrokerType, id, 1);
    auto& extra = *entry.add_extras();
    extra.set_key(ActivitiesManager::CategoryExtraDataKey);
    extra.mutable_value()->set_string_value(category);
    return entry;
}

}  // namespace

ActivitiesManager::ActivitiesManager(platform::Root& root)
    : Manager(root, "activities"), _client{root.CallInvoker()} {}

void ActivitiesManager::Init() {
    _feed.Follow<Notification>([this](const Notification& push) { OnPush(push); });
    _assets.emplace(*this);
    _subs.Add(_assets->AllById().ForwardTo(_categories));
}

// Drops the forwarding of the categories first, then ends the feed in the same way as a logout.
base::Task<> ActivitiesManager::Shut() {
    _subs.Clear();
    return OnLogout();
}

base::Task<> ActivitiesManager::OnLogin() {
    return _feed.Fetch(_client.GetActivities({}).Response(),
                       [this](const GetActivitiesResponse& reply) {
                           // The reply is the complete list, so activities that ended in the
                           // meantime disappear. It is published even if it is empty.
                           _activities.clear();
                           for (const ActivityInfo& info : reply.activities()) {
                               _activities.insert({info.category(), info.activity_i_d()});
                           }
                           Publish();
                       });
}

base::Task<> ActivitiesManager::OnLogout() {
    _feed.End();
    co_return;
}

// Applies a single start or end. An end for an activity that isn't in the collection erases
// nothing but is published all the same.
void ActivitiesManager::OnPush(const Notification& push) {
    const ActivityWithState activity{push.category(), push.activity_i_d()};
    if (push.state_change() == ACTIVITY_STATE_CHANGE_STARTED) {
        _activities.insert(activity);
    } else if (push.state_change() == ACTIVITY_STATE_CHANGE_ENDED) {
        _activities.erase(activity);
    } else {
        Logger().Logf(platform::LogLevel::Error, "Activity with an unknown state change: {0}",
                      push);
        // Returns before Publish, as the collection hasn't changed.
        return;
    }
    Publish();
}

bool ActivitiesManager::CanStartActivity(const std::string& category,
                                         const std::string& activityID) const {
    const auto config = CategoryMap().Find(category);
    // These two refusals come first, so neither a missing limit nor the entitlement can override
    // them: the category must be configured and the activity must not be running.
    if (!config || _activities.contains({category, activityID})) return false;
    // Zero means that the category has no limit.
    if (config->max_active() == 0) return true;
    // The entitlements manager is optional. Without it, the limit simply applies.
    const auto* const entitlements = Root().GetManagerOfType<EntitlementsManager>();
    if (entitlements && entitlements->IsEntitlementActive(BypassCategoryMaxActiveEntitlementID)) {
        return true;
    }
    // Counts only the running activities of this category. With a limit of 2, one running activity
    // allows another and two don't. The limit is widened to a signed 64-bit number to match the
    // signed count.
    return std::ranges::count(_activities, category, &ActivityWithState::Category) <
           int64_t{config->max_active()};
}

base::Task<ExchangeResultPtr> ActivitiesManager::DebugStartActivity(const std::string& category,
                                                                    const std::string& activityID) {
    return economy::DebugGive(Root(), EntryFor(category, activityID));
}

base::Task<ExchangeResultPtr> ActivitiesManager::DebugEndActivity(const std::string& category,
                                                                  const std::string& activityID) {
    // Takes the same entry that DebugStartActivity gives, including the category.
    return economy::DebugTake(Root(), EntryFor(category, activityID));
}

base::Task<ExchangeResultPtr>
ActivitiesManager::DebugGrantActivityCategoryMaxActiveBypassEntitlement() {
    // Grants the entitlement that CanStartActivity checks, which lifts the limit for all
    // categories at once.
    return economy::DebugGive(Root(), NewBrokerageEntry(EntitlementsManager::EntitlementBrokerType,
                                                        BypassCategoryMaxActiveEntitlementID, 1));
}

base::Task<ExchangeResultPtr>
ActivitiesManager::DebugRevokeActivityCategoryMaxActiveBypassEntitlement() {
    return economy::DebugTake(Root(), NewBrokerageEntry(EntitlementsManager::EntitlementBrokerType,
                                                        BypassCategoryMaxActiveEntitlementID, 1));
}

}  // namespace pursuits
