#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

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

/// The players' way through the one battle pass that the config data has. Entries of the types
/// "bpx", "bpl" and "bpp", whose ids are the battle pass's, give XP, levels and the premium track.
/// What nobody has claimed when the season ends comes by mail.
class BattlepassesService {
public:
    using Entries = zek::assets::brokerage::common::BrokerageListAsset;

    explicit BattlepassesService(Server& server);

    /// What a player gets for something that is worth `xp`, to be given along with all else;
    /// nothing between two seasons.
    Entries Earn(int32_t xp) const;

private:
    using Season = pursuits::assets::battlepasses::client::Battlepass;
    using SeasonPtr = std::shared_ptr<const Season>;
    using Battlepass = pursuits::services::battlepasses::common::v1::Battlepass;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;
    using Levels = std::vector<uint32_t>;

    void HandleDebug(Server& server);

    /// Null for none.
    SeasonPtr Active() const;
    /// Fails where there is none.
    SeasonPtr MustBeActive(const std::string& id) const;
    /// What the player has in it, who may be new to it.
    Battlepass& Of(Player& player, const Season& season);
    void Rise(Player& player, const Season& season, double xp, double levels);
    void UnlockPremium(Player& player, const Season& season);
    ExchangeResult Claim(Player& player, const Season& season, const Levels& free,
                         const Levels& premium);
    ExchangeResult Give(Player& player, const std::string& type, uint32_t quantity);
    /// Whoever was last here in an earlier turn of the season begins anew.
    void Renew(Player& player, const Season& season);
    void AwaitEnd(const Player& player, const SeasonPtr& season);
    void SendWhatWaits(Player& player, const Season& season);

    Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
    BulletinService& _mails;
    ObjectivesService& _objectives;
};

}  // namespace localserver
