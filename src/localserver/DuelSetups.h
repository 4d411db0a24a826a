#pragma once

#include <random>
#include <string>

#include "localserver/FightSetups.h"
#include "trov/services/duels/game/v1/duels.pb.h"

namespace multiplayer::assets::matchmaking::common {
class GameMode;
}

namespace localserver {

class AssetsService;
class Player;
class ProfileService;
class Server;

/// Makes what duels start with. Within steps of the players'.
class DuelSetups {
public:
    using DuelSetup = trov::services::duels::game::v1::DuelSetup;
    using LobbySetup = trov::services::duels::game::v1::LobbySetup;
    using PlayerPrivateData = trov::services::duels::game::v1::PlayerPrivateData;
    using GameMode = multiplayer::assets::matchmaking::common::GameMode;

    /// Who fights with which heroes.
    struct Side {
        std::string PlayerID;
        LobbySetup Heroes;
        bool IsComputer = false;
    };

    explicit DuelSetups(Server& server);

    /// Fails where the player doesn't have the heroes.
    void Check(const Side& player) { PlayersTeam(player, {}); }
    /// A duel by the mode's rules, which may be null. Fails as `Check` does.
    DuelSetup Make(const Side& host, const Side& guest, const std::string& region,
                   const GameMode* mode);
    /// Heroes whom the mode allows, which may be null, for the computer: as many as the other
    /// side's, and as strong.
    LobbySetup HeroesAgainst(const LobbySetup& opponent, const GameMode* mode);

    /// The region whose relay two players use.
    static std::string PickRegion(const PlayerPrivateData& host, const PlayerPrivateData& guest);

private:
    using FightSetupTeam = trov::services::fighting::common::v1::FightSetupTeam;

    FightSetupTeam PlayersTeam(const Side& side, const FightSetups::Adapt& adapt);
    FightSetupTeam ComputersTeam(const LobbySetup& heroes, const FightSetups::Adapt& adapt);

    Server& _server;
    AssetsService& _assets;
    FightSetups& _fights;
    ProfileService& _profiles;
    std::mt19937 _random{std::random_device()()};
};

}  // namespace localserver
