#pragma once

#include <functional>
#include <string>

#include "zek/services/data/game/v1/assets.fwd.h"
#include "zek/services/login/game/v1/login.fwd.h"

namespace localserver {

class NotificationsService;
class Player;
class Server;

/// Logs players in, whose calls and streams the server then knows. Each device that proves its key
/// is a player of its own; a new one passes the age gate and accepts the terms first. So is each
/// snapshot with which a device logs in. A player's new session ends the one before.
class LoginService {
public:
    using GetAssetsResponse = zek::services::data::game::v1::GetAssetsResponse;

    /// Who is younger can't do everything.
    static constexpr int GrownUp = 13;

    /// What config data a client in that language is to have.
    using IndexOf = std::function<GetAssetsResponse(const std::string& language)>;

    /// Without `index` there is no config data.
    explicit LoginService(Server& server, IndexOf index = nullptr);

    /// Gives a new player what the snapshot of that id has; false where there is no such.
    std::function<bool(Player&, const std::string& id)> BeginWithSnapshot;

private:
    using LoginTokenRequest = zek::services::login::game::v1::LoginTokenRequest;
    using LoginTokenResponse = zek::services::login::game::v1::LoginTokenResponse;
    using LoginRequest = zek::services::login::game::v1::LoginRequest;
    using LoginResponse = zek::services::login::game::v1::LoginResponse;

    /// What a login or refresh token stands for.
    struct Ticket {
        std::string PlayerId;
        std::string SessionId;
    };

    LoginTokenResponse LoginToken(const LoginTokenRequest& request);
    LoginResponse Login(const LoginRequest& request);
    /// The player as whom the device begins with that snapshot.
    std::string PlayerOf(const std::string& snapshotId, const std::string& deviceId);
    LoginResponse Answer(Player& player, const Ticket& ticket, bool withAssets);
    Ticket Redeem(const std::string& token) const;
    std::string Issue(const Ticket& ticket) const;

    Server& _server;
    NotificationsService& _notifications;
    const IndexOf _index;
};

}  // namespace localserver
