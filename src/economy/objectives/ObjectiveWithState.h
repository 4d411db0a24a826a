#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/UtcTime.h"
#include "economy/brokerage/BrokerageEntry.h"
#include "economy/objectives/ObjectivesUtil.h"
#include "platform/assets/Presentables.h"
#include "platform/statestore/Staged.h"
#include "platform/statestore/WithChanges.h"
#include "zek/assets/calltoaction/common/calltoaction.fwd.h"
#include "zek/assets/objectives/client/objectives.fwd.h"
#include "zek/services/objectives/game/v1/objectives.fwd.h"

namespace economy::objectives {

enum class ObjectiveState : int32_t {
    Hidden,
    Active,
    Inactive,   ///< an earlier link of the chain comes first
    Claimable,  ///< the reward can be claimed
    Complete,
};

class ObjectiveWithState;
using ObjectivePtr = std::shared_ptr<const ObjectiveWithState>;
/// Sorted by id, so that sub-objectives follow their parent.
using ObjectivesById = std::map<std::string, std::shared_ptr<ObjectiveWithState>>;

/// An objective, with its config data and its latest state from the server. There is one object for
/// each id, which lives as long as the `ObjectivesManager` and is updated in place. Main thread
/// only.
class ObjectiveWithState : public platform::WithPresentablesContainer,
                           public platform::IWithChanges<ObjectiveWithState>,
                           public std::enable_shared_from_this<ObjectiveWithState> {
public:
    using AssetPtr = std::shared_ptr<const zek::assets::objectives::common::Objective>;
    using ServerStatePtr =
        std::shared_ptr<const zek::services::objectives::game::v1::ObjectiveState>;
    using CallToActionPtr = std::shared_ptr<const zek::assets::calltoaction::common::CallToAction>;
    struct Progress {
        int32_t CompletedSteps = 0;
        int32_t NumSteps = 0;
        ObjectiveState State = ObjectiveState::Hidden;

        bool operator==(const Progress&) const = default;
    };

    /// `all` are the manager's objectives, including this one.
    ObjectiveWithState(std::string id, std::weak_ptr<const ObjectivesById> all);

    const std::string& ID() const { return _id; }
    /// Null if the objective isn't in the config data.
    const AssetPtr& Asset() const { return _asset; }

    // Empty or null if missing from the config data.
    std::string Category() const;
    std::string Group() const;
    std::string Title() const;
    std::string Icon() const;
    const BrokerageListPtr& Rewards() const { return _rewards; }
    CallToActionPtr CallToAction() const;

    int32_t NumSteps() const;
    int32_t CompletedSteps() const { return _progress->CompletedSteps; }
    base::Observable<int32_t> CompletedStepsAsObservable() const {
        return _progress.Observe(&Progress::CompletedSteps).DistinctUntilChanged();
    }
    bool IsFulfilled() const { return CompletedSteps() >= NumSteps(); }
    ObjectiveState State() const { return _progress->State; }
    base::Observable<ObjectiveState> StateAsObservable() const {
        return _progress.Observe(&Progress::State).DistinctUntilChanged();
    }
    bool CanClaim() const { return State() == ObjectiveState::Claimable; }
    base::Observable<bool> CanClaimAsObservable() const;
    /// Returns true if the objective is in progress or can be claimed.
    bool IsActive() const { return State() == ObjectiveState::Active || CanClaim(); }

    bool IsSubObjective() const { return ObjectivesUtil::IsSubObjectiveID(_id); }
    /// Returns the sub-objectives in order, including hidden ones.
    std::vector<ObjectivePtr> SubObjectives() const;

    base::Observable<ObjectivePtr> Changed() const override;
    std::string ToString() const;

    // Called by the manager.
    void OnAsset(AssetPtr asset, ObjectiveActivationMode mode);
    /// `state` is null if the server has no state for this objective.
    void OnState(ServerStatePtr state);
    void OnDeleted();
    /// Recomputes the progress from the config and the server's state. Call this for a parent
    /// before its sub-objectives. `isReady` is true once the server has sent the states of all
    /// objectives.
    void WorkOut(bool isReady);
    Progress Now() const { return *_progress; }
    void Publish() const { _progress.Publish(); }

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;

private:
    ObjectiveState StateNow(bool isReady) const;
    ObjectiveState SubObjectiveStateNow(const ObjectivesById& all) const;
    int32_t OrderedHeadPosition(const ObjectivesById& all) const;

    const std::string _id;
    const std::weak_ptr<const ObjectivesById> _all;
    AssetPtr _asset;
    BrokerageListPtr _rewards;
    ObjectiveActivationMode _activationMode = ObjectiveActivationMode::None;
    ServerStatePtr _serverState;
    bool _isDeleted = false;
    /// In an ordered chain, the position of the first unfinished link.
    int32_t _head = 0;
    platform::Staged<Progress> _progress;
};

/// Returns the sub-objectives of the given objective, in order.
std::vector<ObjectivePtr> GetSubObjectives(const ObjectivesById& all, const std::string& id);

/// A tab of objectives. Immutable; if the time of the next refresh changes, a new object is
/// created.
class Category : public platform::WithPresentablesContainer {
public:
    using AssetPtr = std::shared_ptr<const zek::assets::objectives::client::Category>;

