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

/// Creates the setups of duels. Call its functions only within a step.
class DuelSetups {
public:
    using DuelSetup = trov::services::duels::game::v1::DuelSetup;
    using LobbySetup = trov::services::duels::game::v1::LobbySetup;
    using PlayerPrivateData = trov::services::duels::game::v1::PlayerPrivateData;
    using GameMode = multiplayer::assets::matchmaking::common::GameMode;

    /// The skill at which a player meets the best computer opponent.
    static constexpr int32_t MaxSkill = 7;

    /// A player and the heroes that they fight with.
    struct Side {
        std::string PlayerID;
        LobbySetup Heroes;
        bool IsComputer = false;
    };

    explicit DuelSetups(Server& server);

    /// Throws if the player doesn't have these heroes, or if their levels or power are impossible.
    void Check(const Side& player);
    /// Creates a duel that follows the rules of `mode`, which may be null. Throws if a player
    /// doesn't have these heroes.
    DuelSetup Make(const Side& host, const Side& guest, const std::string& region,
                   const GameMode* mode);
    /// Picks heroes for the computer: as many as the opponent's, equally strong, and allowed by
    /// `mode`, which may be null. Leaves out their power, which only the clients can calculate.
    LobbySetup HeroesAgainst(const LobbySetup& opponent, const GameMode* mode);

    /// Returns the relay region for two players.
    static std::string PickRegion(const PlayerPrivateData& host, const PlayerPrivateData& guest);

private:
    using FightSetupTeam = trov::services::fighting::common::v1::FightSetupTeam;

    FightSetupTeam PlayersTeam(const Side& side, const FightSetups::Adapt& adapt);
    FightSetupTeam ComputersTeam(const LobbySetup& heroes, const FightSetups::Adapt& adapt,
                                 const std::string& opponentID);
    /// Returns the computer's profile against a player. The more duels they win, the better it
    /// plays. If there are no profiles, returns an empty string.
    std::string ProfileAgainst(const std::string& playerID);

    Server& _server;
    AssetsService& _assets;
    FightSetups& _fights;
    ProfileService& _profiles;
    std::mt19937 _random{std::random_device()()};
};

}  // namespace localserver
