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

/// Signs the calls of the alliance's client, in which it stands where a player's has its login.
/// Calls come from any thread, the rest belongs to the main thread.
class AllianceLoginManager : public platform::Manager,
                             public platform::IOutgoingCallInterceptor,
                             public platform::ILocalEntityProvider {
public:
    using Token = services::alliances::game::v1::GetAllianceTokenResponse;

    explicit AllianceLoginManager(platform::Root& root);
    ~AllianceLoginManager() override;
    base::Task<> Shut() override;

    /// Gives a token in place of one that is about to expire.
    void SetRenewal(std::function<base::Task<Token>()> renew) { _renew = std::move(renew); }

    /// Tells the other managers once the alliance's token is there, unless another login or a
    /// logout has come first.
    base::Task<> Login(std::string playerId, Token token);
    /// Drops the token once they have ended what they do.
    base::Task<> Logout();

    /// The clock's calls go without a token, as all do before the login. Refuses those that have
    /// begun in another alliance's name.
    base::Task<> InterceptOutgoing(const std::string& service, const std::string& method,
                                   platform::Metadata& headers) override;
    std::string CurrentSession() const override { return LocalEntityID() + "/" + LocalParentID(); }

    /// The alliance.
    std::string LocalEntityID() const override;
    /// The player who is in it.
    std::string LocalParentID() const override;

private:
    // These change nothing any more once another login or a logout has come.
    base::Task<> End(int login);
    base::Task<> SetToken(int login, std::string playerId, std::unique_ptr<Token> token);

    std::function<base::Task<Token>()> _renew;
    int _login = 0;  ///< another number after each login and logout
    base::AsyncSemaphore _oneAtATime;
    std::unique_ptr<Token> _token;  ///< belongs to who has the permit

    mutable std::mutex _lock;  ///< of these two
    std::string _allianceId, _playerId;
};

}  // namespace social
