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

/// What the player pursues for rewards. The config data says which objectives there are; the server
/// issues them, counts their steps and pays. Main thread.
///
/// Nobody is told of objectives before their config and their states are there.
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

    // The types of entries: an objective, and one that is complete.
    static constexpr const char* ObjectiveBrokerType = "obj";
    static constexpr const char* ObjectiveCompleteBrokerType = "objc";
    /// Claims, in the results of exchanges.
    static constexpr const char* ObjectiveClaimBrokerType = "objclaim";

    explicit ObjectivesManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The categories by their order, then by their names.
    CategoryList Categories() const { return _categories.Value(); }
    base::Observable<CategoryList> CategoriesAsObservable() const { return _categories; }
    GroupList Groups() const { return _groups.Value(); }
    base::Observable<GroupList> GroupsAsObservable() const { return _groups; }
    /// All but the hidden ones, by their ids: now, and after each change.
    ObjectiveList Objectives() const { return _visible.Value(); }
    base::Observable<ObjectiveList> ObjectivesAsObservable() const { return _visible; }
    /// Hidden ones too, but no sub-objectives.
    base::Observable<ObjectivesByCategory> ObjectivesByCategoryAsObservable() const {
        return _byCategory;
    }
    bool IsReady() const { return _isReady.Value(); }
    base::Observable<bool> IsReadyAsObservable() const { return _isReady; }

    /// Null for what neither the config nor the server has named.
    ObjectivePtr TryGetObjective(const std::string& id) const;
    ObjectiveList GetSubObjectives(const std::string& id) const {
        return objectives::GetSubObjectives(*_objectives, id);
    }

    // Only for screens: the server decides what is claimed.
    bool IsClaimAllRestricted() const { return _isClaimAllRestricted.Value(); }
    base::Observable<bool> IsClaimAllRestrictedAsObservable() const {
        return _isClaimAllRestricted;
    }
    bool CanClaimAll() const { return _canClaimAll.Value(); }
    base::Observable<bool> CanClaimAllAsObservable() const { return _canClaimAll; }

    // The results are there once the objectives have changed.
    base::Task<ClaimObjectivesResponsePtr> ClaimObjective(std::string id);
    base::Task<ClaimObjectivesResponsePtr> ClaimObjectives(std::vector<std::string> ids);
    base::Task<ClaimObjectivesResponsePtr> ClaimObjectivesByCategory(std::string category);
    base::Task<ClaimObjectivesResponsePtr> ClaimAll() { return ClaimObjectives({}); }

    // What was completed and what went on, until it is acknowledged.
    bool HasPendingNotifications() const { return _hasPendingNotifications.Value(); }
    base::Observable<bool> HasPendingNotificationsAsObservable() const {
        return _hasPendingNotifications;
    }
    Notifications GetPendingNotifications() const;
    void AcknowledgeNotifications(const Notifications& notifications);

    /// Has the server give out what is due, and does so again when it says that more will be.
    base::Task<> IssueObjectivesNow();
    /// Fetches all states anew.
    base::Task<> RefreshObjectiveStates();
    /// Does nothing: the server pushes what changes.
    base::Task<> RefreshObjectives(std::vector<std::string> ids);

    base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) override;

    // How entries are shown.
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
    /// Gives the objectives their config, as far as their categories are there.
    void ApplyConfig();
    ObjectiveWithState& GetOrCreate(const std::string& id);

    template <class Reply>
    void OnReply(const Reply& reply, bool areAll = false);
    /// Takes the server's states over. With `areAll`, it knows nothing of other objectives.
    void OnStates(const ServerStates& states, bool areAll = false);
    void OnDeleted(const google::protobuf::RepeatedPtrField<std::string>& ids);
    void Forget();
    bool CanBeReady() const;
    void WorkOutAll();
    /// These, their parents and their siblings.
    void WorkOutChainsOf(const std::set<std::string>& ids);
    /// Tells of everything that has changed.
    void Publish();
    void FillGroups();
    /// Records what has come of an objective that was as `before`.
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
    int _session = 0;  ///< another number after each time that the player was forgotten
    base::Subscription _issueTimer;
    platform::EndsWatch _ends;
    std::vector<std::string> _endedToRetry;
    base::Subscription _retryTimer;
    platform::PlayerFeed _feed{*this, [this] { Forget(); }};
    base::DisposableCollection _subs;
};

}  // namespace economy::objectives
