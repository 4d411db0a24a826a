#include "localserver/LeaderboardsService.h"

#include <algorithm>
#include <limits>
#include <set>

#include "events/assets/leaderboards/client/leaderboards.pb.h"
#include "events/assets/leaderboards/common/leaderboards.pb.h"
#include "events/assets/leaderboards/common/reward_tables.pb.h"
#include "events/services/gamestats/game/v1/gamestats.methods.h"
#include "events/services/leaderboards/game/v1/leaderboards.methods.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/BulletinService.h"
#include "localserver/MissionMessages.h"
#include "localserver/ProfileService.h"
#include "localserver/Server.h"
#include "localserver/players.pb.h"
#include "localserver/scores.pb.h"
#include "messaging/assets/bulletin/common/bulletin/compoundbulletin.pb.h"
#include "messaging/services/bulletin/common/v1/bulletin.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace events::assets::leaderboards::common;
using namespace events::services::leaderboards::game::v1;
using namespace std::chrono_literals;
namespace gamestats = events::services::gamestats::game::v1;

namespace {

double Aggregate(AggregationType type, double before, double value) {
    switch (type) {
        case AGGREGATION_TYPE_MIN:
            return std::min(before, value);
        case AGGREGATION_TYPE_MAX:
            return std::max(before, value);
        case AGGREGATION_TYPE_LAST:
            return value;
        default:
            return before + value;
    }
}

/// Returns when the ranks of a leaderboard are rewarded next.
base::UtcTime NextPayout(const events::assets::leaderboards::client::Leaderboard& leaderboard,
                         base::UtcTime now) {
    if (leaderboard.has_end_date()) return base::ToUtcTime(leaderboard.end_date());
    constexpr base::Ticks week = 7 * 24h;
    return now + (week - now.SinceYearOne() % week);  // the year 1 began on a Monday
}

/// Returns null if there are no rewards for this rank.
const BrokerageService::Entries* RewardsOf(const RewardTable& table, const Score& score) {
    for (const auto& band : table.entries()) {
        if (band.from_rank() <= score.rank() && score.rank() <= band.to_rank()) {
            return &band.rewards();
        }
    }
    const double percent = 100.0 * static_cast<double>(score.rank());
    for (const auto& tier : table.percentiles()) {
        if (percent <= tier.top_percent() * static_cast<double>(score.total())) {
            return &tier.rewards();
        }
    }
    return nullptr;
}

}  // namespace

LeaderboardsService::LeaderboardsService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _brokerage(server.Get<BrokerageService>()),
      _mails(server.Get<BulletinService>()),
      _profiles(server.Get<ProfileService>()) {
    _brokerage.Register(
        {"score"},
        {.Balance = [this](Player& player, const Broker::Entry& entry) -> double {
             const SavedScores saved = Of(player);
             const auto found = saved.scores().find(entry.i_d());
             return found == saved.scores().end() ? 0 : found->second.value();
         },
         .Apply = [this](
                      Player& player, const Broker::Entry& entry,
                      const Broker::LedgerResult& line) { Add(player, entry.i_d(), line.q()); }});
    _mails.BeforeLogin([this] { PayRanks(); });
    server.Handle(LeaderboardsServiceMethods::GetScores,
                  [this](const GetScoresRequest& request, Player& player) {
                      return GetScores(player, request);
                  });
    server.Handle(gamestats::GameStatServiceMethods::GetScores,
                  [this](const gamestats::GetScoresRequest& request, Player&) {
                      gamestats::GetScoresResponse response;
                      Player* const player = _profiles.Find(request.entity_id());
                      if (!player) throw BadRequest("there is no such player");
                      const SavedScores saved = Of(*player);
                      for (const std::string& key : request.stat_keys()) {
                          const auto known = saved.stats().find(key);
                          if (known == saved.stats().end()) continue;
                          auto& stat = *response.add_scores();
                          stat.set_stat_key(key);
                          stat.set_value(known->second);
                      }
                      return response;
                  });
}

SavedScores LeaderboardsService::Of(Player& player) const {
    const auto& changed = player.State<SavedScores>();
    const auto madeUp = _assets.Find<SavedScores>(player.Id());
    return changed.i_d().empty() && madeUp ? *madeUp : changed;
}

