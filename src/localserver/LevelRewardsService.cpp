/*
 * Keeps each player's XP and level in the player's state and raises levels through the brokerage.
 * Earn adds the XP at once but only returns the levels gained, as a "plu" entry. When the caller
 * gives that entry to the player, the handler registered here calls Rise, which moves the bounds
 * of the level and gives the rewards. Until then, the stored XP can lie beyond the end of the
 * stored level.
 */
#include "localserver/LevelRewardsService.h"

#include <algorithm>

#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/ProfileService.h"
#include "localserver/Server.h"
#include "localserver/XP.h"
#include "player/assets/level_rewards/client/level_rewards.pb.h"
#include "player/services/level_rewards/common/v1/level_rewards.pb.h"
#include "player/services/level_rewards/game/v1/level_rewards.methods.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using player::services::level_rewards::game::v1::GetPlayerLevelInfoRequest;

LevelRewardsService::LevelRewardsService(Server& server)
    : _assets(server.Get<AssetsService>()),
      _brokerage(server.Get<BrokerageService>()),
      _profiles(server.Get<ProfileService>()) {
    _brokerage.Register(
        {"plu"}, {.Balance = [this](Player& player, const Broker::Entry&) -> double {
                      return Of(player).level();
                  },
                  .Apply =
                      [this](Player& player, const Broker::Entry&, Broker::LedgerResult& line) {
                          if (line.q() < 0) return;  // a cost that only requires the level
                          auto& extra = *line.mutable_extra()->mutable_fields();
                          extra["previous"].set_number_value(Of(player).level());
                          Rise(player, static_cast<int32_t>(line.q()));
                          // Read again instead of computed, because Rise can stop before it has
                          // raised all the levels.
                          extra["level"].set_number_value(Of(player).level());
                      }});
    server.Handle(
        player::services::level_rewards::game::v1::LevelRewardsServiceMethods::GetPlayerLevelInfo,
        [this](const auto&, Player& player) { return Of(player); });
}

LevelRewardsService::XpToLevel LevelRewardsService::Config() const {
    const auto all = _assets.All<XpToLevel>();
    return all.empty() ? XpToLevel() : *all.begin()->second;
}

int64_t LevelRewardsService::NeededAt(int32_t level) const {
    return static_cast<int64_t>(XPForNextLevel(Config().x_p(), level));
}

LevelRewardsService::PlayerLevelInfo& LevelRewardsService::Of(Player& player) const {
    auto& info = player.State<PlayerLevelInfo>();
    // Level 0 is the default of the message, so this state is new. Level 1 starts at 0 XP.
    if (info.level() == 0) {
        info.set_level(1);
        info.set_level_end_x_p(NeededAt(1));
    }
    return info;
}

LevelRewardsService::Entries LevelRewardsService::Earn(Player& player, int32_t xp) {
    PlayerLevelInfo& info = Of(player);
    // The stored XP is a total, but Gain counts from the start of the level: 250 XP in a level
    // that starts at 200 are 50.
    const auto inLevel = static_cast<int32_t>(info.x_p() - info.level_start_x_p());
    const Progress next = Gain({info.level(), inLevel}, xp, Config().x_p(), INT32_MAX);
    info.set_x_p(info.x_p() + xp);
    Entries reached;
    // With a new level, Rise pushes the state later, when the level and its bounds fit the XP
    // again.
    if (next.Level == info.level()) {
        player.Push(info);
    } else {
        auto& entry = *reached.add_entries();
        entry.set_type("plu");
        entry.set_quantity(std::to_string(next.Level - info.level()));
    }
    return reached;
}

void LevelRewardsService::Rise(Player& player, int32_t levels) {
    PlayerLevelInfo& info = Of(player);
    for (; levels > 0; --levels) {
        const int64_t end = info.level_end_x_p();
        // A level that needs no XP has equal bounds and can't be left.
        if (end == info.level_start_x_p()) break;
        info.set_level(info.level() + 1);
        info.set_level_start_x_p(end);
        info.set_level_end_x_p(end + NeededAt(info.level()));
        // With a level from 100 to 250, a player with 120 XP who is given a level gets 250. One
        // who has earned 320 keeps them.
        info.set_x_p(std::max(info.x_p(), end));
        _brokerage.Give(player, Config().rewards());
    }
    player.Push(info);
    ProfileService::Value level;
    level.set_number_value(info.level());
    _profiles.Set(player, "xp_level", std::move(level));
}

}  // namespace localserver
