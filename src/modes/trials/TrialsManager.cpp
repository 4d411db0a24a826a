/*
 * Keeps the client's copy of the player's trial runs in line with the server. Calls about a single
 * trial, except the preview, pass through Step, which applies the mission state in the reply and
 * then publishes the trial state; Change adds a new fetch after a failure. RunOf creates an entry
 * in _runs when a trial is first observed, and Step publishes only to trials with an entry. The
 * session number and the request numbers keep outdated replies out. The same runs and the trial
 * assets also provide balances and presentations for brokerage entries of points.
 */
#include "modes/trials/TrialsManager.h"

#include <algorithm>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/objectives/ObjectivesManager.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "platform/core/Root.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "trov/services/trials/game/v1/trials.pb.h"

namespace modes {

using namespace trov::services::trials::game::v1;
using economy::objectives::ObjectivePtr;
using economy::objectives::ObjectivesManager;
using missions::MissionManager;

namespace {

// These return the state that a reply contains, or null. Its place depends on the type of the
// reply.

template <class Reply>
const missions::services::missions::game::v1::MissionState* MissionIn(const Reply& reply) {
    // The branch is chosen at compile time by the accessors that the reply type has. A reply with
    // an encounter result is searched inside that result, and a type with neither accessor gives
    // null, so Step leaves the mission alone. The pointer refers into the reply and is valid only
    // as long as the reply is.
    if constexpr (requires { reply.encounter_result(); }) {
        return MissionIn(reply.encounter_result());
    } else if constexpr (requires { reply.mission_state(); }) {
        return reply.has_mission_state() ? &reply.mission_state() : nullptr;
    } else {
        return nullptr;
    }
}

template <class Reply>
const TrialState* StateIn(const Reply& reply) {
    if constexpr (requires { reply.result(); }) {
        return StateIn(reply.result());
    } else {
        return reply.has_state() ? &reply.state() : nullptr;
    }
}

template <class Request>
Request About(std::string trialID, const TrialsManager::Ids& heroIDs = {}) {
    Request request;
    request.set_trial_i_d(std::move(trialID));
    // Request types without a list of heroes compile too, and ignore heroIDs.
    if constexpr (requires { request.hero_i_ds(); }) {
        request.mutable_hero_i_ds()->Assign(heroIDs.begin(), heroIDs.end());
    }
    return request;
}

}  // namespace

TrialsManager::TrialsManager(platform::Root& root)
    : Manager(root, "trials"), _client{root.CallInvoker()} {}

void TrialsManager::Init() {
    // The presentation manager is optional, unlike the brokerage manager below, which must exist.
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        presentation->RegisterBrokeragePresentationProvider(AtRiskBrokerType, *this);
    }
    Root().MustGetManagerOfType<economy::BrokerageManager>().RegisterVerifier(*this,
                                                                              {AtRiskBrokerType});
    // The values are copied into _trialAssets, which lives as long as the manager, so TrialAssets
    // can also be called before Init and after Shut.
    _assets.emplace(*this);
    _subs.Add(_assets->AllValues().Subscribe(
        [this](const TrialList& trials) { _trialAssets.OnNext(trials); }));
}

base::Task<> TrialsManager::Shut() {
    _feed.End();
    // The subscription is to values of _assets, so it ends before _assets is destroyed.
    _subs.Clear();
    _assets.reset();
    co_return;
}

base::Task<> TrialsManager::OnLogin() {
    const auto hold = Hold();
    // Set before anything is fetched, because RunOf and Change start fetches only while this is
    // true.
    _isLoggedIn = true;
    const auto fetched = _feed.Fetch(
        _client.GetActiveTrials({}).Response(), [this](const GetActiveTrialsResponse& reply) {
            _activeTrialIds.OnNext({reply.trial_i_ds().begin(), reply.trial_i_ds().end()});
        });
    // Trials that were observed before may still be shown, so fetch their new state.
    for (const auto& [id, run] : _runs) Fetch(id);
    // The login waits for the list of trials, but not for the states of the runs, which reach
    // their observers later.
    co_await fetched;
}

base::Task<> TrialsManager::OnLogout() {
    // Cleared before the feed ends, because ending it runs Forget, and an observer that reacts by
    // calling RunOf must not start a new fetch.
    _isLoggedIn = false;
    _feed.End();
    co_return;
}