    Category(AssetPtr asset, std::optional<base::UtcTime> nextRefreshAt)
        : Asset(std::move(asset)), NextRefreshAt(nextRefreshAt) {}

    const std::string& ID() const;
    std::string Name() const;
    int32_t Order() const;
    std::vector<std::string> Tags() const;
    ObjectiveActivationMode ActivationMode() const;

    const AssetPtr Asset;
    /// When the server issues new objectives, or nullopt if that isn't scheduled.
    const std::optional<base::UtcTime> NextRefreshAt;

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;
};

using CategoryPtr = std::shared_ptr<const Category>;

/// A group within a category, with its visible objectives. Main thread only.
class GroupWithState : public platform::IWithChanges<GroupWithState>,
                       public std::enable_shared_from_this<GroupWithState> {
public:
    using AssetPtr = std::shared_ptr<const zek::assets::objectives::client::Group>;
    using ObjectiveList = std::vector<ObjectivePtr>;

    explicit GroupWithState(AssetPtr asset) : Asset(std::move(asset)) {}

    const std::string& ID() const;
    const std::string& Category() const;
    std::string Name() const;
    /// The group's visible objectives, sorted by id.
    ObjectiveList Objectives() const { return _objectives.Value(); }
    base::Observable<ObjectiveList> ObjectivesAsObservable() const { return _objectives; }
    base::Observable<std::shared_ptr<const GroupWithState>> Changed() const override;

    /// Called by the manager when the group's objectives change.
    void SetObjectives(ObjectiveList objectives) { _objectives.OnNext(std::move(objectives)); }

    const AssetPtr Asset;

private:
    const base::BehaviorSubject<ObjectiveList> _objectives;
};

using GroupPtr = std::shared_ptr<const GroupWithState>;

/// An event that the player should be told about. It is pending until it is acknowledged.
struct ObjectiveNotificaton {
    explicit ObjectiveNotificaton(ObjectivePtr objective);
    virtual ~ObjectiveNotificaton() = default;

    const int32_t ID;
    const ObjectivePtr Objective;
};

/// The objective has become claimable.
struct ObjectiveCompleteNotification : ObjectiveNotificaton {
    using ObjectiveNotificaton::ObjectiveNotificaton;
};

struct ObjectiveCompletedStepsNotification : ObjectiveNotificaton {
    ObjectiveCompletedStepsNotification(ObjectivePtr objective, int32_t previousCompletedSteps)
        : ObjectiveNotificaton(std::move(objective)),
          PreviousCompletedSteps(previousCompletedSteps) {}

    const int32_t PreviousCompletedSteps;
};

using ObjectiveNotificationPtr = std::shared_ptr<const ObjectiveNotificaton>;

}  // namespace economy::objectives
