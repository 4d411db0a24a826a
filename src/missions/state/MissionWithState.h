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

/// One mission: its definition and what the player has made of it. There is one of each id, which
/// lives as long as the `MissionManager` and changes in place. Main thread.
///
/// The definition is read once somebody observes it: until then there are no texts and no map.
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

    /// Null until somebody has observed it.
    const MissionAssetPtr& Asset() const { return _config->Asset; }
    /// The definition: now, and whenever there is a new one; null while there is none. The map has
    /// been made then.
    base::Observable<MissionAssetPtr> AssetObservable() const;
    /// Null without a definition.
    MapPtr Map() const { return _config->Map; }

    // What the definition says; empty or null where it doesn't.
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
    /// For choosing among backgrounds. Another definition brings another one.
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

    /// What the player has made of it; null before the first.
    const MissionStatePtr& LastState() const { return _state->Last; }
    missions::ProgressState ProgressState() const;
    base::Observable<missions::ProgressState> ProgressStateAsObservable() const;
    /// Whether the mission is begun and not completed, also when it is won or lost.
    bool IsStarted() const;
    base::Observable<bool> IsStartedAsObservable() const;
    bool IsReadyToComplete() const;
    base::Observable<bool> IsReadyToCompleteAsObservable() const;
    bool IsComplete() const;
    base::Observable<bool> IsCompleteAsObservable() const;
    static constexpr bool IsNew = false;  ///< the server doesn't tell
    int32_t CurrentTurn() const;
    base::Observable<int32_t> CurrentTurnAsObservable() const;
    const Vars& MissionVars() const;
    base::Observable<Vars> MissionVarsAsObservable() const;
    /// Null for none.
    const MissionPayloadPtr& MissionData() const { return _state->MissionData; }
    base::Observable<MissionPayloadPtr> MissionDataAsObservable() const;
    /// How it has ended; null until then.
    ResolvedPtr MissionResolved() const;
    base::Observable<ResolvedPtr> MissionResolvedAsObservable() const;
    /// What it will give at its end; null for nothing.
    const economy::BrokerageListPtr& AccumulatedDeferredAwards() const {
        return _state->AccumulatedDeferredAwards;
    }
    base::Observable<economy::BrokerageListPtr> AccumulatedDeferredAwardsAsObservable() const;
    // Ids of encounters, or of their nodes.
    Ids FirstTimeImmediateClaimedEncounterIDs() const;
    base::Observable<Ids> FirstTimeImmediateClaimedEncounterIDsAsObservable() const;
    Ids FirstTimeDeferredClaimedEncounterIDs() const;
    base::Observable<Ids> FirstTimeDeferredClaimedEncounterIDsAsObservable() const;

    /// None where it doesn't end by itself.
    std::optional<base::UtcTime> ExpiresAt() const;
    /// Each time that it has ended by itself.
    base::Observable<base::Unit> ExpiryObservable() const { return _expired; }
    base::Observable<MissionForceAbandonedReason> ForceAbandonedAsObservable() const {
        return _forceAbandoned;
    }

    /// None where the encounter has nothing for the first time.
    std::optional<NodeFirstTimeRewards> GetFirstTimeRewardsByNode(const std::string& nodeID) const;
    std::vector<NodeFirstTimeRewards> GetFirstTimeRewards() const;
    /// All of them as one list; null for none.
    economy::BrokerageListPtr GetConsolidateFirstTimeRewards() const;

    base::Observable<std::shared_ptr<const MissionWithState>> Changed() const override;

    // For the manager.
    /// Where the present definition is to be found.
    void OnAssetID(const platform::AssetId& id) const { _assetId.OnNext(id); }
    /// False, and no change, for a state that is older than the last.
    bool OnState(MissionStatePtr state, const EncountersOverridePtr& overrides);
    /// Called when the encounters that the last state names have changed.
    void OnOverrides(const EncountersOverridePtr& overrides);
    std::optional<base::UtcTime> LastStateGeneratedAt() const { return _lastStateGeneratedAt; }
    /// Forgets the state, since another player has logged in.
    void ForgetState();
    /// Tells everybody of these.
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
    /// An empty one for none.
    const MissionState& StateOrNone() const;
    /// What `read` takes from the state.
    template <class F>
    auto Observe(F read) const;

    const std::string _id;
    const MissionKinds& _kinds;
    const std::weak_ptr<platform::AssetManager> _assetManager;
    const base::BehaviorSubject<std::optional<platform::AssetId>> _assetId;
    mutable platform::Staged<Config> _config;  ///< read when somebody first observes it

    platform::Staged<State> _state;
    EncountersOverridePtr _overrides;  ///< of the last state
    std::optional<base::UtcTime> _lastStateGeneratedAt;
    const base::Subject<base::Unit> _expired;
    const base::Subject<MissionForceAbandonedReason> _forceAbandoned;
};

using MissionPtr = std::shared_ptr<const MissionWithState>;

}  // namespace missions
