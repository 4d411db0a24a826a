/*
 * Joins config data, server pushes and the player's scores into observables. Config data and
 * pushes may arrive in any order, so definitions and reached thresholds are stored first, and each
 * such arrival calls PublishMilestones to emit what has become complete. A logout clears the
 * player's scores and thresholds but keeps the definitions, which don't depend on the player.
 */
#include "pursuits/leaderboards/LeaderboardsManager.h"

#include <algorithm>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "events/assets/leaderboards/client/leaderboards.pb.h"
#include "events/assets/leaderboards/common/leaderboards.pb.h"
#include "events/assets/leaderboards/common/reward_tables.pb.h"
#include "platform/core/Root.h"

namespace pursuits {

using namespace events::assets::leaderboards::common;

LeaderboardsManager::LeaderboardsManager(platform::Root& root)
    : Manager(root, "leaderboards"), _client{root.CallInvoker()} {}

void LeaderboardsManager::Init() {
    _leaderboardAssets.emplace(*this);
    _subs.Add(_leaderboardAssets->AllById().Subscribe([this](const auto& all) {
        for (const LeaderboardPtr& leaderboard : all.Entities()) {
            _leaderboardsById[leaderboard->id()].Leaderboard = leaderboard;
        }
        // Emitted after the map is filled, so that observers who call back into the manager find
        // the new definitions there.
        _leaderboards.OnNext(all);
        PublishMilestones();
    }));
    _rewardTableAssets.emplace(*this);
    _subs.Add(_rewardTableAssets->AllById().Subscribe([this](const auto& all) {
        for (const RewardTablePtr& table : all.Entities()) _rewardTablesById[table->id()] = table;
        _rewardTables.OnNext(all);
        PublishMilestones();
    }));
    _feed.Follow<ScoreUpdatedNotification>(
        [this](const auto& push) { OnScoresUpdated(push.leaderboard_id()); });
    _feed.Follow<MilestonesReachedNotification>([this](const auto& push) {
        // Creates the entry if the leaderboard isn't known yet, so that thresholds pushed before
        // the config data aren't lost.
        auto& waiting = _leaderboardsById[push.leaderboard_id()].WaitingMilestones;
        waiting.insert(waiting.end(), push.score_thresholds().begin(),
                       push.score_thresholds().end());
        PublishMilestones();
    });
    // The presentation manager is optional, while the brokerage manager below is required.
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        presentation->RegisterBrokeragePresentationProvider(LeaderboardBrokerType, *this);
    }
    Root().MustGetManagerOfType<economy::BrokerageManager>().RegisterVerifier(
        *this, {LeaderboardBrokerType});
}

base::Task<> LeaderboardsManager::Shut() {
    _subs.Clear();
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        presentation->UnregisterBrokeragePresentationProvider(*this);
    }
    return OnLogout();
}

base::Task<> LeaderboardsManager::OnLogin() {
    // The login itself has nothing to fetch, so it passes a finished task and uses the callback to
    // refresh scores.
    return _feed.Fetch(base::Task<base::Unit>::FromResult(base::Unit()), [this](base::Unit) {
        for (const auto& [id, leaderboard] : _leaderboardsById) {
            for (const auto& [window, score] : leaderboard.ScoreStates) {
                // Scores without observers are left until GetScoreState is next called for them.
                // After a logout no score is fresh, since Forget has reset the expiry times.
                if (score.Updates.HasObservers() && !IsFresh(score)) {
                    (void)RefreshScoreInBackground(id, window);
                }
            }
        }
    });
}

base::Task<> LeaderboardsManager::OnLogout() {
    _feed.End();
    co_return;
}

void LeaderboardsManager::Forget() {
    // Tells a running PublishMilestones that its remaining milestones belong to a player who has
    // logged out.
    ++_logouts;
    std::vector<base::ReplaySubject<ScorePtr>> changed;
    for (auto& [id, leaderboard] : _leaderboardsById) {
        leaderboard.ScoresCache.clear();
        leaderboard.WaitingMilestones.clear();
        for (auto& [window, score] : leaderboard.ScoreStates) {
            score.Expires.reset();
            // Drops the running request, so that the next refresh starts its own and doesn't join
            // one made before the logout.
            score.InFlight = {};
            // Collects only scores that had a value, so observers who have seen none get no
            // needless null. They are notified after the loop, when all state is cleared, because
            // they may call back into the manager and change the maps.
            if (std::exchange(score.Latest, nullptr)) changed.push_back(score.Updates);
        }
    }
    for (const auto& updates : changed) updates.OnNext(nullptr);
}

base::Observable<LeaderboardsManager::LeaderboardPtr> LeaderboardsManager::ObserveLeaderboard(
    const std::string& leaderboardId) const {
    return _leaderboards
        .Select([leaderboardId](const auto& all) { return all.Find(leaderboardId); })
        .DistinctUntilChanged();
}

