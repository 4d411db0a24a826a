/*
 * Fetches leaderboard scores, caches them and keeps the player's own score up to date. Listings
 * are cached by type, window, limit and offset, while the own score has one observable state for
 * each window. Both kinds go through one fetch loop, which repeats a request when an update
 * arrives during it and cancels it after a logout. Each reply gets a rising stamp, by which a
 * listing can tell whether the own score is newer than itself.
 */
#include "events/assets/leaderboards/common/leaderboards.pb.h"
#include "events/services/leaderboards/game/v1/leaderboards.pb.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "pursuits/leaderboards/LeaderboardsManager.h"

namespace pursuits {

using events::assets::leaderboards::common::Score;
using events::services::leaderboards::game::v1::SCORES_TYPE_ME;
using platform::PlayerProfileManager;

namespace {

/// How often a request is repeated because scores have changed in the meantime.
constexpr int MaxOvertakenRetries = 2;

}  // namespace

// Empty if the server set no expiry. A cached listing then has no time limit and stays until an
// update clears the cache.
std::optional<base::UtcTime> LeaderboardsManager::CachedScores::Expires() const {
    if (!Response->has_expires()) return std::nullopt;
    return base::ToUtcTime(Response->expires());
}

// Expiry times come from the server, so they are compared with its clock and not with that of the
// device.
base::UtcTime LeaderboardsManager::Now() const {
    return Root().MustGetManagerOfType<platform::ClockManager>().ServerNow();
}

// Returns at once, possibly with an old or empty state. The refresh reports its result later
// through the state's updates. References to states are kept while requests run, so the containers
// must not move their elements.
LeaderboardsManager::ScoreState& LeaderboardsManager::GetScoreState(const std::string& id,
                                                                    int32_t window) {
    ScoreState& score = _leaderboardsById[id].ScoreStates[window];
    if (!IsFresh(score)) (void)RefreshScoreInBackground(id, window);
    return score;
}

// Callers that ask while a request is running share it. The result is published before the task
// ends, so whoever awaits it can read the state directly afterwards.
base::Task<LeaderboardsManager::CachedScores> LeaderboardsManager::RefreshScore(
    const std::string& id, int32_t window) {
    ScoreState& score = _leaderboardsById[id].ScoreStates[window];
    if (!score.InFlight || score.InFlight.IsDone()) {
        Request request;
        request.set_leaderboard_id(id);
        request.set_type(SCORES_TYPE_ME);
        request.set_window(window);
        score.InFlight = FetchScores(std::move(request),
                                     [this, &score](const CachedScores& scores, bool isCurrent) {
                                         PublishScore(score, scores, isCurrent);
                                     });
    }
    return score.InFlight;
}

// Nobody awaits this task, so every error has to end here. The id is passed by value because the
// caller's string may be gone when the coroutine resumes.
base::Task<> LeaderboardsManager::RefreshScoreInBackground(std::string id, int32_t window) {
    const auto hold = Hold();
    try {
        co_await RefreshScore(id, window);
    } catch (const base::CancelledError&) {
        // The player has logged out.
    } catch (...) {
        Logger().Logf(platform::LogLevel::Warn,
                      "Could not refresh score for leaderboard '{0}' window {1}: {2}", id, window,
                      std::current_exception());
    }
}

void LeaderboardsManager::PublishScore(ScoreState& score, const CachedScores& scores,
                                       bool isCurrent) {
    const GetScoresResponse& response = *scores.Response;
    // The pointer refers to a score inside the response and keeps the whole response alive. Null
    // means that the player has no score.
    score.Latest =
        response.scores().empty() ? nullptr : ScorePtr(scores.Response, &response.scores(0));
    score.Stamp = scores.Stamp;
    // A score that was overtaken again on the last try is still shown, but without an expiry, just
    // as an update leaves it.
    score.Expires = isCurrent ? scores.Expires() : std::nullopt;
    // Comes last, so that subscribers who look at the state find it complete.
    score.Updates.OnNext(score.Latest);
}

// Passes the reply to `keep` and returns it. With two retries there are at most three requests. If
// the third is overtaken too, its reply is used anyway and `keep` is told that it isn't current,
// so frequent updates can't keep a caller waiting forever.
base::Task<LeaderboardsManager::CachedScores> LeaderboardsManager::FetchScores(Request request,
                                                                               Keep keep) {
    const auto hold = Hold();
    const int logouts = _logouts;
    auto& players = Root().MustGetManagerOfType<PlayerProfileManager>();
    const LeaderboardWithState& leaderboard = _leaderboardsById[request.leaderboard_id()];
    for (int attempt = 0;; ++attempt) {
        // Read before the request is sent, so that an update at any time during it counts.
        const int generation = leaderboard.Generation;
        const auto isOvertaken = [&] {
            // Has to be checked after each wait: the reply belongs to the player who asked, even
            // if another one has logged in since.
            if (logouts != _logouts) throw base::CancelledError("The player has logged out");
            return generation != leaderboard.Generation && attempt < MaxOvertakenRetries;
        };
        auto response = co_await _client.GetScores(request);
        if (isOvertaken()) continue;
        // Stamps follow the order in which replies arrive. A reply that is dropped below leaves a
        // gap, which is harmless because stamps are only compared.
        const CachedScores scores{std::make_shared<const GetScoresResponse>(std::move(response)),
                                  ++_fetchStamp};
        std::vector<std::string> ids;
        for (const Score& score : scores.Response->scores()) ids.push_back(score.entity_id());
        co_await players.LookupPlayers(std::move(ids), true);
        if (isOvertaken()) continue;
        // Nothing is awaited between the last check and this call, so no logout or update can slip
        // in.
        keep(scores, generation == leaderboard.Generation);
        co_return scores;
    }
}

// The result points into the cache and is valid only until the cache changes. Callers copy it
// before they await anything.
const LeaderboardsManager::CachedScores* LeaderboardsManager::GetCachedScores(const std::string& id,
                                                                              const CacheKey& key) {
    auto& cache = _leaderboardsById[id].ScoresCache;
    const auto found = cache.find(key);
    if (found == cache.end()) return nullptr;
    const auto expires = found->second.Expires();
    // A listing is still valid at the exact moment of its expiry.
    if (!expires || Now() <= *expires) return &found->second;
    cache.erase(found);
    return nullptr;
}

base::Task<std::vector<ScoreWithPlayer>> LeaderboardsManager::GetScores(
    std::string leaderboardId, ScoresType type, int32_t window, int32_t limit, int32_t offset) {
    const auto hold = Hold();
    auto& players = Root().MustGetManagerOfType<PlayerProfileManager>();
    std::vector<ScorePtr> scores;
    // The own score ignores limit and offset and gives one line or none.
    if (type == SCORES_TYPE_ME) {
        const ScoreState& own = _leaderboardsById[leaderboardId].ScoreStates[window];
        if (!IsFresh(own)) co_await RefreshScore(leaderboardId, window);
        if (own.Latest) scores.push_back(own.Latest);
    } else {
        const CacheKey key{type, window, limit, offset};
        CachedScores listing;
        if (const auto* const cached = GetCachedScores(leaderboardId, key)) {
            listing = *cached;
        } else {
            Request request;
            request.set_leaderboard_id(leaderboardId);
            request.set_type(type);
            request.set_window(window);
            request.set_limit(limit);
            request.set_offset(offset);
            auto& cache = _leaderboardsById[leaderboardId].ScoresCache;
            listing = co_await FetchScores(
                std::move(request), [&cache, key](const CachedScores& fetched, bool isCurrent) {
                    // An overtaken listing still goes to the caller but isn't cached, so the next
                    // call asks again.
                    if (isCurrent) cache[key] = fetched;
                });
        }
        // Done on each read and not before caching, so that a cached listing also shows own scores
        // that arrive later.
        scores = WithLatestSelfScore(leaderboardId, window, listing);
    }
    std::vector<ScoreWithPlayer> lines;
    for (const ScorePtr& score : scores) {
        lines.push_back({score->entity_id(), score, players.ObservePlayer(score->entity_id())});
    }
    co_return lines;
}

// The leaderboard must already have an entry, or `at` throws. A player who isn't in the listing is
// not added, and the lines are not sorted again.
std::vector<ScorePtr> LeaderboardsManager::WithLatestSelfScore(const std::string& id,
                                                               int32_t window,
                                                               const CachedScores& scores) const {
    const auto& states = _leaderboardsById.at(id).ScoreStates;
    const auto own = states.find(window);
    // If the own score has stamp 3 and the listing stamp 1, the own score wins. With stamp 4 the
    // listing is newer and stays unchanged.
    const ScorePtr latest =
        own != states.end() && own->second.Stamp > scores.Stamp ? own->second.Latest : nullptr;
    std::vector<ScorePtr> lines;
    for (const Score& score : scores.Response->scores()) {
        lines.emplace_back(scores.Response, &score);
        if (!latest || latest->entity_id() != score.entity_id()) continue;
        // The response is shared with the cache, so the change is made to a copy. Its rank remains
        // that of the listing.
        const auto newer = std::make_shared<Score>(score);
        newer->set_score(latest->score());
        newer->set_score_time_adjusted(latest->score_time_adjusted());
        newer->set_secondary_value(latest->secondary_value());
        lines.back() = newer;
    }
    return lines;
}

void LeaderboardsManager::OnScoresUpdated(const std::string& id) {
    Logger().Logf(platform::LogLevel::Info,
                  "Clearing cache for leaderboard '{0}' due to score update notification", id);
    LeaderboardWithState& leaderboard = _leaderboardsById[id];
    // Must come before the refreshes. They may join a request that is already running, and only
    // the new generation makes that request start over.
    ++leaderboard.Generation;
    leaderboard.ScoresCache.clear();
    // Only windows that were asked for before have a state. The refresh finds that same state
    // again, so it doesn't insert into the map during this loop.
    for (auto& [window, score] : leaderboard.ScoreStates) {
        score.Expires.reset();
        (void)RefreshScoreInBackground(id, window);
    }
}

}  // namespace pursuits
