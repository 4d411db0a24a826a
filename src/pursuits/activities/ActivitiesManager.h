#pragma once

#include <compare>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/ExchangeResult.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "player/assets/activities/common/activities.fwd.h"
#include "player/services/activities/common/activities.fwd.h"
#include "player/services/activities/game/v1/activities.client.h"

namespace pursuits {

/// Something that the player has started and not yet finished, such as a mission. The id is unique
/// within the category.
struct ActivityWithState {
    std::string Category;
    std::string ID;

    auto operator<=>(const ActivityWithState&) const = default;
};

/// Tracks the running activities and whether another one can start: the config data limits the
/// number in each category. The server sends the activities at each login, and whenever one starts
/// or ends. Main thread.
class ActivitiesManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using List = std::vector<ActivityWithState>;
    using Category = player::assets::activities::common::Category;
    using Categories = platform::EntityState<std::string, Category>;

    static constexpr const char* ActivityBrokerType = "pab";
    static constexpr const char* CategoryExtraDataKey = "cat";
    /// While the player has this entitlement, there is no limit in any category.
    static constexpr const char* BypassCategoryMaxActiveEntitlementID =
        "player.activities.bypass_category_max_active";

    explicit ActivitiesManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    List Activities() const { return {_activities.begin(), _activities.end()}; }
    /// Emits the player's activities, starting with the first login.
    base::Observable<List> ActivitiesAsObservable() const { return _published; }
    Categories CategoryMap() const { return _categories.Value(); }
    base::Observable<Categories> CategoryMapAsObservable() const { return _categories; }

    /// False if the activity is already running, or if the config data lacks the category.
    bool CanStartActivity(const std::string& category, const std::string& activityID) const;

    // For developers. Return null if the client lacks the manager that they need.
    base::Task<economy::ExchangeResultPtr> DebugStartActivity(const std::string& category,
                                                              const std::string& activityID);
    base::Task<economy::ExchangeResultPtr> DebugEndActivity(const std::string& category,
                                                            const std::string& activityID);
    base::Task<economy::ExchangeResultPtr> DebugGrantActivityCategoryMaxActiveBypassEntitlement();
    base::Task<economy::ExchangeResultPtr> DebugRevokeActivityCategoryMaxActiveBypassEntitlement();

private:
    using Notification = player::services::activities::common::ActivityNotification;

    void OnPush(const Notification& push);
    void Publish() { _published.OnNext(Activities()); }

    const player::services::activities::game::v1::ActivitiesServiceClient _client;
    std::optional<platform::TypedAssetBehaviorSubject<Category>> _assets;
    const base::BehaviorSubject<Categories> _categories;
    std::set<ActivityWithState> _activities;
    const base::ReplaySubject<List> _published;
    platform::PlayerFeed _feed{*this, [this] {
                                   _activities.clear();
                                   Publish();
                               }};
    base::DisposableCollection _subs;
};

}  // namespace pursuits
