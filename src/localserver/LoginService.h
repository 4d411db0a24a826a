#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>

#include "base/UtcTime.h"
#include "zek/services/data/game/v1/assets.fwd.h"
#include "zek/services/login/game/v1/login.fwd.h"

namespace localserver {

class Server;

/// Logs players in. Each device that proves its key has an account of its own; a new one passes the
/// age gate and accepts the terms first. Keeps the accounts in memory.
class LoginService {
public:
    using GetAssetsResponse = zek::services::data::game::v1::GetAssetsResponse;

    /// `index` answers what config data a client is to have; without it there is none.
    explicit LoginService(Server& server, std::function<GetAssetsResponse()> index = nullptr);

private:
    using LoginTokenRequest = zek::services::login::game::v1::LoginTokenRequest;
    using LoginTokenResponse = zek::services::login::game::v1::LoginTokenResponse;
    using LoginRequest = zek::services::login::game::v1::LoginRequest;
    using LoginResponse = zek::services::login::game::v1::LoginResponse;

    struct Account {
        std::string DeviceKey;
        std::string Id;
        std::string PlayerId;
        base::UtcTime InstalledAt;
        std::string CacheKey;
        std::string SessionId;
        int Age = 0;
        bool HasAcceptedTerms = false;
    };

    LoginTokenResponse LoginToken(const LoginTokenRequest& request);
    LoginResponse Login(const LoginRequest& request);
    LoginResponse RefreshToken(const std::string& refreshToken, bool fetchAssets);
    LoginResponse Answer(Account& account, bool withAssets);

    const Server& _server;
    const std::function<GetAssetsResponse()> _index;
    std::mutex _lock;
    std::map<std::string, Account> _accounts;  ///< by the device's public key
    std::map<std::string, Account*> _tokens;   ///< those that may be exchanged for a session
};

}  // namespace localserver