void TrialsManager::Forget() {
    // Step compares this number after its wait, so replies to calls from before this point are no
    // longer applied. The runs themselves stay in the map, so that existing subscriptions survive
    // and OnLogin can fetch their states again.
    ++_session;
    _activeTrialIds.OnNext({});
    for (auto& [id, run] : _runs) {
        run.AnsweredRequest = run.LastRequest;
        run.Fetched = {};
        run.State.SetValue(nullptr);
    }
}

TrialsManager::TrialPtr TrialsManager::FindTrial(const std::string& trialID) const {
    const TrialList trials = TrialAssets();
    // The iterator points into the local copy of the list. The returned pointer shares ownership,
    // so the trial outlives that copy.
    const auto found = std::ranges::find(trials, trialID, &Trial::id);
    return found == trials.end() ? nullptr : *found;
}

TrialsManager::Run& TrialsManager::RunOf(const std::string& trialID) {
    // Adds an entry if there is none. The reference stays valid, because a std::map doesn't move
    // its elements and runs aren't erased.
    Run& run = _runs[trialID];
    const bool isFetching = run.Fetched && !run.Fetched.IsDone();
    // Concurrent observers share one fetch. After a fetch that failed or found no state, the next
    // call tries again.
    if (_isLoggedIn && !run.State.Value() && !isFetching) Fetch(trialID);
    return run;
}

void TrialsManager::Fetch(const std::string& trialID) {
    const auto fetched = GetTrialState(trialID);
    // Kept so that KnownTrialState can wait for the same request and receive its error, while the
    // handler below only logs it. This also adds an entry if Change fails for a trial that hasn't
    // been observed.
    _runs[trialID].Fetched = fetched;
    const auto failed = [this, trialID, hold = Hold()](const std::exception_ptr& error) {
        Logger().Logf(platform::LogLevel::Warn, "Could not fetch trial state for '{0}': {1}",
                      trialID, error);
    };
    base::FireAndForget(base::AnyTask(fetched), failed);
}

template <class Reply>
base::Task<Reply> TrialsManager::Step(std::string trialID, base::Task<Reply> call) {
    const auto hold = Hold();
    const int session = _session;
    const auto observed = _runs.find(trialID);
    // A trial without an entry gets number 0. If an entry is added during the wait, this reply
    // still counts as long as no numbered request has been answered, since 0 >= 0 but not 0 >= 1.
    const int request = observed == _runs.end() ? 0 : ++observed->second.LastRequest;
    Reply reply = co_await std::move(call);
    // The caller still gets the reply after a logout, but nothing in it is applied.
    if (session != _session) co_return reply;
    if (const auto* const mission = MissionIn(reply)) {
        // Comes before the trial state is published, so that an observer of that state finds the
        // mission already updated.
        Root().MustGetManagerOfType<MissionManager>().ApplyStateToMission(*mission);
    }
    const TrialState* const state = StateIn(reply);
    // Searched again, because the trial may have been observed for the first time during the wait.
    const auto run = _runs.find(trialID);
    // If the reply to request 2 arrives first, AnsweredRequest becomes 2 and the later reply to
    // request 1 is dropped. If request 2 fails instead, AnsweredRequest stays lower and the reply
    // to request 1 is published.
    if (state && run != _runs.end() && request >= run->second.AnsweredRequest) {
        run->second.AnsweredRequest = request;
        run->second.State.OnNext(std::make_shared<const TrialState>(*state));
    }
    co_return reply;
}

template <class Reply>
base::Task<Reply> TrialsManager::Change(std::string trialID, base::Task<Reply> call) {
    const auto hold = Hold();
    const base::Task<Reply> changed = Step(trialID, std::move(call));
    // Waits for the end without throwing, so that a failure can start a fetch first. Get then
    // throws the original error to the caller, who doesn't wait for that fetch.
    co_await changed.Ended();
    if (changed.Error() && _isLoggedIn) Fetch(trialID);
    co_return changed.Get();
}

base::Task<TrialsManager::Ids> TrialsManager::GetActiveTrials() {
    const auto hold = Hold();
    const auto response = _client.GetActiveTrials({}).Response();
    co_await _feed.Ask(response, [this](const GetActiveTrialsResponse& reply) {
        _activeTrialIds.OnNext({reply.trial_i_ds().begin(), reply.trial_i_ds().end()});
    });
    // A trial that has opened again has new runs.
    for (const auto& [id, run] : _runs) {
        // Checked here because the player may have logged out while the list was on its way.
        if (_isLoggedIn) Fetch(id);
    }
    const GetActiveTrialsResponse reply = response.Get();
    co_return Ids(reply.trial_i_ds().begin(), reply.trial_i_ds().end());
}

