#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "base/AsyncSemaphore.h"
#include "base/Task.h"
#include "platform/core/Manager.h"
#include "platform/core/net/Interceptors.h"
#include "social/services/alliances/game/v1/alliances.fwd.h"

namespace social {

/// Authenticates the calls of the alliance's client, where it takes the place that the login
/// manager has in the player's client. Calls may come from any thread; everything else happens on
/// the main thread.
class AllianceLoginManager : public platform::Manager,
                             public platform::IOutgoingCallInterceptor,
                             public platform::ILocalEntityProvider {
public:
    using Token = services::alliances::game::v1::GetAllianceTokenResponse;

    explicit AllianceLoginManager(platform::Root& root);
    ~AllianceLoginManager() override;
    base::Task<> Shut() override;

    /// Sets the function that fetches a new token when the current one is about to expire.
    void SetRenewal(std::function<base::Task<Token>()> renew) { _renew = std::move(renew); }

    /// Logs the other managers in once the alliance's token is set, unless another login or a
    /// logout has happened in the meantime.
    base::Task<> Login(std::string playerId, Token token);
    /// Discards the token after the other managers have logged out.
    base::Task<> Logout();

    /// Adds the token to a call. Calls to the clock, and all calls before the login, are sent
    /// without one. Throws for calls that were begun in the name of another alliance.
    base::Task<> InterceptOutgoing(const std::string& service, const std::string& method,
                                   platform::Metadata& headers) override;
    std::string CurrentSession() const override { return LocalEntityID() + "/" + LocalParentID(); }

    /// The id of the alliance.
    std::string LocalEntityID() const override;
    /// The id of the player who is a member of it.
    std::string LocalParentID() const override;

private:
    // Once another login or a logout has happened, these no longer change the token.
    base::Task<> End(int login);
    base::Task<> SetToken(int login, std::string playerId, std::unique_ptr<Token> token);

    std::function<base::Task<Token>()> _renew;
    int _login = 0;  ///< changes with each login and logout
    base::AsyncSemaphore _oneAtATime;
    std::unique_ptr<Token> _token;  ///< requires a permit of `_oneAtATime`

    mutable std::mutex _lock;  ///< guards the following two
    std::string _allianceId, _playerId;
};

}  // namespace social
