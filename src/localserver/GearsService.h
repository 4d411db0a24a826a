#pragma once

#include <google/protobuf/repeated_field.h>

#include <map>
#include <string>
#include <vector>

#include "trov/assets/gears/common/gears.fwd.h"
#include "trov/services/gears/common/v1/gears.fwd.h"
#include "trov/services/gears/game/v1/gears.fwd.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class CharactersService;
class Player;
class Server;

/// Stores and upgrades the players' runes and special moves, following the config data. A brokerage
/// entry of the type "ger" creates a gear from the template with the entry's id, or takes the gear
/// named in the extra "gid"; "gxp" gives XP to that gear. Prices can depend on its level, which is
/// the parameter "glvl". Runes for which the player has no room are sent by mail. New players start
/// with the gears in the list "new-player".
class GearsService {
public:
    using Gear = trov::services::gears::common::v1::Gear;

    explicit GearsService(Server& server);

    /// Returns the gears that the hero wears, by socket. Call within a step of the player.
    std::map<std::string, const Gear*> WornBy(Player& player, const std::string& hero);
    /// Returns the ids of the stats that a gear gains at the levels above `above` and up to `upTo`.
    static std::vector<std::string> StatsBetween(
        const trov::assets::gears::common::LevelProfile& profile, int32_t above, int32_t upTo);

private:
    using Entry = zek::assets::brokerage::common::BrokerageEntryAsset;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;

    using Gears = google::protobuf::RepeatedPtrField<Gear>;

    Gears& Of(Player& player);
    Gear& Find(Player& player, const std::string& id);
    /// Returns the gear named in the entry's extra "gid".
    Gear& Find(Player& player, const Entry& entry);
    Gear& Make(Gears& gears, const std::string& templateId);
    bool HasRoom(Player& player, const std::string& templateId);
    void Give(Player& player, const Entry& entry,
              zek::services::brokerage::common::LedgerResult& line);
    void Take(Player& player, const Entry& entry);
    void Feed(Player& player, const Entry& entry, double xp);
    ExchangeResult Use(Player& player,
                       const trov::services::gears::game::v1::UseXPItemsRequest& request);
    /// Binds the gear to the hero if it is of a kind that belongs to its first wearer. Rebinding it
    /// to another hero costs the binding price, and throws unless `pays` is true.
    void Bind(Player& player, Gear& gear, const std::string& hero, bool pays);
    void Equip(Player& player, const trov::services::gears::game::v1::EquipGearRequest& request);

    const Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
    CharactersService& _characters;
};

}  // namespace localserver
