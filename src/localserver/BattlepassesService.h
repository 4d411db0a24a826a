#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/UtcTime.h"
#include "pursuits/assets/battlepasses/client/battlepasses.fwd.h"
#include "pursuits/services/battlepasses/common/v1/battlepasses.fwd.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class BulletinService;
class ObjectivesService;
class Player;
class Server;

/// Tracks the players' progress in the battle pass, of which the config data has only one.
/// Brokerage entries of the types "bpx", "bpl" and "bpp" give XP, levels and the premium track;
/// their id is that of the battle pass. Rewards that are unclaimed when the season ends are sent by
/// mail.
class BattlepassesService {
public:
    using Entries = zek::assets::brokerage::common::BrokerageListAsset;

    explicit BattlepassesService(Server& server);

    /// Returns the entries that give the player `xp` in the battle pass. The caller gives them
    /// together with the other rewards. Empty between seasons.
    Entries Earn(int32_t xp) const;

private:
    using Season = pursuits::assets::battlepasses::client::Battlepass;
    using SeasonPtr = std::shared_ptr<const Season>;
    using Battlepass = pursuits::services::battlepasses::common::v1::Battlepass;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;
    using Levels = std::vector<uint32_t>;

    void HandleDebug(Server& server);

    /// Returns the active battle pass, or null.
    SeasonPtr Active() const;
    /// Returns the active battle pass. Throws if it has another id or there is none.
    SeasonPtr MustBeActive(const std::string& id) const;
    /// Returns the player's state in this battle pass, creating it for new players.
    Battlepass& Of(Player& player, const Season& season);
    void Rise(Player& player, const Season& season, double xp, double levels);
    void UnlockPremium(Player& player, const Season& season);
    ExchangeResult Claim(Player& player, const Season& season, const Levels& free,
                         const Levels& premium);
    ExchangeResult Give(Player& player, const std::string& type, uint32_t quantity);
    /// If the season has started over since the last call, ends the last one, resets the player's
    /// progress and returns true.
    bool Renew(Player& player, const Season& season);
    /// Calls `EndSeason` when the season ends, and renews it when it starts over.
    void AwaitEnd(const Player& player, const SeasonPtr& season);
    /// Renews the season when it starts over, one break after `_end`.
    void AwaitNext(const Player& player);
    /// Sends the unclaimed rewards of the levels and objectives by mail, and resets the objectives.
    void EndSeason(Player& player, const Season& season);

    Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
    BulletinService& _mails;
    ObjectivesService& _objectives;
    std::optional<base::UtcTime> _end;  ///< of the latest season that a player has logged in to
};

}  // namespace localserver
