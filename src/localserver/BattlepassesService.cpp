/*
 * Keeps each player's progress in the active season: XP and levels, the premium track and the
 * rewards waiting to be claimed. XP, levels and premium arrive as brokerage entries ("bpx", "bpl",
 * "bpp"), whose handler leads to Rise or UnlockPremium; both use Add to make rewards claimable,
 * and Claim hands these out through the brokerage. Fetching the battle pass also starts timers
 * that mail unclaimed rewards when the season ends and reset the progress when it returns. State
 * should be obtained through Of, which starts afresh when the season's id differs.
 */
#include "localserver/BattlepassesService.h"

#include <algorithm>

#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/BulletinService.h"
#include "localserver/ObjectivesService.h"
#include "localserver/Server.h"
#include "localserver/XP.h"
#include "localserver/pursuits.pb.h"
#include "messaging/services/bulletin/common/v1/bulletin.pb.h"
#include "pursuits/assets/battlepasses/client/battlepasses.pb.h"
#include "pursuits/services/battlepasses/common/v1/battlepasses.pb.h"
#include "pursuits/services/battlepasses/common/v1/errors.pb.h"
#include "pursuits/services/battlepasses/diagnostic/battlepasses.methods.h"
#include "pursuits/services/battlepasses/game/v1/battlepasses.methods.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace std::chrono_literals;
using namespace pursuits::services::battlepasses::common::v1;
using namespace pursuits::services::battlepasses::diagnostic;
using namespace pursuits::services::battlepasses::game::v1;

namespace {

// Clients are told this limit, and ClaimAll applies it.
constexpr uint32_t LevelsAtOnce = 5;

/// Makes the rewards of the levels above `above` and up to `upTo` claimable.
void Add(Battlepass& battlepass, const pursuits::assets::battlepasses::client::Battlepass& season,
         uint32_t above, uint32_t upTo, bool free, bool premium) {
    auto& claims = *battlepass.mutable_claims()->mutable_claims();
    for (const auto& level : season.levels()) {
        // With `above` 3 and `upTo` 5, levels 4 and 5 are added. Rise passes the level before the
        // gain, so rewards already claimed at lower levels don't come back.
        if (level.level() <= above || level.level() > upTo) continue;
        const bool isFree = free && level.has_free_reward();
        const bool isPremium = premium && level.has_premium_reward();
        if (!isFree && !isPremium) continue;
        // A level has one claim for both tracks. Unlocking premium later adds its flag to a free
        // reward that is still waiting.
        const auto known = std::ranges::find_if(
            claims, [&level](const auto& each) { return each.level() == level.level(); });
        auto& claim = known == claims.end() ? *claims.Add() : *known;
        claim.set_level(level.level());
        if (isFree) claim.set_unclaimed_free_reward(true);
        if (isPremium) claim.set_unclaimed_premium_reward(true);
    }
    // Unlocking premium can append low levels behind higher ones. ClaimAll takes claims from the
    // front, so they must be in order for the lowest to go first.
    std::sort(claims.begin(), claims.end(),
              [](const auto& a, const auto& b) { return a.level() < b.level(); });
}

}  // namespace

