#pragma once

#include <google/protobuf/repeated_field.h>

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/BrokeragePresentation.h"
#include "economy/objectives/ObjectiveWithState.h"
#include "platform/core/EndsWatch.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "zek/services/objectives/game/v1/objectives.client.h"

namespace economy::objectives {

/// Manages the objectives that players complete for rewards. The config data defines the
/// objectives; the server issues them, counts their steps and pays the rewards. Main thread only.
///
/// Objectives are published only once their config and their states have been loaded.
class ObjectivesManager : public platform::Manager,
                          public platform::LoginCallbacks,
                          public IBrokeragePresentationProvider {
public:
    using CategoryList = std::vector<CategoryPtr>;
    using GroupList = std::vector<GroupPtr>;
    using ObjectiveList = std::vector<ObjectivePtr>;
    using ObjectivesByCategory = std::map<std::string, ObjectiveList>;
    using Notifications = std::vector<ObjectiveNotificationPtr>;
    using ClaimObjectivesResponse = zek::services::objectives::game::v1::ClaimObjectivesResponse;
    using ClaimObjectivesResponsePtr = std::shared_ptr<const ClaimObjectivesResponse>;

    // Types of brokerage entries: an objective, and a completed objective.
    static constexpr const char* ObjectiveBrokerType = "obj";
    static constexpr const char* ObjectiveCompleteBrokerType = "objc";
    /// The type of claims in the results of exchanges.
    static constexpr const char* ObjectiveClaimBrokerType = "objclaim";

    explicit ObjectivesManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The categories, sorted by order and then by name.
    CategoryList Categories() const { return _categories.Value(); }
    base::Observable<CategoryList> CategoriesAsObservable() const { return _categories; }
    GroupList Groups() const { return _groups.Value(); }
    base::Observable<GroupList> GroupsAsObservable() const { return _groups; }
    /// All objectives except hidden ones, sorted by id. The stream emits the current list and each
    /// new one.
    ObjectiveList Objectives() const { return _visible.Value(); }
    base::Observable<ObjectiveList> ObjectivesAsObservable() const { return _visible; }
    /// Includes hidden objectives, but no sub-objectives.
    base::Observable<ObjectivesByCategory> ObjectivesByCategoryAsObservable() const {
        return _byCategory;
    }
    bool IsReady() const { return _isReady.Value(); }
    base::Observable<bool> IsReadyAsObservable() const { return _isReady; }

    /// Returns null if neither the config nor the server has mentioned the objective.
    ObjectivePtr TryGetObjective(const std::string& id) const;
    ObjectiveList GetSubObjectives(const std::string& id) const {
        return objectives::GetSubObjectives(*_objectives, id);
    }

    // For display only: the server decides what can be claimed.
    bool IsClaimAllRestricted() const { return _isClaimAllRestricted.Value(); }
    base::Observable<bool> IsClaimAllRestrictedAsObservable() const {
        return _isClaimAllRestricted;
    }
    bool CanClaimAll() const { return _canClaimAll.Value(); }
    base::Observable<bool> CanClaimAllAsObservable() const { return _canClaimAll; }

    // The tasks complete after the objectives have been updated.
    base::Task<ClaimObjectivesResponsePtr> ClaimObjective(std::string id);
    base::Task<ClaimObjectivesResponsePtr> ClaimObjectives(std::vector<std::string> ids);
    base::Task<ClaimObjectivesResponsePtr> ClaimObjectivesByCategory(std::string category);
    base::Task<ClaimObjectivesResponsePtr> ClaimAll() { return ClaimObjectives({}); }

    // Notifications about completed objectives and steps stay pending until they are acknowledged.
    bool HasPendingNotifications() const { return _hasPendingNotifications.Value(); }
    base::Observable<bool> HasPendingNotificationsAsObservable() const {
        return _hasPendingNotifications;
    }
    Notifications GetPendingNotifications() const;
    void AcknowledgeNotifications(const Notifications& notifications);

    /// Asks the server to issue the objectives that are due, and schedules the next call for the
    /// time that the server names.
    base::Task<> IssueObjectivesNow();
    /// Fetches the states of all objectives.
    base::Task<> RefreshObjectiveStates();
    /// Does nothing, because the server pushes all changes.
    base::Task<> RefreshObjectives(std::vector<std::string> ids);

    base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) override;