base::Task<TrialsManager::TrialStatePtr> TrialsManager::GetTrialState(std::string trialID) {
    const auto hold = Hold();
    const auto reply = co_await Step(
        trialID, _client.GetTrialState(About<GetTrialStateRequest>(trialID)).Response());
    // This is the state from this call's own reply. It can differ from the published one if a
    // later request was answered first.
    co_return reply.has_state() ? std::make_shared<const TrialState>(reply.state()) : nullptr;
}

base::Task<PreviewPointsResponse> TrialsManager::PreviewPoints(std::string trialID, Ids heroIDs) {
    return _client.PreviewPoints(About<PreviewPointsRequest>(std::move(trialID), heroIDs))
        .Response();
}

base::Task<TrialsManager::FightSetup> TrialsManager::StartFight(std::string trialID, Ids heroIDs) {
    const auto hold = Hold();
    const int session = _session;
    auto reply = co_await Step(
        trialID, _client.StartFight(About<StartFightRequest>(trialID, heroIDs)).Response());
    // Step returns normally after a logout, so the session has to be compared here as well.
    if (session != _session) throw base::CancelledError("the player has logged out");
    if (!reply.has_setup()) {
        throw base::InvalidOperationError("The server's response has no fight setup");
    }
    co_return std::move(*reply.mutable_setup());
}

base::Task<ResolveFightResponse> TrialsManager::ResolveFight(std::string trialID,
                                                             ResolveState resolveState,
                                                             FightEncounterResolveData resolveData,
                                                             platform::CallOptions options) {
    auto request = About<ResolveFightRequest>(trialID);
    *request.mutable_resolve_data() = std::move(resolveData);
    request.set_resolve_state(resolveState);
    // The request already holds its own copy of the ID, so the ID can be moved whatever the order
    // in which the arguments are evaluated. A failure goes to the caller without a new fetch,
    // because this uses Step and not Change.
    return Step(std::move(trialID),
                _client.ResolveFight(std::move(request), std::move(options)).Response());
}

base::Task<AbandonLockedFightResponse> TrialsManager::AbandonLockedFight(std::string trialID) {
    return Change(trialID,
                  _client.AbandonLockedFight(About<AbandonLockedFightRequest>(trialID)).Response());
}

base::Task<CashoutResponse> TrialsManager::Cashout(std::string trialID) {
    return Change(trialID, _client.Cashout(About<CashoutRequest>(trialID)).Response());
}

base::Task<RecoverResponse> TrialsManager::Recover(std::string trialID) {
    return Change(trialID, _client.Recover(About<RecoverRequest>(trialID)).Response());
}

base::Observable<TrialsManager::TrialStatePtr> TrialsManager::ObserveTrialState(
    const std::string& trialID) {
    return RunOf(trialID).State;
}

base::Task<TrialsManager::TrialStatePtr> TrialsManager::KnownTrialState(
    const std::string& trialID) {
    const Run& run = RunOf(trialID);
    // Without a known state, a logged-in player gets the fetch that RunOf has found or started. If
    // there is no fetch, as after a logout, the task completes at once with null.
    if (run.State.Value() || !run.Fetched)
        return base::Task<TrialStatePtr>::FromResult(run.State.Value());
    return run.Fetched;
}

base::Observable<int64_t> TrialsManager::ObserveAtRisk(const std::string& trialID) {
    // Null states, such as those after a logout, are skipped, and a new state with the same points
    // isn't reported again.
    return ObserveTrialState(trialID)
        .WhereNotNull()
        .Select([](const TrialStatePtr& state) -> int64_t { return state->at_risk(); })
        .DistinctUntilChanged();
}

base::Observable<int64_t> TrialsManager::ObserveBankedPoints(const std::string& trialID) {
    return ObserveTrialState(trialID)
        .WhereNotNull()
        .Select([](const TrialStatePtr& state) -> int64_t { return state->banked_points(); })
        .DistinctUntilChanged();
}

