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
class ObjectivesService;
class Player;
class Server;

/// Stores and upgrades the players' heroes, following the config data. New players start with the
/// heroes in the list "new-player". Brokerage entries change the heroes:
/// - "chr" gives a hero made from the template with the entry's id. If the player already has one,
///   its Oversurge level rises instead, and the player receives the list "duplicate-hero". The hero
///   also practices those special moves in the optional extra "moves" that they can learn.
/// - "cxp" gives XP to the hero whose id is in the extra "cid".
/// - "smal" raises the level of that hero's special move with the entry's id.
/// Prices can depend on the level of the hero in the context's "cid" (parameter "clvl"), or on its
/// level of the special move in the extra "smid" ("csmlvl").
class CharactersService {
public:
    using Hero = trov::services::characters::common::v1::Character;

    explicit CharactersService(Server& server);

    // Call these within a step of the player.
    /// Returns the player's hero with this id. Throws if there is none or it is disabled.
    Hero& Find(Player& player, const std::string& id);
    /// Returns the hero's template. Throws if the config data doesn't have it.
    std::shared_ptr<const trov::assets::characters::common::Template> TemplateOf(const Hero& hero);
    /// True if the goods are only heroes whom the player has with the highest Oversurge level.
    bool HasAllAtMax(Player& player,
                     const zek::assets::brokerage::common::BrokerageListAsset& goods);

private:
    using Entry = zek::assets::brokerage::common::BrokerageEntryAsset;
    using LedgerResult = zek::services::brokerage::common::LedgerResult;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;
    using Heroes = google::protobuf::RepeatedPtrField<Hero>;

    Heroes& Of(Player& player);
    /// Returns the hero named in the entry's extra "cid".
    Hero& Find(Player& player, const Entry& entry);
    Hero& Make(Heroes& heroes, const Entry& entry);
    void Give(Player& player, const Entry& entry, LedgerResult& line);
    /// Gives the player the hero's default costume, and puts it on, unless they already own it.
    void GiveLook(Player& player, Hero& hero);
    /// Gives the player the entries of a config list; special moves among them go to `hero`.
    /// Returns false if there is no such list.
    bool GiveAlong(Player& player, const Hero& hero, const std::string& list);
    void GiveTo(Player& player, const Hero& hero,
                zek::assets::brokerage::common::BrokerageListAsset along);
    /// Raises the levels of the special moves in the entry's extra "moves".
    void Practice(Player& player, const Hero& hero, const Entry& entry);
    /// Completes the objectives for upgrading heroes or their special moves if the player has
    /// nothing left to upgrade. Otherwise, those of each new season would stay open.
    void CompleteImpossibleObjectives(Player& player);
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
    ObjectivesService& _objectives;
};

}  // namespace localserver
