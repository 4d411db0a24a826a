#pragma once

#include <google/protobuf/repeated_field.h>

#include <memory>
#include <string>

#include "trov/assets/characters/common/characters.fwd.h"
#include "trov/services/characters/common/v1/characters.fwd.h"
#include "trov/services/characters/game/v1/characters.fwd.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class Player;
class Server;

/// The players' heroes, by the rules of the config data. An entry of the type "chr" gives one of
/// the template that is its id; a hero whom the player has already gains an Oversurge level, and
/// the list "duplicate-hero" comes with it. "cxp" feeds the hero that the extra "cid" names, "smal"
/// raises the special move that is the entry's id. A new player begins with those of the list
/// "new-player".
class CharactersService {
public:
    using Hero = trov::services::characters::common::v1::Character;

    explicit CharactersService(Server& server);

    // Within a step of the player's.
    /// Fails where the player has no such hero, or it is switched off.
    Hero& Find(Player& player, const std::string& id);
    /// Fails for one that the config data doesn't have.
    std::shared_ptr<const trov::assets::characters::common::Template> TemplateOf(const Hero& hero);

private:
    using Entry = zek::assets::brokerage::common::BrokerageEntryAsset;
    using LedgerResult = zek::services::brokerage::common::LedgerResult;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;
    using Heroes = google::protobuf::RepeatedPtrField<Hero>;

    Heroes& Of(Player& player);
    /// The hero that an entry is about.
    Hero& Find(Player& player, const Entry& entry);
    Hero& Make(Heroes& heroes, const Entry& entry);
    void Give(Player& player, const Entry& entry, LedgerResult& line);
    /// What the list names, if there is one; special moves are the hero's.
    bool GiveAlong(Player& player, const Hero& hero, const std::string& list);
    void Feed(Player& player, const Entry& entry, double xp);
    void RaiseMove(Player& player, const Entry& entry, LedgerResult& line);

    ExchangeResult Use(Player& player,
                       const trov::services::characters::game::v1::UseXPItemsRequest& request);
    ExchangeResult RankUp(
        Player& player,
        const trov::services::characters::game::v1::RankupCharactersRequest& request);
    void Dress(Player& player,
               const trov::services::characters::game::v1::EquipCosmeticRequest& request);
    void EquipMoves(Player& player,
                    const trov::services::characters::game::v1::EquipSpecialMovesRequest& request);

    const Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
};

}  // namespace localserver
