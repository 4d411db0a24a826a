/*
 * Keeps the player's objectives in step with the server: it fetches states, requests new
 * objectives on a timer, claims rewards and turns changes into pending notifications. Replies go
 * through _feed to OnReply or OnIssued and on to OnStates, which stores the states, works out
 * dependent ones, records the news and then publishes. Publishing runs subscribers, which may log
 * out at once, so code that goes on after it, or after a wait, compares _session with the number
 * it noted before. Forget raises that number and clears what belongs to the player.
 */
#include <algorithm>

#include "base/Operators.h"
#include "economy/objectives/ObjectivesManager.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "zek/services/objectives/game/v1/objectives.pb.h"

namespace economy::objectives {

using namespace std::chrono_literals;
using namespace zek::services::objectives::game::v1;
using Progress = ObjectiveWithState::Progress;

namespace {

/// The delay after a failure, or when the server names a time that has already passed.
constexpr base::Ticks pause = 1min;

}  // namespace

base::Task<> ObjectivesManager::OnLogin() {
    const auto hold = Hold();
    const auto fetched = RefreshObjectiveStates();
    // Read after the fetch has been started, so a session change made by the start itself doesn't
    // count. A change during the wait means that the player has left, and nothing is issued.
    const int session = _session;
    co_await fetched;
    if (session == _session) co_await IssueObjectivesNow();
}

base::Task<> ObjectivesManager::OnLogout() {
    _feed.End();
    co_return;
}

void ObjectivesManager::Forget() {
    // Comes first, so that calls still waiting and handlers further up the stack can tell that
    // their session is over, and a failed call doesn't start a timer again.
    ++_session;
    _issueTimer.End();
    _retryTimer.End();
    _endedToRetry.clear();
    _ends.Clear();
    _hasStates = false;
    // The objectives themselves stay, since they also hold what the assets say; only their states
    // go. WorkOutAll has to follow, as what is visible depends on those states.
    for (const auto& [id, objective] : *_objectives) objective->OnState(nullptr);
    WorkOutAll();
    _pendingNotifications.clear();
    _nextIssueByCategory.clear();
    Publish();
    PublishCategories();
    _hasPendingNotifications.SetValue(false);
    _isClaimAllRestricted.SetValue(true);
}

base::Task<> ObjectivesManager::RefreshObjectiveStates() {
    return _feed.Fetch(_client.GetObjectiveStates({}).Response(),
                       [this](const GetObjectiveStatesResponse& reply) {
                           _hasStates = true;
                           OnReply(reply, true);
                       });
}

base::Task<> ObjectivesManager::RefreshObjectives(std::vector<std::string>) { co_return; }

template <class Reply>
void ObjectivesManager::OnReply(const Reply& reply, bool areAll) {
    const int session = _session;
    OnStates(reply.update().objective_states(), areAll);
    // Skipped if a subscriber logged out during OnStates, as this would overwrite the value that
    // Forget has just set.
    if (session == _session) _isClaimAllRestricted.SetValue(reply.is_claim_all_restricted());
}

void ObjectivesManager::OnStates(const ServerStates& states, bool areAll) {
    std::map<std::string, Progress> before;
    for (const ServerState& state : states) {
        const std::string& id = state.objective_i_d();
        if (id.empty()) continue;
        ObjectiveWithState& objective = GetOrCreate(id);
        // Taken before the new state is stored. If an id occurs twice in a reply, emplace keeps
        // the first entry, so the comparison is still with the time before the reply.
        before.emplace(id, objective.Now());
        objective.OnState(std::make_shared<const ServerState>(state));
        _ends.Set(id, state.has_expires_at() ? std::optional(base::ToUtcTime(state.expires_at()))
                                             : std::nullopt);
    }
    // A full reply also speaks through what it lacks: states that aren't in it are dropped along
    // with their expiry. A partial one leaves other objectives alone and reworks just the chains
    // of those it names.
    if (areAll) {
        for (const auto& [id, objective] : *_objectives) {
            if (before.contains(id)) continue;
            objective->OnState(nullptr);
            _ends.Set(id, std::nullopt);
        }
        WorkOutAll();
    } else {
        std::set<std::string> told;
        for (const auto& [id, progress] : before) told.insert(id);
        WorkOutChainsOf(told);
    }
    const size_t pending = _pendingNotifications.size();
    // Needs the states worked out above, and runs before Publish so that subscribers already find
    // the new records.
    for (const auto& [id, progress] : before) Record(_objectives->at(id), progress);
    const bool areMore = _pendingNotifications.size() > pending;
    Publish();
    // The decision to emit was made before Publish, but the value is read after it, because a
    // subscriber may have acknowledged the records or logged out by then.
    if (areMore) _hasPendingNotifications.OnNext(!_pendingNotifications.empty());
}

// Becoming claimable takes precedence: going from 2/3 to a claimable 3/3 gives one record of
// completion and none of steps. An objective that was claimable before isn't announced as complete
// again.
void ObjectivesManager::Record(const ObjectivePtr& objective, const Progress& before) {
    ObjectiveNotificationPtr record;
    if (objective->CanClaim() && before.State != ObjectiveState::Claimable) {
        record = std::make_shared<const ObjectiveCompleteNotification>(objective);
    } else if (objective->CompletedSteps() != before.CompletedSteps) {
        record = std::make_shared<const ObjectiveCompletedStepsNotification>(objective,
                                                                             before.CompletedSteps);
    }
    if (record) _pendingNotifications.emplace(record->ID, record);
}

void ObjectivesManager::OnDeleted(const google::protobuf::RepeatedPtrField<std::string>& ids) {
    std::set<std::string> deleted;
    for (const std::string& id : ids) {
        const auto found = _objectives->find(id);
        // Ids that aren't known are skipped, not created. For the others the chains are reworked,
        // because links are hidden when their parent goes.
        if (found == _objectives->end()) continue;
        found->second->OnDeleted();
        _ends.Set(id, std::nullopt);
        deleted.insert(id);
    }
    WorkOutChainsOf(deleted);
    Publish();
}

base::Task<> ObjectivesManager::IssueObjectivesNow() {
    const auto hold = Hold();
    const int session = _session;
    _issueTimer.End();
    try {
        co_await _feed.Ask(_client.IssueObjectives({}).Response(),
                           [this](const IssueObjectivesResponse& reply) { OnIssued(reply); });
    } catch (...) {
        // Tries again in a minute unless the player has left, and still passes the error on to
        // whoever awaits this call.
        if (session == _session) IssueIn(pause);
        throw;
    }
}

void ObjectivesManager::OnIssued(const IssueObjectivesResponse& reply) {
    const int session = _session;
    OnStates(reply.update().objective_states());
    if (session != _session) return;
    _nextIssueByCategory.clear();
    std::optional<base::UtcTime> next;
    for (const auto& category : reply.categories()) {
        if (!category.has_next_issue_at()) continue;
        const base::UtcTime at = base::ToUtcTime(category.next_issue_at());
        _nextIssueByCategory[category.name()] = at;
        // One timer serves all categories and follows the earliest time: with 1h and 3h it waits
        // 1h, and the reply to that call sets the next one. Without any time no timer is started.
        if (!next || at < *next) next = at;
    }
    _issueTimer.End();
    if (next) {
        const base::Ticks wait =
            *next - Root().MustGetManagerOfType<platform::ClockManager>().ServerNow();
        // A time that isn't in the future would cause one call right after another, so the wait is
        // then a minute.
        IssueIn(wait > base::Ticks(0) ? wait : pause);
    }
    PublishCategories();
}

void ObjectivesManager::IssueIn(base::Ticks span) {
    _issueTimer = base::Timer(span).Subscribe([this] {
        base::FireAndForget(IssueObjectivesNow(), [hold = Hold(),
                                                   this](const std::exception_ptr& error) {
            Logger().Logf(platform::LogLevel::Warn, "Failed to request new objectives: {0}", error);
        });
    });
}

void ObjectivesManager::FetchEnded(const std::vector<std::string>& ids) {
    base::FireAndForget(FetchStates(ids), [hold = Hold(), this](const std::exception_ptr& error) {
        Logger().Logf(platform::LogLevel::Warn,
                      "Failed to fetch the states of ended objectives: {0}", error);
    });
}

// Takes the ids by value, since they are needed after the wait, when the caller's vector may be
// gone. On failure they join _endedToRetry, so one retry can cover the ids of several failed
// calls.
base::Task<> ObjectivesManager::FetchStates(std::vector<std::string> ids) {
    const auto hold = Hold();
    const int session = _session;
    GetObjectiveStatesRequest request;
    for (const std::string& id : ids) request.add_objective_i_ds(id);
    try {
        co_await _feed.Ask(_client.GetObjectiveStates(std::move(request)).Response(),
                           [this](const GetObjectiveStatesResponse& reply) { OnReply(reply); });
    } catch (...) {
        if (session == _session) {
            _endedToRetry.insert(_endedToRetry.end(), ids.begin(), ids.end());
            _retryTimer = base::Timer(pause).Subscribe(
                [this] { FetchEnded(std::exchange(_endedToRetry, {})); });
        }
        throw;
    }
}

base::Task<ObjectivesManager::ClaimObjectivesResponsePtr> ObjectivesManager::ClaimObjective(
    std::string id) {
    return ClaimObjectives({std::move(id)});
}

base::Task<ObjectivesManager::ClaimObjectivesResponsePtr> ObjectivesManager::ClaimObjectives(
    std::vector<std::string> ids) {
    ClaimObjectivesRequest request;
    for (std::string& id : ids) request.add_objective_i_ds(std::move(id));
    return Claim(_client.ClaimObjectives(std::move(request)).Response());
}

base::Task<ObjectivesManager::ClaimObjectivesResponsePtr>
ObjectivesManager::ClaimObjectivesByCategory(std::string category) {
    ClaimObjectivesByCategoryRequest request;
    request.set_category(std::move(category));
    return Claim(_client.ClaimObjectivesByCategory(std::move(request)).Response());
}

base::Task<ObjectivesManager::ClaimObjectivesResponsePtr> ObjectivesManager::Claim(
    base::Task<ClaimObjectivesResponse> call) {
    const auto hold = Hold();
    // The reply is applied first and only then returned, so callers find the claimed objectives
    // already up to date. The second co_await reads the result of the same call and sends no new
    // request.
    co_await _feed.Ask(call, [this](const ClaimObjectivesResponse& reply) { OnReply(reply); });
    co_return std::make_shared<const ClaimObjectivesResponse>(co_await call);
}

ObjectivesManager::Notifications ObjectivesManager::GetPendingNotifications() const {
    Notifications pending;
    for (const auto& [id, record] : _pendingNotifications) pending.push_back(record);
    return pending;
}

void ObjectivesManager::AcknowledgeNotifications(const Notifications& notifications) {
    size_t removed = 0;
    // Records that were acknowledged before count as 0, so passing them again is harmless, and if
    // none was pending nothing is emitted.
    for (const auto& record : notifications) removed += _pendingNotifications.erase(record->ID);
    // Emit even if the value is still true, to announce notifications that arrived in the meantime.
    if (removed > 0) _hasPendingNotifications.OnNext(!_pendingNotifications.empty());
}

}  // namespace economy::objectives
