#pragma once

#include <functional>
#include <string>

#include "base/UtcTime.h"
#include "zek/services/data/game/v1/assets.fwd.h"
#include "zek/services/login/game/v1/login.fwd.h"

namespace localserver {

class AssetsService;
class NotificationsService;
class Player;
class Server;

/// Logs players in, so that the server can attribute calls and streams to them. Each device,
/// identified by its key, is a separate player; so is each snapshot with which a device logs in. A
/// new device passes the age gate and accepts the terms first. A player's new session ends the
/// previous one.
class LoginService {
public:
    using GetAssetsResponse = zek::services::data::game::v1::GetAssetsResponse;

    /// Players below this age are restricted.
    static constexpr int GrownUp = 13;
    /// Returns true if the player is too young for friends and chats at this time.
    static bool IsTooYoung(Player& player, base::UtcTime now);

    /// Returns the index of the config data for a client using this language.
    using IndexOf = std::function<GetAssetsResponse(const std::string& language)>;

    /// If `index` is null, clients get no config data.
    explicit LoginService(Server& server, IndexOf index = nullptr);

    /// Gives a new player the contents of the snapshot with this id. Returns false if there is no
    /// such snapshot.
    std::function<bool(Player&, const std::string& id)> BeginWithSnapshot;

    /// Called before each login, also that of a new player.
    std::function<void(Player&)> BeforeLogin;

private:
    using LoginTokenRequest = zek::services::login::game::v1::LoginTokenRequest;
    using LoginTokenResponse = zek::services::login::game::v1::LoginTokenResponse;
    using LoginRequest = zek::services::login::game::v1::LoginRequest;
    using LoginResponse = zek::services::login::game::v1::LoginResponse;

    /// The content of a login or refresh token.
    struct Ticket {
        std::string PlayerId;
        std::string SessionId;
    };

    LoginTokenResponse LoginToken(const LoginTokenRequest& request);
    LoginResponse Login(const LoginRequest& request);
    /// Returns the id of the player that represents this snapshot on this device. The player is
    /// created on the first call.
    std::string PlayerOf(const std::string& snapshotId, const std::string& deviceId);
    LoginResponse Answer(Player& player, const Ticket& ticket, bool withAssets);
    Ticket Redeem(const std::string& token) const;
    std::string Issue(const Ticket& ticket) const;

    Server& _server;
    AssetsService& _assets;
    NotificationsService& _notifications;
    const IndexOf _index;
};

}  // namespace localserver
