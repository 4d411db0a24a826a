#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/BrokerageManager.h"
#include "economy/objectives/ObjectiveWithState.h"
#include "missions/services/missions/common/v1/missions.fwd.h"
#include "missions/state/NodeRewards.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "trov/assets/trials/client/trials.pb.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"
#include "trov/services/trials/game/v1/trials.client.h"

namespace modes {

/// Trials: ladders of fights that the player climbs in runs. The server calculates points,
/// opponents and costs. Its replies are published here after the state of the trial's mission has
/// been updated. Main thread.
class TrialsManager : public platform::Manager,
                      public platform::LoginCallbacks,
                      public economy::IBrokeragePresentationProvider,
                      public economy::IBrokerageEntryTakeVerifier {
public:
    using Ids = std::vector<std::string>;
    using Trial = trov::assets::trials::client::Trial;
    using TrialPtr = std::shared_ptr<const Trial>;
    using TrialList = std::vector<TrialPtr>;
    using TrialState = trov::services::trials::game::v1::TrialState;
    using TrialStatePtr = std::shared_ptr<const TrialState>;
    using FightSetup = trov::services::fighting::common::v1::FightSetup;
    using PreviewPointsResponse = trov::services::trials::game::v1::PreviewPointsResponse;
    using ResolveFightResponse = trov::services::trials::game::v1::ResolveFightResponse;
    using AbandonLockedFightResponse = trov::services::trials::game::v1::AbandonLockedFightResponse;
    using CashoutResponse = trov::services::trials::game::v1::CashoutResponse;
    using RecoverResponse = trov::services::trials::game::v1::RecoverResponse;
    using ResolveState = missions::services::missions::common::v1::ResolveState;
    using FightEncounterResolveData =
        trov::assets::fighting::common::encounters::FightEncounterResolveData;

    /// The type of the brokerage entries that represent a run's points. Their IDs are the trials'
    /// IDs.
    static constexpr const char* AtRiskBrokerType = "tar";
    // The names of the extra values in such an entry.
    static constexpr const char* AtRiskSourceExtra = "src";
    static constexpr const char* AtRiskTierExtra = "tier";
    static constexpr const char* AtRiskTierIdExtra = "tierId";
    static constexpr const char* AtRiskFightExtra = "fight";
    static constexpr const char* AtRiskChallengeExtra = "challenge";
    /// The `PostMatchExtractName` of fights that have cleared a tier.
    static constexpr const char* TierClearExtractName = "trials::tier_clear";
    static constexpr const char* ChallengeObjectivesCategory = "trials_challenges";

    /// The reasons why a run's points have changed.
    struct AtRiskSources {
        static constexpr const char* Win = "win";
        static constexpr const char* Clear = "clear";
        static constexpr const char* Challenge = "challenge";
        static constexpr const char* Loss = "loss";
        static constexpr const char* Recover = "recover";
    };
    struct AtRiskContext {
        std::string Source;
        int32_t TierIndex = -1;
        std::string TierId;
        int32_t Fight = -1;
        std::string Challenge;
    };

    explicit TrialsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The IDs of the trials that are open to the player.
    Ids ActiveTrialIds() const { return _activeTrialIds.Value(); }
    base::Observable<Ids> ActiveTrialIdsAsObservable() const { return _activeTrialIds; }
    TrialList TrialAssets() const { return _trialAssets.Value(); }
    base::Observable<TrialList> TrialAssetsAsObservable() const { return _trialAssets; }
    /// Returns null if there is no such trial.
    TrialPtr FindTrial(const std::string& trialID) const;

    // Actions of the player. They complete after the trial's new state has been published. If they
    // fail, nothing changes.
    base::Task<Ids> GetActiveTrials();
    /// Returns null if the server has no state for the trial.
    base::Task<TrialStatePtr> GetTrialState(std::string trialID);
    /// Doesn't change the trial.
    base::Task<PreviewPointsResponse> PreviewPoints(std::string trialID, Ids heroIDs);
    /// Also fails if the player has logged out in the meantime.
    base::Task<FightSetup> StartFight(std::string trialID, Ids heroIDs);
    base::Task<ResolveFightResponse> ResolveFight(std::string trialID, ResolveState resolveState,
                                                  FightEncounterResolveData resolveData,
                                                  platform::CallOptions options = {});
    base::Task<AbandonLockedFightResponse> AbandonLockedFight(std::string trialID);
    base::Task<CashoutResponse> Cashout(std::string trialID);
    base::Task<RecoverResponse> Recover(std::string trialID);

    // These fetch the state if it isn't known yet, and again at each login.
    /// Null until the state is known.
    base::Observable<TrialStatePtr> ObserveTrialState(const std::string& trialID);
    /// Returns the state once it is known. Fails if it can't be fetched.
    base::Task<TrialStatePtr> KnownTrialState(const std::string& trialID);
    base::Observable<int64_t> ObserveAtRisk(const std::string& trialID);
    base::Observable<int64_t> ObserveBankedPoints(const std::string& trialID);

    base::Observable<std::vector<economy::objectives::ObjectivePtr>>
    ChallengeObjectivesAsObservable(const std::string& trialID) const;

    /// Returns nothing if clearing the tier gives no rewards of its own.
    base::Task<std::optional<missions::NodeFirstTimeRewards>> GetTierClearRewards(
        std::string trialID, int32_t tierIndex);
    base::Task<bool> HasClaimedTierClearRewards(std::string trialID, int32_t tierIndex);

    /// Returns nothing if the entry doesn't represent a run's points.
    static std::optional<AtRiskContext> GetAtRiskContext(const economy::IBrokerageEntry& entry);
    /// Returns an empty string if the entry doesn't represent a run's points.
    static std::string GetAtRiskSource(const economy::IBrokerageEntry& entry);

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override;
    /// Always refuses, because only the server can take these points.
    Answer CanTake(const economy::IBrokerageEntry& entry) override;
    std::optional<economy::SimpleBrokerageBalance> GetBalance(
        const economy::IBrokerageEntry& entry) override;

private:
    /// What is known about the player's run in one trial.
    struct Run {
        base::BehaviorSubject<TrialStatePtr> State;
        int LastRequest = 0;
        int AnsweredRequest = 0;
        base::Task<TrialStatePtr> Fetched;  // the latest request for the state
    };

    Run& RunOf(const std::string& trialID);
    void Fetch(const std::string& trialID);
    /// Waits for the call and applies the state in its reply, unless the player has logged out in
    /// the meantime. If two replies contain a state, the one to the later request wins.
    template <class Reply>
    base::Task<Reply> Step(std::string trialID, base::Task<Reply> call);
    /// Like `Step`, but fetches the state if the call fails, because the server may have executed
    /// it although no reply arrived.
    template <class Reply>
    base::Task<Reply> Change(std::string trialID, base::Task<Reply> call);
    void Forget();

    const trov::services::trials::game::v1::TrialsServiceClient _client;
    std::optional<platform::TypedAssetBehaviorSubject<Trial>> _assets;
    const base::BehaviorSubject<Ids> _activeTrialIds;
    const base::BehaviorSubject<TrialList> _trialAssets;
    std::map<std::string, Run> _runs;  ///< all trials that have ever been observed
    int _session = 0;                  ///< changes each time the runs are cleared
    bool _isLoggedIn = false;
    platform::PlayerFeed _feed{*this, [this] { Forget(); }};
    base::DisposableCollection _subs;
};

}  // namespace modes
