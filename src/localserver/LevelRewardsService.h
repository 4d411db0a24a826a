#pragma once

#include <cstdint>
#include <memory>

#include "player/assets/level_rewards/client/level_rewards.fwd.h"
#include "player/services/level_rewards/common/v1/level_rewards.fwd.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class Player;
class ProfileService;
class Server;

/// The players' own levels. The config data's one `XpToLevel` says what each needs for the next one
/// and what a new level gives. Entries of the type "plu" raise players by so many levels; as costs
/// they ask for a level and take nothing.
class LevelRewardsService {
public:
    using Entries = zek::assets::brokerage::common::BrokerageListAsset;

    explicit LevelRewardsService(Server& server);

    /// Within a step of the player's: adds XP. What is returned must be given to the player, too:
    /// the levels reached.
    Entries Earn(Player& player, int32_t xp);

private:
    using XpToLevel = player::assets::level_rewards::client::XpToLevel;
    using PlayerLevelInfo = player::services::level_rewards::common::v1::PlayerLevelInfo;

    XpToLevel Config() const;
    int64_t NeededAt(int32_t level) const;
    PlayerLevelInfo& Of(Player& player) const;
    void Rise(Player& player, int32_t levels);

    AssetsService& _assets;
    BrokerageService& _brokerage;
    ProfileService& _profiles;
};

}  // namespace localserver