SavedScores& LeaderboardsService::Change(Player& player) const {
    auto& scores = player.State<SavedScores>();
    scores = Of(player);
    scores.set_i_d(player.Id());
    return scores;
}

void LeaderboardsService::Count(Player& player, const std::string& statKey) {
    ++(*Change(player).mutable_stats())[statKey];
}

void LeaderboardsService::Add(Player& player, const std::string& id, double value) {
    const auto leaderboard = _assets.Find<Leaderboard>(id);
    if (!leaderboard) throw BadRequest("there is no leaderboard " + id);
    PayRanks();
    base::UtcTime payout = NextPayout(*leaderboard, _server.Now());
    const bool isOver = payout <= _server.Now();
    if (isOver) payout += Year;
    SavedScores& saved = Change(player);
    SavedScore& score = (*(isOver ? saved.mutable_next_scores() : saved.mutable_scores()))[id];
    const bool isFirst = score.count() == 0;
    const double before = score.value();
    score.set_count(score.count() + 1);
    score.set_value(isFirst ? value : Aggregate(leaderboard->agg_type(), before, value));
    *score.mutable_pays_at() = base::ToTimestamp(payout);
    if (leaderboard->has_end_date()) *score.mutable_ends_at() = score.pays_at();
    ScoreUpdatedNotification push;
    push.set_leaderboard_id(id);
    player.Push(push);
    ReachMilestones(player, *leaderboard, isFirst ? std::numeric_limits<double>::lowest() : before,
                    score.value());
}

void LeaderboardsService::PayRanks() {
    for (const std::string& playerId : _profiles.Ids()) {
        Player& player = *_profiles.Find(playerId);
        const SavedScores saved = Of(player);
        for (const auto& [id, score] : saved.scores()) {
            if (!score.has_pays_at() || base::ToUtcTime(score.pays_at()) > _server.Now()) continue;
            Change(player).mutable_scores()->at(id).clear_pays_at();
            const auto leaderboard =
                _assets.Find<Leaderboard>(id, player.State<Account>().language());
            const auto table =
                leaderboard ? _assets.Find<RewardTable>(leaderboard->payout_id()) : nullptr;
            if (!table) continue;
            const std::vector<Score> ranked = Rank(id, 0);
            const Score& own = *std::ranges::find(ranked, playerId, &Score::entity_id);
            if (const auto* const rewards = RewardsOf(*table, own)) {
                SendReward(player, *leaderboard, own.rank(), *rewards);
            }
        }
    }
    for (const std::string& playerId : _profiles.Ids()) {
        Player& player = *_profiles.Find(playerId);
        const SavedScores saved = Of(player);
        for (const auto& [id, score] : saved.scores()) {
            const auto leaderboard = _assets.Find<Leaderboard>(id);
            if (leaderboard && score.has_ends_at() &&
                base::ToUtcTime(leaderboard->end_date()) >=
                    base::ToUtcTime(score.ends_at()) + Year) {
                Change(player).mutable_scores()->erase(id);
            }
        }
        for (const auto& [id, score] : saved.next_scores()) {
            const auto leaderboard = _assets.Find<Leaderboard>(id);
            if (leaderboard &&
                base::ToUtcTime(leaderboard->end_date()) >= base::ToUtcTime(score.ends_at())) {
                (*Change(player).mutable_scores())[id] = score;
                Change(player).mutable_next_scores()->erase(id);
            }
        }
    }
}

void LeaderboardsService::SendReward(
    Player& player, const Leaderboard& leaderboard, int64_t rank,
    const zek::assets::brokerage::common::BrokerageListAsset& rewards) {
    messaging::assets::bulletin::common::bulletin::CompoundBulletinPayload texts;
    const auto add = [&texts](const char* key, const std::string& value) {
        auto& text = *texts.add_data();
        text.set_key(key);
        text.set_value(value);
    };
    add("LEADERBOARD", leaderboard.presentable().name_localized().translated());
    add("RANK", std::to_string(rank));
    BulletinService::Bulletin mail;
    auto& definition = *mail.mutable_definition();
    definition.set_subtemplate_i_d("ranked");
    *definition.mutable_overrides() = PackAny(texts);
    *definition.mutable_rewards() = rewards;
    mail.mutable_state();
    _mails.Send(player, mail);
}

