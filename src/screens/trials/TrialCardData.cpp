/*
 * Gathers what a trial's card shows from the trial's assets, the state of the player's run and the
 * leaderboard. `Follow` starts the first two subscriptions; a trial that is found leads on to its
 * window and, if the id differs, to its leaderboard. These sources set plain properties, from
 * which `UpdateComputedProperties` derives the status, the texts and the milestone bar.
 */
#include "screens/trials/TrialCardData.h"

#include <algorithm>

#include "base/Operators.h"
#include "base/Text.h"
#include "events/assets/leaderboards/common/leaderboards.pb.h"
#include "events/assets/leaderboards/common/reward_tables.pb.h"
#include "trov/services/trials/game/v1/trials.pb.h"
#include "ui/core/messages/TrialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/TrialsFormat.h"

namespace ui {

using namespace std::chrono_literals;
using modes::TrialsManager;
using pursuits::LeaderboardsManager;
using trov::assets::trials::client::SCORE_AGGREGATION_MAX;

namespace {

// The time before its end from which a trial counts as closing soon.
constexpr base::Ticks ClosingSoon = 4h;

/// Returns the name of a tier. Tiers beyond the last configured one share its name.
std::string TierName(const TrialsManager::Trial& trial, int32_t tier) {
    std::string name;
    if (!trial.tiers().empty()) {
        // With three tiers, index 5 takes the name of tier 2. The label used for a blank name
        // below still gets the index as it was passed.
        const auto& shown = trial.tiers(std::clamp(tier, 0, trial.tiers_size() - 1));
        name = base::Trim(shown.presentable().name_localized().translated());
    }
    return TrialsFormat::Title(name.empty() ? TrialsFormat::TierLabel(tier) : name);
}

/// Returns the lowest milestone above the score, or 0 if there is none.
int64_t NextMilestone(const pursuits::RewardTablePtr& table, int64_t score) {
    // Zero also means that nothing was found yet, so the milestones may come in any order. For
    // thresholds 300, 100 and 200 and a score of 100, `next` becomes 300, skips 100 as already
    // reached, and ends at 200.
    int64_t next = 0;
    if (!table) return next;
    for (const auto& milestone : table->milestones()) {
        const int64_t threshold = milestone.score_threshold();
        if (threshold > score && (next == 0 || threshold < next)) next = threshold;
    }
    return next;
}

}  // namespace

void TrialCardData::Follow() {
    auto* const trials = GameUIManager::ManagerOfType<TrialsManager>();
    if (!trials || TrialId.empty()) return;
    _trials = trials->TrialAssetsAsObservable().Subscribe([this](const auto& all) {
        const auto found = std::ranges::find_if(all, [this](const TrialPtr& trial) {
            return base::EqualsIgnoreCase(trial->id(), TrialId);
        });
        // A list without this trial leaves the last known one in place.
        if (found != all.end()) FollowTrial(*found);
    });
    _state = trials->ObserveTrialState(TrialId).Subscribe([this](const StatePtr& state) {
        // Compares with the old state, so it has to come before `SetState`. The first state to
        // arrive has no predecessor and does not count as the end of a run.
        const bool hasRunEnded = State() && state && state->runs_used() != State()->runs_used();
        SetState(state);
        if (hasRunEnded) FetchRank();  // the run's points count toward the rank now
    });
}

void TrialCardData::FollowTrial(TrialPtr trial) {
    if (!SetTrial(std::move(trial))) return;
    FollowWindow();
    // An updated trial with the same leaderboard keeps its rank, milestones and subscriptions
    // instead of starting again from zero.
    if (LeaderboardId() == _leaderboard) return;
    _leaderboard = LeaderboardId();
    FollowLeaderboard();
}

void TrialCardData::FollowWindow() {
    const AvailabilityWindow window = Window();
    // A copy of the window that ends four hours early. For a trial that ends at 20:00 it ends at
    // 16:00, which triggers an update just when closing soon begins.
    AvailabilityWindow calm = window;
    if (calm.EndAt) *calm.EndAt -= ClosingSoon;
    // The state passed in is ignored because it may be that of the shortened copy, which ends too
    // early. The real window is asked instead.
    _window = base::Merge(window.Observe(), calm.Observe()).Subscribe([this](AvailabilityState) {
        SetAvailability(Window().State());
        // When the copy ends, the availability itself does not change, so the properties have to
        // be recomputed explicitly.
        UpdateComputedProperties();
    });
}

void TrialCardData::FollowLeaderboard() {
    // Clears what belongs to the former leaderboard and ends its subscriptions before the return
    // below, so that a trial without a leaderboard does not keep old ranks.
    SetMilestones(nullptr);
    SetLeaderboardRank(0);
    _milestones.End();
    _score.End();
    auto* const leaderboards = GameUIManager::ManagerOfType<LeaderboardsManager>();
    if (!leaderboards || _leaderboard.empty()) return;
    _milestones = leaderboards->ObservableRankedRewardsForLeaderboard(_leaderboard)
                      .Subscribe([this](const RewardTablePtr& table) { SetMilestones(table); });
    // The server may report a new score only after the end of the run.
    _score = leaderboards->ObserveScore(_leaderboard, 0)
                 .Subscribe([this](const pursuits::ScorePtr& score) {
                     SetLeaderboardRank(score ? static_cast<int32_t>(score->rank()) : 0);
                 });
    FetchRank();
}

void TrialCardData::FetchRank() {
    if (_leaderboard.empty()) return;
    TrialsFetchRankMessage message;
    message.LeaderboardId = _leaderboard;
    message.OnRank = WhileLatest(*this, _rank, [this](const std::optional<int64_t>& rank) {
        // A missing rank becomes 0, the same value as for a missing score.
        SetLeaderboardRank(static_cast<int32_t>(rank.value_or(0)));
    });
    GameUIManager::SendUIMessage(std::move(message));
}

AvailabilityWindow TrialCardData::Window() const {
    if (!Trial()) return {};
    // Protobuf returns a default message for a field that is not set, which would look like a real
    // date. A null pointer says that there is none.
    return AvailabilityWindow::From(Trial()->has_start_at() ? &Trial()->start_at() : nullptr,
                                    Trial()->has_end_at() ? &Trial()->end_at() : nullptr);
}

std::string TrialCardData::LeaderboardId() const {
    return Trial() ? Trial()->leaderboard_id() : "";
}

bool TrialCardData::CanCashOut() const {
    // A pending loss qualifies even when no points are at risk.
    return State() && (State()->at_risk() > 0 || State()->loss_pending()) &&
           !State()->out_of_runs() && !IsReadOnly();
}

void TrialCardData::UpdateComputedProperties() {
    // Empty messages take the place of data that has not arrived, so the code below can read
    // fields without checking for null.
    static const TrialsManager::TrialState NoRun;
    static const TrialsManager::Trial Unknown;
    const auto& run = State() ? *State() : NoRun;
    const auto& trial = Trial() ? *Trial() : Unknown;

    SetName(TrialsFormat::Title(trial.presentable().name_localized().translated()));
    SetDescription(trial.presentable().description_localized().translated());
    SetIcon(trial.presentable().icon());
    SetPointsIcon(trial.at_risk_presentable().icon());
    SetIsBestRunScoring(trial.score_aggregation() == SCORE_AGGREGATION_MAX);

    // Points, a higher tier or a started fight each mark a run as begun: no points in tier 0 with
    // `fight` at 1 is already in progress.
    const bool isFresh = run.at_risk() <= 0 && run.tier_index() <= 0 && run.fight() < 1;
    // The order sets the priority: being out of runs hides a pending loss, and a pending loss
    // counts even if the run looks fresh.
    SetStatus(run.out_of_runs()    ? TrialCardStatus::OutOfRuns
              : run.loss_pending() ? TrialCardStatus::LossPending
              : isFresh            ? TrialCardStatus::Ready
                                   : TrialCardStatus::InProgress);
    SetTierText(TierName(trial, run.tier_index()));
    SetStreakText(TrialsFormat::Points(run.streak()));
    SetPointsText(TrialsFormat::Points(run.at_risk()));
    SetRankText(TrialsFormat::RankText(LeaderboardRank()));
    SetHasRunLimit(trial.max_runs() > 0 && !run.out_of_runs());
    SetRunsLeftText(TrialsFormat::RunsLeftText(trial.max_runs(), run.runs_used()));

    const auto end = Window().EndAt;
    // With three hours left this is true, with five it is false, and without an end it stays
    // false.
    SetIsClosingSoon(!IsReadOnly() && end && *end - AvailabilityWindow::ServerNow() <= ClosingSoon);

    MilestoneBar->SetBestRunOnly(IsBestRunScoring());
    MilestoneBar->SetBanked(run.banked_points());
    MilestoneBar->SetAtRisk(run.at_risk());
    // Points at risk do not count here. With 80 banked, 50 at risk and milestones at 100 and 200,
    // the threshold is 100.
    MilestoneBar->SetThreshold(NextMilestone(Milestones(), run.banked_points()));
    ItemVisualElementData::UpdateComputedProperties();
}

}  // namespace ui