BattlepassesService::BattlepassesService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _brokerage(server.Get<BrokerageService>()),
      _mails(server.Get<BulletinService>()),
      _objectives(server.Get<ObjectivesService>()) {
    // Entries of another season have a balance of 0. Premium counts as 1 or 0, and "bpx" reports
    // the XP stored beside the level.
    const auto has = [this](Player& player, const Broker::Entry& entry) -> double {
        const auto season = Active();
        if (!season || season->i_d() != entry.i_d()) return 0;
        const Battlepass& state = Of(player, *season);
        if (entry.type() == "bpp") return state.unlocks().premium_unlocked();
        return entry.type() == "bpl" ? state.progress().level() : state.progress().x_p();
    };
    const auto give = [this](Player& player, const Broker::Entry& entry,
                             Broker::LedgerResult& line) {
        if (line.q() < 0) throw BadRequest("battle pass XP can't be removed");
        // Between seasons, XP is saved under the id in the entry. Renew credits it once that
        // season is active.
        if (entry.type() == "bpx" && !Active()) {
            (*player.State<SavedSeason>().mutable_early_xp())[entry.i_d()] += line.q();
            return;
        }
        // Ignore XP for a season that has ended, so that the other rewards of the exchange are
        // still given.
        if (entry.type() == "bpx" && Active()->i_d() != entry.i_d()) return;
        // XP for another season has returned above, so an inactive id throws only for levels and
        // premium.
        const auto season = MustBeActive(entry.i_d());
        if (entry.type() == "bpp") return UnlockPremium(player, *season);
        const bool areLevels = entry.type() == "bpl";
        // Don't show XP as a reward if the player has already reached the last level.
        if (!areLevels && Of(player, *season).progress().level() >= season->max_level()) {
            return line.set_no_presentation(true);
        }
        // The same quantity is either levels or XP, and the other argument is 0.
        Rise(player, *season, areLevels ? 0 : line.q(), areLevels ? line.q() : 0);
    };
    _brokerage.Register({"bpx", "bpl", "bpp"}, {.Balance = has, .Apply = give});

    server.Handle(BattlepassesServiceMethods::GetActiveBattlepass,
                  [this](const auto&, Player& player) {
                      GetActiveBattlepassResponse reply;
                      reply.set_max_levels_for_claim_all(LevelsAtOnce);
                      if (const auto season = Active()) {
                          // Renew comes before the state is copied, so that the reply shows a new
                          // period's fresh progress and any XP saved between seasons.
                          Renew(player, *season);
                          *reply.mutable_battlepass() = Of(player, *season);
                          AwaitEnd(player, season);
                      } else {
                          // There is no season to end, only one to wait for.
                          AwaitNext(player);
                      }
                      return reply;
                  });
    server.Handle(BattlepassesServiceMethods::ClaimRewards,
                  [this](const ClaimRewardsRequest& request, Player& player) {
                      const auto& free = request.free_levels();
                      const auto& premium = request.premium_levels();
                      return Claim(player, *MustBeActive(request.battlepass_i_d()),
                                   {free.begin(), free.end()}, {premium.begin(), premium.end()});
                  });
    server.Handle(BattlepassesServiceMethods::ClaimAll,
                  [this](const ClaimAllRewardsRequest& request, Player& player) {
                      // An outdated id fails here, before any claim is looked at.
                      const auto season = MustBeActive(request.battlepass_i_d());
                      Levels free, premium;
                      uint32_t levels = 0;
                      for (const auto& claim : Of(player, *season).claims().claims()) {
                          // The limit counts levels, not rewards: five levels with both rewards
                          // give ten. The level numbers are collected first because Claim changes
                          // the list that is iterated here.
                          if (levels++ == LevelsAtOnce) break;
                          if (claim.unclaimed_free_reward()) free.push_back(claim.level());
                          if (claim.unclaimed_premium_reward()) premium.push_back(claim.level());
                      }
                      return Claim(player, *season, free, premium);
                  });
    HandleDebug(server);
}

// Adding XP, adding levels and unlocking premium go through the brokerage like ordinary rewards,
// so the rules of its handler apply to them, too.
void BattlepassesService::HandleDebug(Server& server) {
    server.Handle(DebugBattlepassesServiceMethods::DebugAddXP,
                  [this](const DebugAddXPRequest& request, Player& player) {
                      return Give(player, "bpx", request.x_p());
                  });
    server.Handle(DebugBattlepassesServiceMethods::DebugAddLevels,
                  [this](const DebugAddLevelsRequest& request, Player& player) {
                      return Give(player, "bpl", request.levels());
                  });
    server.Handle(DebugBattlepassesServiceMethods::DebugUnlockPremium,
                  [this](const auto&, Player& player) { return Give(player, "bpp", 1); });
    server.Handle(DebugBattlepassesServiceMethods::DebugReset, [this](const auto&, Player& player) {
        DebugResetResponse reply;
        // Clearing removes the season's id as well, so Of sets up the first level again. The saved
        // end and early XP are kept elsewhere and remain.
        player.State<Battlepass>().Clear();
        if (const auto season = Active()) *reply.mutable_battlepass() = Of(player, *season);
        return reply;
    });
}

// There must be exactly one definition; none or several count as no active season. Just after a
// season has ended, All may still list its id with a null definition, which gives null as well.
BattlepassesService::SeasonPtr BattlepassesService::Active() const {
    const auto all = _assets.All<Season>();
    return all.size() == 1 ? all.begin()->second : nullptr;
}

BattlepassesService::SeasonPtr BattlepassesService::MustBeActive(const std::string& id) const {
    const auto season = Active();
    if (!season || season->i_d() != id) {
        throw Error(grpc::FAILED_PRECONDITION, "this battle pass isn't active: " + id)
            .With(NoActiveBattlepassError());
    }
    return season;
}