void LeaderboardsService::ReachMilestones(Player& player, const Leaderboard& leaderboard,
                                          double before, double now) {
    const auto table = _assets.Find<RewardTable>(leaderboard.payout_id());
    if (!table) return;
    MilestonesReachedNotification push;
    push.set_leaderboard_id(leaderboard.id());
    for (const auto& milestone : table->milestones()) {
        const auto threshold = static_cast<double>(milestone.score_threshold());
        if (threshold <= before || now < threshold) continue;
        push.add_score_thresholds(milestone.score_threshold());
        _brokerage.Give(player, milestone.rewards());
    }
    if (!push.score_thresholds().empty()) player.Push(push);
}

void LeaderboardsService::RemoveMilestones(
    zek::services::brokerage::common::ExchangeResult& result) {
    std::set<std::string> scores;  // the entries for scores and all that follow from them
    const auto isForMilestone = [&scores](const auto& line) {
        const bool follows = std::ranges::any_of(
            line.parents(), [&](const std::string& parent) { return scores.contains(parent); });
        if (follows || line.type() == "score") scores.insert(line.exchange_entry_i_d());
        return follows;
    };
    auto& ledger = *result.mutable_ledger();
    ledger.erase(std::remove_if(ledger.begin(), ledger.end(), isForMilestone), ledger.end());
}

std::vector<Score> LeaderboardsService::Rank(const std::string& id, int32_t window) const {
    const auto leaderboard = _assets.Find<Leaderboard>(id);
    if (!leaderboard) throw BadRequest("there is no leaderboard " + id);
    std::vector<Score> scores;
    for (const std::string& playerId : _profiles.Ids()) {
        const SavedScores saved = Of(*_profiles.Find(playerId));
        const auto found = saved.scores().find(id);
        if (found == saved.scores().end()) continue;
        Score& score = scores.emplace_back();
        score.set_entity_id(playerId);
        score.set_leaderboard_id(id);
        score.set_window(window);
        score.set_score(found->second.value());
        score.set_score_time_adjusted(found->second.value());
        score.set_secondary_value(found->second.count());
    }
    const int sign = leaderboard->agg_type() == AGGREGATION_TYPE_MIN ? 1 : -1;
    std::ranges::sort(scores, {}, [sign](const Score& score) {
        return std::pair(sign * score.score(), score.entity_id());
    });
    const auto total = static_cast<int64_t>(scores.size());
    for (int64_t i = 0; i < total; ++i) {
        scores[i].set_rank(i + 1);
        scores[i].set_total(total);
        scores[i].set_percentile(100.0 * static_cast<double>(total - i) /
                                 static_cast<double>(total));
    }
    return scores;
}

GetScoresResponse LeaderboardsService::GetScores(Player& player,
                                                 const GetScoresRequest& request) const {
    std::vector<Score> scores = Rank(request.leaderboard_id(), request.window());
    const auto own = std::ranges::find(scores, player.Id(), &Score::entity_id) - scores.begin();
    int64_t first = request.offset();
    int64_t limit = request.limit() > 0 ? request.limit() : std::ssize(scores);
    if (request.type() == SCORES_TYPE_ME) {
        first = own;
        limit = 1;
    } else if (request.type() == SCORES_TYPE_RANK_NEIGHBORS) {
        first += std::max<int64_t>(0, own - limit / 2);
    } else if (request.type() == SCORES_TYPE_FRIENDS) {
        std::erase_if(scores, [&](const Score& score) {
            return score.entity_id() != player.Id() &&
                   !(IsFriend && IsFriend(player, score.entity_id()));
        });
    }
    GetScoresResponse response;
    response.set_leaderboard_id(request.leaderboard_id());
    response.set_type(request.type());
    *response.mutable_expires() = base::ToTimestamp(_server.Now() + 1min);
    for (int64_t i = std::max<int64_t>(0, first);
         i < static_cast<int64_t>(scores.size()) && response.scores_size() < limit; ++i) {
        *response.add_scores() = scores[i];
    }
    return response;
}

}  // namespace localserver
