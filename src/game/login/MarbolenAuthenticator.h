#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "base/Exception.h"
#include "platform/core/Authenticator.h"

namespace game {

/// The account service has rejected a request or can't be reached.
class AuthRequestException : public base::Exception {
public:
    using Base = base::Exception;
    AuthRequestException(const std::string& message, int64_t responseCode, bool isTransient,
                         std::string body)
        : Exception(message),
          ResponseCode(responseCode),
          IsTransient(isTransient),
          Body(std::move(body)) {}

    const int64_t ResponseCode;  ///< 0 if there was no response
    const bool IsTransient;      ///< a retry may succeed
    const std::string Body;
};

/// Logs in with an account of the game's maker. The player signs in on a web page of the account
/// service (OAuth 2 with PKCE). Later logins renew the sign-in without that page.
class MarbolenAuthenticator : public platform::IAuthenticator {
public:
    static constexpr const char* AuthName = "mx";
    /// The page redirects here after the sign-in. The URL is intercepted and never loaded.
    static constexpr const char* kRedirectUrl = "zavogame://localhost/oauth/callback";
    // Names of the settings in `Config::CustomData`. Their values are strings.
    static constexpr const char *BaseUrlSetting = "mx_base_url",
                                *ClientSecretSetting = "mx_client_secret";

    explicit MarbolenAuthenticator(platform::Root& root);

    std::string Name() const override { return AuthName; }
    bool IsSilent() const override { return false; }
    /// Overrides the service's URL and the client's id and secret with those sent by the server.
    base::Task<> Init(google::protobuf::Struct data) override;
    /// A silent login opens the page only if an earlier sign-in exists but can't be renewed.
    base::Task<std::string> Authenicate(bool silent) override;
    /// Deletes the stored sign-in on this device. The service isn't notified.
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
    /// Returns the authorization code, or an empty string if the player cancels or an error occurs.
    static base::Task<std::string> OpenInWebview(std::string url);
    base::Task<LoginResponseData> RequestTokens(Parameters parameters);
    static base::Task<LoginResponseData> Post(std::string url, std::string data);
    base::Task<> StoreLoginResult(LoginResponseData response);

    platform::Root& _root;
    std::string _baseUrl, _clientId = "trov", _clientSecret;
};

}  // namespace game
