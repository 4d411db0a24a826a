#pragma once

#include <cstdint>
#include <string>

#include "social/services/discord/game/v1/discord.fwd.h"

namespace localserver {

class DiscordNetwork;
class Player;
class ProfileService;
class Server;

/// The game's backend for Discord: gives each player an account there or links the player's own,
/// checks friend requests and filters chat messages.
class DiscordService {
public:
    /// The id of the game's application on Discord.
    static constexpr uint64_t AppId = 1'000'000'000'000'000'000;
    static constexpr int MaxFriends = 50;

    explicit DiscordService(Server& server);

    /// Returns the id of the player's account, after creating a provisional one if there is none.
    /// Call within a step of the player.
    uint64_t AccountOf(Player& player);
    /// Ends the player's friendships and friend requests in the game, and unlinks the account. Call
    /// within a step of the player, before the player's data is deleted.
    void Leave(Player& player);

private:
    using GetTokenRequest = social::services::discord::game::v1::GetTokenRequest;
    using GetTokenResponse = social::services::discord::game::v1::GetTokenResponse;

    GetTokenResponse GetToken(const GetTokenRequest& request, Player& player);
    GetTokenResponse Unlink(Player& player);
    GetTokenResponse TokenOf(Player& player);
    /// Throws if the two can't become friends: because the other one has blocked the player, or
    /// because one of their friend lists is full. If `isAsked`, also if the other one doesn't
    /// accept requests.
    void Check(Player& player, const std::string& otherId, bool isAsked);
    void SetAccount(Player& player, uint64_t id);
    std::string NameOf(Player& player);

    Server& _server;
    DiscordNetwork& _network;
    ProfileService& _profiles;
};

}  // namespace localserver