base::Observable<std::vector<ObjectivePtr>> TrialsManager::ChallengeObjectivesAsObservable(
    const std::string& trialID) const {
    return Root().MustGetManagerOfType<ObjectivesManager>().ObjectivesAsObservable().Select(
        [trialID](const std::vector<ObjectivePtr>& all) {
            std::vector<ObjectivePtr> challenges;
            std::ranges::copy_if(all, std::back_inserter(challenges), [&](const auto& objective) {
                return objective->Category() == ChallengeObjectivesCategory &&
                       objective->Group() == trialID;
            });
            return challenges;
        });
}

base::Task<std::optional<missions::NodeFirstTimeRewards>> TrialsManager::GetTierClearRewards(
    std::string trialID, int32_t tierIndex) {
    const auto hold = Hold();
    const TrialPtr trial = FindTrial(trialID);
    // A trial with three tiers accepts the indexes 0 to 2.
    if (!trial || tierIndex < 0 || tierIndex >= trial->tiers_size()) co_return std::nullopt;
    const std::string& node = trial->tiers(tierIndex).clear_node_id();
    if (node.empty()) co_return std::nullopt;
    const auto mission =
        Root().MustGetManagerOfType<MissionManager>().GetMission(trial->mission_id());
    // The rewards are read from the mission's asset, which may not have arrived yet. Closing the
    // client ends the wait. The local trial pointer keeps node valid meanwhile.
    co_await base::FirstAsync(mission->AssetObservable(), Root().Closing());
    co_return mission->GetFirstTimeRewardsByNode(node);
}

base::Task<bool> TrialsManager::HasClaimedTierClearRewards(std::string trialID, int32_t tierIndex) {
    const auto rewards = co_await GetTierClearRewards(std::move(trialID), tierIndex);
    // False both for unclaimed rewards and for a tier that has none.
    co_return rewards && rewards->ImmediateRewardsClaimed;
}

std::optional<TrialsManager::AtRiskContext> TrialsManager::GetAtRiskContext(
    const economy::IBrokerageEntry& entry) {
    if (entry.Type() != AtRiskBrokerType) return std::nullopt;
    const auto number = [&entry](const char* extra) {
        constexpr double most = std::numeric_limits<int32_t>::max();
        // A missing number becomes -1. The clamp comes before the cast, because converting a
        // double that is out of range is undefined: 3e9 becomes 2147483647. The cast cuts off
        // fractions, so 2.9 becomes 2.
        return static_cast<int32_t>(
            std::clamp(entry.TryGetExtraAsNumber(extra).value_or(-1), -most, most));
    };
    return AtRiskContext{
        entry.TryGetExtraAsString(AtRiskSourceExtra).value_or(""), number(AtRiskTierExtra),
        entry.TryGetExtraAsString(AtRiskTierIdExtra).value_or(""), number(AtRiskFightExtra),
        entry.TryGetExtraAsString(AtRiskChallengeExtra).value_or("")};
}

std::string TrialsManager::GetAtRiskSource(const economy::IBrokerageEntry& entry) {
    const auto context = GetAtRiskContext(entry);
    return context ? context->Source : "";
}

base::Task<std::optional<economy::PresentationEntries>> TrialsManager::TryGetPresentationEntry(
    economy::BrokerageEntryPtr entry, double quantity) {
    if (entry->Type() != AtRiskBrokerType) co_return std::nullopt;
    const TrialPtr trial = FindTrial(entry->ID());
    if (!trial || !trial->has_at_risk_presentable()) co_return std::nullopt;
    const platform::NameDescriptionIcon shown({trial, &trial->at_risk_presentable()});
    co_return economy::PresentationEntries{
        std::make_shared<economy::StandardPresentationEntry>(std::move(entry), shown, quantity)};
}

TrialsManager::Answer TrialsManager::CanTake(const economy::IBrokerageEntry&) { return {}; }

std::optional<economy::SimpleBrokerageBalance> TrialsManager::GetBalance(
    const economy::IBrokerageEntry& entry) {
    if (entry.Type() != AtRiskBrokerType) return std::nullopt;
    // Asking for a balance counts as observing the trial and may start a fetch. Until the state
    // arrives the balance is 0, so a later call can give another result.
    const TrialStatePtr state = RunOf(entry.ID()).State.Value();
    return economy::SimpleBrokerageBalance{state ? static_cast<double>(state->at_risk()) : 0, {}};
}

}  // namespace modes