// Progress of a different season is discarded. A new state begins at level 1 with the free reward
// of that level claimable, if it has one. The empty submessages are created so that they are
// present when the state is sent.
Battlepass& BattlepassesService::Of(Player& player, const Season& season) {
    auto& state = player.State<Battlepass>();
    if (state.battlepass_i_d() != season.i_d()) {
        state.Clear();
        state.set_battlepass_i_d(season.i_d());
        state.mutable_progress()->set_level(1);
        state.mutable_unlocks();
        state.mutable_claims();
        Add(state, season, 0, 1, true, false);
    }
    return state;
}

// Applies the levels first and then the XP from there, makes the rewards of all levels passed
// claimable and pushes the state.
void BattlepassesService::Rise(Player& player, const Season& season, double xp, double levels) {
    Battlepass& state = Of(player, season);
    auto& progress = *state.mutable_progress();
    const uint32_t before = progress.level();
    // Taking the larger value keeps a player who is above the maximum from being lowered.
    const uint32_t most = std::max(before, season.max_level());
    // At level 98 of 100, 5 more levels give min(103, 100) = 100.
    progress.set_level(static_cast<uint32_t>(std::min<double>(before + levels, most)));
    const auto next =
        Gain({static_cast<int32_t>(progress.level()), static_cast<int32_t>(progress.x_p())}, xp,
             season.level_curve(), static_cast<int32_t>(most));
    progress.set_level(next.Level);
    progress.set_x_p(next.XP);
    // Premium rewards are added only once the track is unlocked. Those of the levels reached
    // earlier are made up for by UnlockPremium.
    Add(state, season, before, progress.level(), true, state.unlocks().premium_unlocked());
    player.Push(state);
}

void BattlepassesService::UnlockPremium(Player& player, const Season& season) {
    Battlepass& state = Of(player, season);
    if (state.unlocks().premium_unlocked())
        throw BadRequest("the premium track is unlocked already");
    state.mutable_unlocks()->set_premium_unlocked(true);
    // Covers every level from 1 to the current one. Free rewards are left out, because they were
    // added when the levels were reached and may have been claimed since.
    Add(state, season, 0, state.progress().level(), false, true);
    player.Push(state);
}

BattlepassesService::ExchangeResult BattlepassesService::Claim(Player& player, const Season& season,
                                                               const Levels& free,
                                                               const Levels& premium) {
    Battlepass& state = Of(player, season);
    auto& claims = *state.mutable_claims()->mutable_claims();
    BrokerageService::Entries rewards;
    // Marks one reward as taken and collects its entries. The flag must still be set, so naming a
    // level twice for the same track throws at the second time.
    const auto take = [&](uint32_t level, bool isPremium) {
        const auto claim = std::ranges::find_if(claims, [&](const auto& each) {
            return each.level() == level &&
                   (isPremium ? each.unclaimed_premium_reward() : each.unclaimed_free_reward());
        });
        const auto config = std::ranges::find_if(
            season.levels(), [level](const auto& each) { return each.level() == level; });
        if (claim == claims.end() || config == season.levels().end()) {
            throw Error(grpc::FAILED_PRECONDITION, "there are no unclaimed rewards at this level")
                .With(NoRewardsToClaimError());
        }
        if (isPremium) {
            claim->set_unclaimed_premium_reward(false);
            rewards.MergeFrom(config->premium_reward().rewards());
        } else {
            claim->set_unclaimed_free_reward(false);
            rewards.MergeFrom(config->free_reward().rewards());
        }
    };
    for (const uint32_t level : free) take(level, false);
    for (const uint32_t level : premium) take(level, true);
    if (free.empty() && premium.empty()) {
        throw Error(grpc::FAILED_PRECONDITION, "nothing waits").With(NoRewardsToClaimError());
    }
    // Removes the levels with nothing left to claim. A level whose other reward still waits keeps
    // its claim.
    claims.erase(std::remove_if(claims.begin(), claims.end(),
                                [](const auto& claim) {
                                    return !claim.unclaimed_free_reward() &&
                                           !claim.unclaimed_premium_reward();
                                }),
                 claims.end());
    player.Push(state);
    // The rewards are given last. If there is battle pass XP among them, Rise changes the same
    // claims and pushes the state again.
    return _brokerage.Give(player, rewards);
}

BattlepassesService::ExchangeResult BattlepassesService::Give(Player& player,
                                                              const std::string& type,
                                                              uint32_t quantity) {
    const auto season = Active();
    BrokerageService::Entries given;
    auto& entry = *given.add_entries();
    entry.set_type(type);
    entry.set_i_d(season ? season->i_d() : "");
    entry.set_quantity(std::to_string(quantity));
    return _brokerage.Give(player, given);
}

