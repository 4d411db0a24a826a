#pragma once

#include <random>
#include <string>

#include "trov/assets/summoning/client/summoning.fwd.h"
#include "trov/services/summoning/game/v1/summoning.fwd.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class Player;
class Server;

/// Draws heroes by the published odds. After as many pulls from a channel as the summon defines,
/// the player is guaranteed a featured hero or one from their wishlist.
class SummoningService {
public:
    explicit SummoningService(Server& server);

private:
    using Summon = trov::assets::summoning::client::Summon;
    using Entry = zek::assets::brokerage::common::BrokerageEntryAsset;

    trov::services::summoning::game::v1::SummonResponse Pull(
        Player& player, const trov::services::summoning::game::v1::SummonRequest& request);
    Entry Draw(Player& player, const Summon& summon, bool isGuaranteed, bool mustBeRare);
    bool IsRare(const Summon& summon, const Entry& hero) const;
    void AddMoves(const Summon& summon, Entry& hero) const;
    template <class List>
    const auto& OneOf(const List& list);

    AssetsService& _assets;
    BrokerageService& _brokerage;
    std::mt19937 _random{std::random_device()()};
};

}  // namespace localserver
