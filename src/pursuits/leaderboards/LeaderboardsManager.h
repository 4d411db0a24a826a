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

/// A line of a leaderboard.
struct ScoreWithPlayer {
    std::string PlayerId;
    ScorePtr Score;
    base::Observable<platform::PlayerProfileManager::ProfilePtr> PlayerProfile;
};

/// Where players stand on the leaderboards that the config data has, and what it earns them. What
/// the server has told is used again until it expires or scores change, which the server pushes:
/// then the player's own scores are fetched anew. They end with the logout. Main thread.
class LeaderboardsManager : public platform::Manager,
                            public platform::LoginCallbacks,
                            public economy::IBrokeragePresentationProvider,
                            public economy::IBrokerageEntryTakeVerifier {
public:
    using Leaderboard = events::assets::leaderboards::client::Leaderboard;
    using LeaderboardPtr = std::shared_ptr<const Leaderboard>;
    using ScoresType = events::services::leaderboards::game::v1::ScoresType;

    /// Entries of it have the ids of leaderboards.
    static constexpr const char* LeaderboardBrokerType = "score";

    explicit LeaderboardsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// Null where the config data has none of that id. So for reward tables.
    base::Observable<LeaderboardPtr> ObserveLeaderboard(const std::string& leaderboardId) const;
    base::Observable<RewardTablePtr> ObserveRankedRewards(const std::string& rewardTableId) const;
    base::Observable<RewardTablePtr> ObservableRankedRewardsForLeaderboard(
        const std::string& leaderboardId) const;

    /// The player's own score, null for none; nothing before it is known.
    base::Observable<ScorePtr> ObserveScore(const std::string& leaderboardId, int32_t window);
    /// What the player's place in the first window earns.
    base::Observable<std::optional<LeaderboardPayout>> ObservePayout(
        const std::string& leaderboardId);
    /// For `SCORES_TYPE_ME` just the player's own line, if there is one.
    base::Task<std::vector<ScoreWithPlayer>> GetScores(std::string leaderboardId, ScoresType type,
                                                       int32_t window, int32_t limit,
                                                       int32_t offset);

    /// Each once, as soon as the config data tells what it earns.
    base::Observable<MilestoneReachedPtr> MilestonesReachedAsObservable() const {
        return _milestonesReached;
    }
    base::Observable<MilestoneReachedPtr> ObserveMilestonesReached(
        const std::string& leaderboardId) const;

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override;
    /// Nobody pays with scores.
    Answer CanTake(const economy::IBrokerageEntry&) override { return {}; }
    std::optional<economy::SimpleBrokerageBalance> GetBalance(
        const economy::IBrokerageEntry& entry) override;

private:
    using GetScoresResponse = events::services::leaderboards::game::v1::GetScoresResponse;
    using Request = events::services::leaderboards::game::v1::GetScoresRequest;

    /// Lines as the server has told them. Of two, those with the greater stamp came later.
    struct CachedScores {
        std::shared_ptr<const GetScoresResponse> Response;
        int64_t Stamp = 0;

        std::optional<base::UtcTime> Expires() const;
    };
    /// Takes what was fetched, unless the player has left. `isCurrent` as long as no score has
    /// changed meanwhile.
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
        std::optional<base::UtcTime> Expires;  ///< none for one that must be fetched
        base::Task<CachedScores> InFlight;
    };
    struct LeaderboardWithState {
        LeaderboardPtr Leaderboard;  ///< the last one that there was
        std::map<CacheKey, CachedScores> ScoresCache;
        std::map<int32_t, ScoreState> ScoreStates;  ///< by windows
        std::vector<int64_t> WaitingMilestones;     ///< thresholds that earn nothing so far
        int Generation = 0;                         ///< another one once scores have changed
    };

    base::UtcTime Now() const;
    bool IsFresh(const ScoreState& score) const { return score.Expires && Now() < *score.Expires; }
    /// Fetches the score if it must be.
    ScoreState& GetScoreState(const std::string& id, int32_t window);
    /// Ends with the fetch under way, if there is one.
    base::Task<CachedScores> RefreshScore(const std::string& id, int32_t window);
    base::Task<> RefreshScoreInBackground(std::string id, int32_t window);
    void PublishScore(ScoreState& score, const CachedScores& scores, bool isCurrent);
    const CachedScores* GetCachedScores(const std::string& id, const CacheKey& key);
    /// Fetches a board with the profiles of all players in it.
    base::Task<CachedScores> FetchScores(Request request, Keep keep);
    /// The player's own line has the latest score.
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
    std::map<std::string, LeaderboardWithState> _leaderboardsById;  ///< none is ever removed
    const base::Subject<MilestoneReachedPtr> _milestonesReached;
    int64_t _fetchStamp = 0;
    int _logouts = 0;
    platform::PlayerFeed _feed{*this, [this] { Forget(); }};
    base::DisposableCollection _subs;
};

}  // namespace pursuits
