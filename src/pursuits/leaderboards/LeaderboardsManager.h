#pragma once

#include <compare>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/BrokerageManager.h"
#include "events/assets/leaderboards/client/leaderboards.fwd.h"
#include "events/services/leaderboards/game/v1/leaderboards.client.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "pursuits/leaderboards/LeaderboardPayouts.h"

namespace pursuits {

using ScorePtr = std::shared_ptr<const events::assets::leaderboards::common::Score>;

/// A row of a leaderboard.
struct ScoreWithPlayer {
    std::string PlayerId;
    ScorePtr Score;
    base::Observable<platform::PlayerProfileManager::ProfilePtr> PlayerProfile;
};

/// The scores of players on the leaderboards in the config data, and the rewards for them. Scores
/// are cached until they expire or change. The server pushes changes, after which the player's own
/// scores are requested again. The player's scores are cleared at logout. Main thread.
class LeaderboardsManager : public platform::Manager,
                            public platform::LoginCallbacks,
                            public economy::IBrokeragePresentationProvider,
                            public economy::IBrokerageEntryTakeVerifier {
public:
    using Leaderboard = events::assets::leaderboards::client::Leaderboard;
    using LeaderboardPtr = std::shared_ptr<const Leaderboard>;
    using ScoresType = events::services::leaderboards::game::v1::ScoresType;

    /// Brokerage entries of this type have the id of a leaderboard.
    static constexpr const char* LeaderboardBrokerType = "score";

    explicit LeaderboardsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// Emit null if the config data has no leaderboard or reward table with this id.
    base::Observable<LeaderboardPtr> ObserveLeaderboard(const std::string& leaderboardId) const;
    base::Observable<RewardTablePtr> ObserveRankedRewards(const std::string& rewardTableId) const;
    base::Observable<RewardTablePtr> ObservableRankedRewardsForLeaderboard(
        const std::string& leaderboardId) const;

    /// Emits the player's own score, null if there is none. Doesn't emit before the score is known.
    base::Observable<ScorePtr> ObserveScore(const std::string& leaderboardId, int32_t window);
    /// Emits the payout for the player's rank in the first window.
    base::Observable<std::optional<LeaderboardPayout>> ObservePayout(
        const std::string& leaderboardId);
    /// `SCORES_TYPE_ME` returns only the player's own row, if there is one.
    base::Task<std::vector<ScoreWithPlayer>> GetScores(std::string leaderboardId, ScoresType type,
                                                       int32_t window, int32_t limit,
                                                       int32_t offset);

    /// Emits each milestone once, as soon as the config data with its rewards is available.
    base::Observable<MilestoneReachedPtr> MilestonesReachedAsObservable() const {
        return _milestonesReached;
    }
    base::Observable<MilestoneReachedPtr> ObserveMilestonesReached(
        const std::string& leaderboardId) const;

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override;
    /// Scores can't be spent.
    Answer CanTake(const economy::IBrokerageEntry&) override { return {}; }
    std::optional<economy::SimpleBrokerageBalance> GetBalance(
        const economy::IBrokerageEntry& entry) override;

private:
    using GetScoresResponse = events::services::leaderboards::game::v1::GetScoresResponse;
    using Request = events::services::leaderboards::game::v1::GetScoresRequest;

    /// Rows as received from the server. A greater stamp means that they were received later.
    struct CachedScores {
        std::shared_ptr<const GetScoresResponse> Response;
        int64_t Stamp = 0;

        std::optional<base::UtcTime> Expires() const;
    };
    /// Called with the result of a request, unless the player has logged out. `isCurrent` is false
    /// if scores have changed in the meantime.
    using Keep = std::function<void(const CachedScores& scores, bool isCurrent)>;

    struct CacheKey {
        ScoresType Type;
        int32_t Window, Limit, Offset;
        auto operator<=>(const CacheKey&) const = default;
    };
    /// The player's own score in one window.
    struct ScoreState {
        const base::ReplaySubject<ScorePtr> Updates;
        ScorePtr Latest;
        int64_t Stamp = 0;
        std::optional<base::UtcTime> Expires;  ///< not set if the score must be requested
        base::Task<CachedScores> InFlight;
    };
    struct LeaderboardWithState {
        /// The latest definition, even if the config data no longer contains it.
        LeaderboardPtr Leaderboard;
        std::map<CacheKey, CachedScores> ScoresCache;
        std::map<int32_t, ScoreState> ScoreStates;  ///< by window
        /// Reached thresholds whose rewards aren't known yet.
        std::vector<int64_t> WaitingMilestones;
        int Generation = 0;  ///< changes whenever scores have changed
    };

    base::UtcTime Now() const;
    bool IsFresh(const ScoreState& score) const { return score.Expires && Now() < *score.Expires; }
    /// Requests the score if it is missing or has expired.
    ScoreState& GetScoreState(const std::string& id, int32_t window);
    /// Requests the score, or returns the request that is already running.
    base::Task<CachedScores> RefreshScore(const std::string& id, int32_t window);
    base::Task<> RefreshScoreInBackground(std::string id, int32_t window);
    void PublishScore(ScoreState& score, const CachedScores& scores, bool isCurrent);
    const CachedScores* GetCachedScores(const std::string& id, const CacheKey& key);
    /// Requests scores together with the profiles of all players in them.
    base::Task<CachedScores> FetchScores(Request request, Keep keep);
    /// Returns the rows, with the latest score in the player's own row.
    std::vector<ScorePtr> WithLatestSelfScore(const std::string& id, int32_t window,
                                              const CachedScores& scores) const;

    void OnScoresUpdated(const std::string& id);
    void PublishMilestones();
    void Forget();

    const events::services::leaderboards::game::v1::LeaderboardsServiceClient _client;
    std::optional<platform::TypedAssetBehaviorSubject<Leaderboard>> _leaderboardAssets;
    std::optional<
        platform::TypedAssetBehaviorSubject<events::assets::leaderboards::common::RewardTable>>
        _rewardTableAssets;
    const base::BehaviorSubject<platform::EntityState<std::string, Leaderboard>> _leaderboards;
    const base::BehaviorSubject<
        platform::EntityState<std::string, events::assets::leaderboards::common::RewardTable>>
        _rewardTables;
    std::map<std::string, RewardTablePtr> _rewardTablesById;
    /// Entries are never removed, since running requests refer to them.
    std::map<std::string, LeaderboardWithState> _leaderboardsById;
    const base::Subject<MilestoneReachedPtr> _milestonesReached;
    int64_t _fetchStamp = 0;
    int _logouts = 0;
    platform::PlayerFeed _feed{*this, [this] { Forget(); }};
    base::DisposableCollection _subs;
};

}  // namespace pursuits
