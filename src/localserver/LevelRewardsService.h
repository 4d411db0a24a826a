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

/// Manages the players' own levels. The config data's `XpToLevel` defines how much XP each level
/// needs and what the player receives for a new one. A brokerage entry of the type "plu" raises the
/// player by that many levels; as a cost, it requires a level and takes nothing.
class LevelRewardsService {
public:
    using Entries = zek::assets::brokerage::common::BrokerageListAsset;

    explicit LevelRewardsService(Server& server);

    /// Adds XP. The caller must give the player the returned entries, which raise the level. Call
    /// within a step of the player.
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
