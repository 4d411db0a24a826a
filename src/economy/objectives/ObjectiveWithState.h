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
    Inactive,   ///< a link of a chain whose turn hasn't come
    Claimable,  ///< the reward waits
    Complete,
};

class ObjectiveWithState;
using ObjectivePtr = std::shared_ptr<const ObjectiveWithState>;
/// Sorted, so that the sub-objectives follow their parent.
using ObjectivesById = std::map<std::string, std::shared_ptr<ObjectiveWithState>>;

/// One thing that the player pursues: its config data and what the server last told of it. There is
/// one of each id, which lives as long as the `ObjectivesManager` and changes in place. Main
/// thread.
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

    /// `all` are those of the manager, this one among them.
    ObjectiveWithState(std::string id, std::weak_ptr<const ObjectivesById> all);

    const std::string& ID() const { return _id; }
    /// Null for what the config data doesn't have.
    const AssetPtr& Asset() const { return _asset; }

    // Empty or null where the config data doesn't say.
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
    /// Whether the objective is in progress or to be claimed.
    bool IsActive() const { return State() == ObjectiveState::Active || CanClaim(); }

    bool IsSubObjective() const { return ObjectivesUtil::IsSubObjectiveID(_id); }
    /// The objectives that make this one up, in their order, hidden ones too.
    std::vector<ObjectivePtr> SubObjectives() const;

    base::Observable<ObjectivePtr> Changed() const override;
    std::string ToString() const;

    // For the manager.
    void OnAsset(AssetPtr asset, ObjectiveActivationMode mode);
    /// Null for what the server has nothing to tell of.
    void OnState(ServerStatePtr state);
    void OnDeleted();
    /// Works out anew what follows from all that: for a parent first, and then for its
    /// sub-objectives. `isReady` once the server has told of all objectives.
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
    /// In an ordered chain, the position of the first link that is still to be done.
    int32_t _head = 0;
    platform::Staged<Progress> _progress;
};

/// The sub-objectives of that one, in their order.
std::vector<ObjectivePtr> GetSubObjectives(const ObjectivesById& all, const std::string& id);

/// A tab of objectives. A value: when the time of the next refresh changes there is a new one.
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
    /// When the server gives out new objectives; none where that isn't planned.
    const std::optional<base::UtcTime> NextRefreshAt;

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;
};

using CategoryPtr = std::shared_ptr<const Category>;

/// A part of a category, with those of its objectives that the player sees. Main thread.
class GroupWithState : public platform::IWithChanges<GroupWithState>,
                       public std::enable_shared_from_this<GroupWithState> {
public:
    using AssetPtr = std::shared_ptr<const zek::assets::objectives::client::Group>;
    using ObjectiveList = std::vector<ObjectivePtr>;

    explicit GroupWithState(AssetPtr asset) : Asset(std::move(asset)) {}

    const std::string& ID() const;
    const std::string& Category() const;
    std::string Name() const;
    /// The group's objectives in the order of their ids.
    ObjectiveList Objectives() const { return _objectives.Value(); }
    base::Observable<ObjectiveList> ObjectivesAsObservable() const { return _objectives; }
    base::Observable<std::shared_ptr<const GroupWithState>> Changed() const override;

    /// Called by the manager when the group has other objectives.
    void SetObjectives(ObjectiveList objectives) { _objectives.OnNext(std::move(objectives)); }

    const AssetPtr Asset;

private:
    const base::BehaviorSubject<ObjectiveList> _objectives;
};

using GroupPtr = std::shared_ptr<const GroupWithState>;

/// Something of which the player should be told, until it is acknowledged.
struct ObjectiveNotificaton {
    explicit ObjectiveNotificaton(ObjectivePtr objective);
    virtual ~ObjectiveNotificaton() = default;

    const int32_t ID;
    const ObjectivePtr Objective;
};

/// The objective can be claimed from now on.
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
