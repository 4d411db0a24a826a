#pragma once

#include <cstdint>
#include <string>

#include "social/services/discord/game/v1/discord.fwd.h"

namespace localserver {

class DiscordNetwork;
class NotificationsService;
class Player;
class ProfileService;
class Server;

/// The game's side of Discord: gives each player an account there, or links his own, and has a say
/// in friendships and messages.
class DiscordService {
public:
    /// The game, as Discord knows it.
    static constexpr uint64_t AppId = 1'000'000'000'000'000'000;
    static constexpr int MaxFriends = 50;

    explicit DiscordService(Server& server);

    /// Within a step of the player's: his account, a new provisional one if he has none.
    uint64_t AccountOf(Player& player);

private:
    using GetTokenRequest = social::services::discord::game::v1::GetTokenRequest;
    using GetTokenResponse = social::services::discord::game::v1::GetTokenResponse;

    GetTokenResponse GetToken(const GetTokenRequest& request, Player& player);
    GetTokenResponse Unlink(Player& player);
    GetTokenResponse TokenOf(Player& player);
    /// Fails where one of them won't have the other, or has no room.
    void Check(Player& player, const std::string& otherId, bool isAsked);
    void SetAccount(Player& player, uint64_t id);
    std::string NameOf(Player& player);

    Server& _server;
    DiscordNetwork& _network;
    NotificationsService& _notifications;
    ProfileService& _profiles;
};

}  // namespace localserver