    // Settings for the presentation of brokerage entries.
    bool ShowObjectiveCompletePresentable = false;
    std::string DefaultObjectiveIcon = "icon_hs_objectives";
    std::string DefaultObjectiveCompleteIcon = "icon-mission-state-completed";
    std::string DefaultObjectiveCompleteTitle = "ID_OBJECTIVE_COMPLETE_TITLE";
    std::string DefaultObjectiveCompleteDescription = "ID_OBJECTIVE_COMPLETE_DESCRIPTION";

private:
    using CategoryAssets =
        platform::TypedAssetBehaviorSubject<zek::assets::objectives::client::Category>;
    using GroupAssets = platform::TypedAssetBehaviorSubject<zek::assets::objectives::client::Group>;
    using ObjectiveAssets =
        platform::TypedAssetBehaviorSubject<zek::assets::objectives::common::Objective>;
    using ServerState = zek::services::objectives::game::v1::ObjectiveState;
    using ServerStates = google::protobuf::RepeatedPtrField<ServerState>;

    void OnCategories(const CategoryAssets::Values& assets);
    void OnGroups(const GroupAssets::Values& assets);
    void PublishCategories();
    /// Applies the config to all objectives whose categories are known.
    void ApplyConfig();
    ObjectiveWithState& GetOrCreate(const std::string& id);

    template <class Reply>
    void OnReply(const Reply& reply, bool areAll = false);
    /// Applies states from the server. With `areAll`, the states of all other objectives are
    /// cleared.
    void OnStates(const ServerStates& states, bool areAll = false);
    void OnDeleted(const google::protobuf::RepeatedPtrField<std::string>& ids);
    void Forget();
    bool CanBeReady() const;
    void WorkOutAll();
    /// Recomputes these objectives, their parents and their siblings.
    void WorkOutChainsOf(const std::set<std::string>& ids);
    /// Notifies observers of all changes.
    void Publish();
    void FillGroups();
    /// Adds a notification if the objective has become claimable or its steps differ from `before`.
    void Record(const ObjectivePtr& objective, const ObjectiveWithState::Progress& before);

    void OnIssued(const zek::services::objectives::game::v1::IssueObjectivesResponse& reply);
    void IssueIn(base::Ticks span);
    void FetchEnded(const std::vector<std::string>& ids);
    base::Task<> FetchStates(std::vector<std::string> ids);
    base::Task<ClaimObjectivesResponsePtr> Claim(base::Task<ClaimObjectivesResponse> call);

    const zek::services::objectives::game::v1::ObjectivesServiceClient _client;
    std::optional<CategoryAssets> _categoryAssets;
    std::optional<GroupAssets> _groupAssets;
    std::optional<ObjectiveAssets> _objectiveAssets;
    ObjectiveAssets::Values _config;

    const std::shared_ptr<ObjectivesById> _objectives = std::make_shared<ObjectivesById>();
    std::map<std::string, Category::AssetPtr> _categoryMap;
    std::map<std::string, std::shared_ptr<GroupWithState>> _groupMap;
    std::map<std::string, base::UtcTime> _nextIssueByCategory;
    const base::BehaviorSubject<CategoryList> _categories;
    const base::BehaviorSubject<GroupList> _groups;
    const base::BehaviorSubject<ObjectiveList> _visible;
    const base::BehaviorSubject<ObjectivesByCategory> _byCategory;
    const base::BehaviorSubject<bool> _isReady;
    const base::BehaviorSubject<bool> _isClaimAllRestricted{true};
    const base::BehaviorSubject<bool> _canClaimAll;
    std::map<int32_t, ObjectiveNotificationPtr> _pendingNotifications;
    const base::BehaviorSubject<bool> _hasPendingNotifications;

    bool _hasStates = false;
    int _session = 0;  ///< changes each time the player's state is discarded
    base::Subscription _issueTimer;
    platform::EndsWatch _ends;
    std::vector<std::string> _endedToRetry;
    base::Subscription _retryTimer;
    platform::PlayerFeed _feed{*this, [this] { Forget(); }};
    base::DisposableCollection _subs;
};

}  // namespace economy::objectives
