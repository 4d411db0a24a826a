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

/// The players' runes and special moves, by the rules of the config data. An entry of the type
/// "ger" makes one of the template that is its id, or takes the one that the extra "gid" names;
/// "gxp" feeds that one. A new player begins with those of the list "new-player".
class GearsService {
public:
    using Gear = trov::services::gears::common::v1::Gear;

    explicit GearsService(Server& server);

    /// The gears that the hero wears, by their sockets. Within a step of the player's.
    std::map<std::string, const Gear*> WornBy(Player& player, const std::string& hero);
    /// The ids of those that a gear gains on its way from one level to another.
    static std::vector<std::string> StatsBetween(
        const trov::assets::gears::common::LevelProfile& profile, int32_t above, int32_t upTo);

private:
    using Entry = zek::assets::brokerage::common::BrokerageEntryAsset;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;

    using Gears = google::protobuf::RepeatedPtrField<Gear>;

    Gears& Of(Player& player);
    Gear& Find(Player& player, const std::string& id);
    /// The gear that an entry is about.
    Gear& Find(Player& player, const Entry& entry);
    Gear& Make(Gears& gears, const std::string& templateId);
    void Take(Player& player, const Entry& entry);
    void Feed(Player& player, const Entry& entry, double xp);
    ExchangeResult Use(Player& player,
                       const trov::services::gears::game::v1::UseXPItemsRequest& request);
    /// Some gears belong to the first hero who wears them. Another one has to pay for them.
    void Bind(Player& player, Gear& gear, const std::string& hero, bool pays);
    void Equip(Player& player, const trov::services::gears::game::v1::EquipGearRequest& request);

    const Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
    CharactersService& _characters;
};

}  // namespace localserver