base::Observable<RewardTablePtr> LeaderboardsManager::ObserveRankedRewards(
    const std::string& rewardTableId) const {
    return _rewardTables
        .Select([rewardTableId](const auto& all) { return all.Find(rewardTableId); })
        .DistinctUntilChanged();
}

base::Observable<RewardTablePtr> LeaderboardsManager::ObservableRankedRewardsForLeaderboard(
    const std::string& leaderboardId) const {
    return base::CombineLatest(
               [](const LeaderboardPtr& leaderboard, const auto& tables) {
                   // Looks the table up again whenever either side changes, so a leaderboard that
                   // switches to another payout id gets the new table.
                   return leaderboard ? tables.Find(leaderboard->payout_id()) : nullptr;
               },
               ObserveLeaderboard(leaderboardId), _rewardTables)
        .DistinctUntilChanged();
}

base::Observable<ScorePtr> LeaderboardsManager::ObserveScore(const std::string& leaderboardId,
                                                             int32_t window) {
    // The call itself requests a missing or expired score, not the later subscription.
    return GetScoreState(leaderboardId, window).Updates;
}

base::Observable<std::optional<LeaderboardPayout>> LeaderboardsManager::ObservePayout(
    const std::string& leaderboardId) {
    return base::CombineLatest(
        [](const ScorePtr& score, const RewardTablePtr& table) {
            // Emits nothing until both the score and the table have had a first value. A score
            // known to be null then gives no payout.
            return score ? LeaderboardPayouts::FindPayout(table, score->rank(), score->total())
                         : std::nullopt;
        },
        ObserveScore(leaderboardId, 0), ObservableRankedRewardsForLeaderboard(leaderboardId));
}

base::Observable<MilestoneReachedPtr> LeaderboardsManager::ObserveMilestonesReached(
    const std::string& leaderboardId) const {
    return _milestonesReached.Where([leaderboardId](const MilestoneReachedPtr& reached) {
        return reached->LeaderboardId == leaderboardId;
    });
}

void LeaderboardsManager::PublishMilestones() {
    std::vector<MilestoneReachedPtr> reached;
    for (auto& [id, leaderboard] : _leaderboardsById) {
        // Thresholds keep waiting until both the leaderboard and its reward table are known.
        if (leaderboard.WaitingMilestones.empty() || !leaderboard.Leaderboard) continue;
        const auto table = _rewardTablesById.find(leaderboard.Leaderboard->payout_id());
        if (table == _rewardTablesById.end()) continue;
        const auto& milestones = table->second->milestones();
        // Removes a threshold as soon as its milestone is found, so that it is emitted once. If
        // 100 and 500 are waiting and the table has just 100, then 100 is published and 500 stays
        // for a later table.
        std::erase_if(leaderboard.WaitingMilestones, [&](int64_t threshold) {
            const auto found =
                std::ranges::find(milestones, threshold, &RewardTableMilestone::score_threshold);
            if (found == milestones.end()) return false;
            reached.push_back(std::make_shared<const MilestoneReached>(
                id, threshold,
                std::shared_ptr<const RewardTableMilestone>(table->second, &*found)));
            return true;
        });
    }
    // Observers run only after the loop over the map, since they may change it. If one of them
    // logs out, the counter differs and the rest is dropped.
    const int logouts = _logouts;
    for (const auto& milestone : reached) {
        if (logouts == _logouts) _milestonesReached.OnNext(milestone);
    }
}

base::Task<std::optional<economy::PresentationEntries>>
LeaderboardsManager::TryGetPresentationEntry(economy::BrokerageEntryPtr entry, double quantity) {
    // Uses find, as the index operator would add an entry for each unknown id.
    const auto found = _leaderboardsById.find(entry->ID());
    if (entry->Type() != LeaderboardBrokerType || found == _leaderboardsById.end() ||
        !found->second.Leaderboard) {
        co_return std::nullopt;
    }
    const LeaderboardPtr& leaderboard = found->second.Leaderboard;
    // The descriptor's pointer shares ownership of the leaderboard, so the shown texts outlive a
    // config update.
    const platform::NameDescriptionIcon shown({leaderboard, &leaderboard->presentable()});
    co_return economy::PresentationEntries{
        std::make_shared<economy::StandardPresentationEntry>(entry, shown, quantity)};
}

std::optional<economy::SimpleBrokerageBalance> LeaderboardsManager::GetBalance(
    const economy::IBrokerageEntry& entry) {
    if (entry.Type() != LeaderboardBrokerType) return std::nullopt;
    // May start a request but doesn't wait for it: the balance is the latest known score of window
    // 0, or 0 until there is one.
    const ScorePtr score = GetScoreState(entry.ID(), 0).Latest;
    return economy::SimpleBrokerageBalance{score ? score->score() : 0, {}};
}

}  // namespace pursuits
