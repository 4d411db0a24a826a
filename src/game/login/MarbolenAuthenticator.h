#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "base/Exception.h"
#include "platform/core/Authenticator.h"

namespace game {

/// The account service has refused a request, or can't be reached.
class AuthRequestException : public base::Exception {
public:
    using Base = base::Exception;
    AuthRequestException(const std::string& message, int64_t responseCode, bool isTransient,
                         std::string body)
        : Exception(message),
          ResponseCode(responseCode),
          IsTransient(isTransient),
          Body(std::move(body)) {}

    const int64_t ResponseCode;  ///< 0 where no answer came
    const bool IsTransient;      ///< another attempt may succeed
    const std::string Body;
};

/// Logs in with an account of the game's maker: the player signs in on a web page of the account
/// service (OAuth 2 with PKCE), and later logins renew that sign-in without the page.
class MarbolenAuthenticator : public platform::IAuthenticator {
public:
    static constexpr const char* AuthName = "mx";
    /// Where the page leads once the player has signed in. Never gone to.
    static constexpr const char* kRedirectUrl = "zavogame://localhost/oauth/callback";
    // The settings' names in `Config::CustomData`, all of them texts.
    static constexpr const char *BaseUrlSetting = "mx_base_url",
                                *ClientSecretSetting = "mx_client_secret";

    explicit MarbolenAuthenticator(platform::Root& root);

    std::string Name() const override { return AuthName; }
    bool IsSilent() const override { return false; }
    /// Takes the service's address and what the game is to it, where the server sends them.
    base::Task<> Init(google::protobuf::Struct data) override;
    /// A silent attempt shows the page only where an earlier sign-in can't be renewed.
    base::Task<std::string> Authenicate(bool silent) override;
    /// Forgets the sign-in here; the service isn't told.
    base::Task<> Logout() override;

private:
    using Parameters = std::vector<std::pair<std::string, std::string>>;
    struct LoginResponseData {
        std::string AccessToken, RefreshToken;
    };
    struct RefreshResult {
        std::string Token;
        bool HadStoredToken = false;
    };

    base::Task<RefreshResult> TryRefreshTokenLogin();
    base::Task<std::string> InteractiveLogin();
    /// The code that the page gives, or nothing.
    static base::Task<std::string> OpenInWebview(std::string url);
    base::Task<LoginResponseData> RequestTokens(Parameters parameters);
    static base::Task<LoginResponseData> Post(std::string url, std::string data);
    base::Task<> StoreLoginResult(LoginResponseData response);

    platform::Root& _root;
    std::string _baseUrl, _clientId = "trov", _clientSecret;
};

}  // namespace game