// Only builds the entry and gives nothing to a player. Without an active season the result is
// empty.
BattlepassesService::Entries BattlepassesService::Earn(int32_t xp) const {
    Entries earned;
    if (const auto season = Active()) {
        auto& entry = *earned.add_entries();
        entry.set_type("bpx");
        entry.set_i_d(season->i_d());
        entry.set_quantity(std::to_string(xp));
    }
    return earned;
}

// Brings the player's state up to date with the season's current period and returns whether a new
// period has begun. A permanent season has no end and is left alone.
bool BattlepassesService::Renew(Player& player, const Season& season) {
    const auto end = _assets.EndOf<Season>(season.i_d());
    if (!end) return false;
    auto& known = player.State<SavedSeason>();
    auto& state = player.State<Battlepass>();
    // The same season returns with the same id, so only a different end reveals a new period. If
    // the saved end is 12:00 and the season now ends at 15:00, the progress is from the period
    // before. On the first visit no end is saved, so nothing is reset.
    const bool isNew = known.has_ends_at() && base::ToUtcTime(known.ends_at()) != *end &&
                       state.battlepass_i_d() == season.i_d();
    if (isNew) {
        // Unclaimed rewards have to be mailed before the state is cleared. If the timer has done
        // this already, no claims are left to send.
        EndSeason(player, season);
        state.Clear();
        player.Push(Of(player, season));
    }
    *known.mutable_ends_at() = base::ToTimestamp(*end);
    const auto early = known.early_xp().find(season.i_d());
    // This comes after the reset, so the XP counts for the new period.
    if (early != known.early_xp().end()) Rise(player, season, early->second, 0);
    // XP saved for other seasons is dropped here, too.
    known.clear_early_xp();
    return isNew;
}

void BattlepassesService::AwaitEnd(const Player& player, const SeasonPtr& season) {
    const auto end = _assets.EndOf<Season>(season->i_d());
    if (!end) return;
    // Remembered because the assets report no end during the break, when AwaitNext still needs it.
    _end = *end;
    // The timer holds the season's shared pointer, since the assets have dropped the definition by
    // the time it runs.
    _server.Players.After(*end - _server.Now(), player.Id(),
                          [this, season](Player& late) { EndSeason(late, *season); });
    AwaitNext(player);
}

void BattlepassesService::AwaitNext(const Player& player) {
    // No season with an end has been awaited on this server yet, so there is no return to
    // calculate.
    if (!_end) return;
    // The additional second makes sure that the season has returned.
    const base::Ticks left = *_end + AssetsService::Break + 1s - _server.Now();
    _server.Players.After(left, player.Id(), [this](Player& late) {
        const auto next = Active();
        // If the player has fetched the battle pass since its return, Renew has already run and
        // returns false. That request has set its own timers, so no second set is started.
        if (next && Renew(late, *next)) AwaitEnd(late, next);
    });
}

// Mails the rewards that the player hasn't claimed and empties the claims. It may run twice for
// one period, from the timer and from Renew.
void BattlepassesService::EndSeason(Player& player, const Season& season) {
    Battlepass& state = Of(player, season);
    BulletinService::Bulletin mail;
    auto& definition = *mail.mutable_definition();
    definition.set_subtemplate_i_d("season-end");
    // This has to precede the loop over the claims: XP from objectives can raise the level, and
    // the rewards of the levels gained belong in the same mail.
    const Entries ofObjectives = _objectives.BeginAnew(player, "season");
    for (const auto& reward : ofObjectives.entries()) {
        if (reward.type() == "bpx") {
            Rise(player, season, QuantityOf(reward), 0);  // still counts for this season
        } else {
            *definition.mutable_rewards()->add_entries() = reward;
        }
    }
    for (const auto& claim : state.claims().claims()) {
        for (const auto& level : season.levels()) {
            // Claims store only the level and two flags, so the rewards themselves are looked up
            // in the season's definition.
            if (level.level() != claim.level()) continue;
            auto& rewards = *definition.mutable_rewards();
            if (claim.unclaimed_free_reward()) rewards.MergeFrom(level.free_reward().rewards());
            if (claim.unclaimed_premium_reward()) {
                rewards.MergeFrom(level.premium_reward().rewards());
            }
        }
    }
    if (!definition.has_rewards()) return;  // also if they were sent before
    mail.mutable_state();
    // With the claims emptied, a second run finds none of them to send again.
    state.mutable_claims()->Clear();
    player.Push(state);
    _mails.Send(player, mail);
}

}  // namespace localserver
