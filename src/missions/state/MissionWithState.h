#pragma once

#include <google/protobuf/map.h>

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/UtcTime.h"
#include "missions/services/missions/game/v1/events.fwd.h"
#include "missions/state/MapWithState.h"
#include "missions/state/NodeRewards.h"
#include "platform/assets/RandomFromConfig.h"
#include "platform/data/Asset.h"
#include "zek/assets/fixedpoint/common/q4816.pb.h"

namespace platform {
class AssetManager;
}

namespace missions {

using ProgressState = services::missions::game::v1::ProgressState;

/// A mission: its definition and the player's state. There is one object for each id. It lives as
/// long as the `MissionManager` and changes in place. Main thread.
///
/// The definition is loaded when it is first observed. Until then there are no texts and no map.
class MissionWithState : public platform::IWithChanges<MissionWithState>,
                         public std::enable_shared_from_this<MissionWithState> {
public:
    using ResolvedPtr = std::shared_ptr<const services::missions::game::v1::MissionResolved>;
    using MissionForceAbandonedReason = services::missions::game::v1::MissionForceAbandonedReason;
    using ImagePtr = std::shared_ptr<const presentation::assets::images::client::ParallaxImage>;
    using Vars = google::protobuf::Map<std::string, zek::assets::fixedpoint::common::Fixed>;
    using LifecycleList = std::vector<std::shared_ptr<const MissionLifecycleWithState>>;
    using Ids = std::vector<std::string>;
    template <class T>
    using Repeated = google::protobuf::RepeatedPtrField<T>;

    MissionWithState(std::string id, const MissionKinds& kinds,
                     std::weak_ptr<platform::AssetManager> assetManager);
    ~MissionWithState() override;

    const std::string& ID() const { return _id; }

    /// Null until the definition has been observed and loaded.
    const MissionAssetPtr& Asset() const { return _config->Asset; }
    /// Emits the current definition and each new one; null while there is none. The map is already
    /// updated when a definition is emitted.
    base::Observable<MissionAssetPtr> AssetObservable() const;
    /// Null without a definition.
    MapPtr Map() const { return _config->Map; }

    // Data from the definition; empty or null if it is missing.
    std::string Title() const;
    std::string Subtitle() const;
    std::string Description() const;
    std::string Icon() const;
    std::string MissionType() const;
    std::string MissionDifficultyID() const;
    const Repeated<assets::missions::common::MissionDifficultyVariant>& DifficultyVariants() const;
    int32_t RecommendedPI() const;
    economy::BrokerageListPtr CostToStart() const { return _config->CostToStart; }
    economy::BrokerageListPtr CostForRewards() const { return _config->CostForRewards; }
    ImagePtr Image() const;
    ImagePtr Background() const;
    /// Selects one of several backgrounds. Replaced with each new definition.
    std::shared_ptr<platform::RandomFromConfig> BackgroundRandom() const {
        return _config->BackgroundRandom;
    }
    base::Observable<std::string> BackgroundIdAsObservable() const;
    /// A link.
    std::string ObjectivesCallToAction() const;
    std::string InterludeStartMissionID() const;
    std::string InterludeEndMissionID() const;
    const Repeated<assets::missions::common::MissionBuff>& MissionBuffs() const;
    const LifecycleList& Lifecycles() const { return _config->Lifecycles; }
    base::Observable<LifecycleList> LifecyclesAsObservable() const;

    /// The player's latest state; null before the first one.
    const MissionStatePtr& LastState() const { return _state->Last; }
    missions::ProgressState ProgressState() const;
    base::Observable<missions::ProgressState> ProgressStateAsObservable() const;
    /// True if the mission was started and isn't completed yet, even if it is already won or lost.
    bool IsStarted() const;
    base::Observable<bool> IsStartedAsObservable() const;
    bool IsReadyToComplete() const;
    base::Observable<bool> IsReadyToCompleteAsObservable() const;
    bool IsComplete() const;
    base::Observable<bool> IsCompleteAsObservable() const;
    static constexpr bool IsNew = false;  ///< the server doesn't report it
    int32_t CurrentTurn() const;
    base::Observable<int32_t> CurrentTurnAsObservable() const;
    const Vars& MissionVars() const;
    base::Observable<Vars> MissionVarsAsObservable() const;
    /// Null if there is none.
    const MissionPayloadPtr& MissionData() const { return _state->MissionData; }
    base::Observable<MissionPayloadPtr> MissionDataAsObservable() const;
    /// The mission's outcome; null until there is one.
    ResolvedPtr MissionResolved() const;
    base::Observable<ResolvedPtr> MissionResolvedAsObservable() const;
    /// The rewards granted at the end of the mission; null if there are none.
    const economy::BrokerageListPtr& AccumulatedDeferredAwards() const {
        return _state->AccumulatedDeferredAwards;
    }
    base::Observable<economy::BrokerageListPtr> AccumulatedDeferredAwardsAsObservable() const;
    // Ids of encounters, or of their nodes.
    Ids FirstTimeImmediateClaimedEncounterIDs() const;
    base::Observable<Ids> FirstTimeImmediateClaimedEncounterIDsAsObservable() const;
    Ids FirstTimeDeferredClaimedEncounterIDs() const;
    base::Observable<Ids> FirstTimeDeferredClaimedEncounterIDsAsObservable() const;

    /// Not set if the mission has no time limit.
    std::optional<base::UtcTime> ExpiresAt() const;
    /// Emits when the mission's time limit has expired.
    base::Observable<base::Unit> ExpiryObservable() const { return _expired; }
    base::Observable<MissionForceAbandonedReason> ForceAbandonedAsObservable() const {
        return _forceAbandoned;
    }

    /// Not set if the encounter has no first-time rewards.
    std::optional<NodeFirstTimeRewards> GetFirstTimeRewardsByNode(const std::string& nodeID) const;
    std::vector<NodeFirstTimeRewards> GetFirstTimeRewards() const;
    /// Returns all first-time rewards as a single list; null if there are none.
    economy::BrokerageListPtr GetConsolidateFirstTimeRewards() const;

    base::Observable<std::shared_ptr<const MissionWithState>> Changed() const override;

    // Used by the manager.
    /// Sets the asset id of the current definition.
    void OnAssetID(const platform::AssetId& id) const { _assetId.OnNext(id); }
    /// Returns false, without a change, if the state is older than the last one.
    bool OnState(MissionStatePtr state, const EncountersOverridePtr& overrides);
    /// Called when the encounter overrides that the last state refers to have changed.
    void OnOverrides(const EncountersOverridePtr& overrides);
    std::optional<base::UtcTime> LastStateGeneratedAt() const { return _lastStateGeneratedAt; }
    /// Clears the state, because another player has logged in.
    void ForgetState();
    /// Notifies subscribers of the changes made by the functions above.
    void Publish() const;
    void OnExpired() const { _expired.OnNext({}); }
    void OnForceAbandoned(MissionForceAbandonedReason reason) const {
        _forceAbandoned.OnNext(reason);
    }

private:
    struct Config {
        MissionAssetPtr Asset;
        std::shared_ptr<MapWithState> Map;
        economy::BrokerageListPtr CostToStart, CostForRewards;
        LifecycleList Lifecycles;
        std::shared_ptr<platform::RandomFromConfig> BackgroundRandom =
            std::make_shared<platform::RandomFromConfig>();
    };
    struct State {
        MissionStatePtr Last;
        MissionPayloadPtr MissionData;
        economy::BrokerageListPtr AccumulatedDeferredAwards;
    };

    const Mission& Definition() const;
    const assets::missions::common::MissionPresentable& Presentable() const;
    void OnAsset(const MissionAssetPtr& asset) const;
    void Apply(const MissionStatePtr& state);
    /// Returns an empty state if there is none.
    const MissionState& StateOrNone() const;
    /// Observes what `read` returns for the state.
    template <class F>
    auto Observe(F read) const;

    const std::string _id;
    const MissionKinds& _kinds;
    const std::weak_ptr<platform::AssetManager> _assetManager;
    const base::BehaviorSubject<std::optional<platform::AssetId>> _assetId;
    mutable platform::Staged<Config> _config;  ///< set when the definition is first observed

    platform::Staged<State> _state;
    EncountersOverridePtr _overrides;  ///< those that the last state refers to
    std::optional<base::UtcTime> _lastStateGeneratedAt;
    const base::Subject<base::Unit> _expired;
    const base::Subject<MissionForceAbandonedReason> _forceAbandoned;
};

using MissionPtr = std::shared_ptr<const MissionWithState>;

}  // namespace missions
