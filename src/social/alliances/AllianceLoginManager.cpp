/*
 * Holds the alliance's token, adds it to outgoing calls and renews it shortly before it expires.
 * Each login, logout and shutdown changes `_login`, and a coroutine that finds another number
 * after waiting leaves the token alone. The semaphore protects the token across suspensions, while
 * the mutex covers only brief access to the two ids.
 */
#include "social/alliances/AllianceLoginManager.h"

#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/core/net/OutgoingCall.h"
#include "platform/login/LoginErrors.h"
#include "social/services/alliances/game/v1/alliances.pb.h"

namespace social {
namespace {

constexpr base::Ticks expiryOffset = std::chrono::seconds(30);

}  // namespace

AllianceLoginManager::AllianceLoginManager(platform::Root& root)
    : Manager(root, "alliance_login") {}
AllianceLoginManager::~AllianceLoginManager() = default;

base::Task<> AllianceLoginManager::Shut() {
    ++_login;
    co_return;
}

base::Task<> AllianceLoginManager::SetToken(int login, std::string playerId,
                                            std::unique_ptr<Token> token) {
    const auto hold = Hold();
    const auto permit = co_await _oneAtATime.Acquire();
    // Checked only after the wait for the permit, during which another login or logout may have
    // begun.
    if (login != _login) co_return;
    const std::lock_guard lock(_lock);
    _allianceId = token ? token->alliance_id() : "";
    _playerId = std::move(playerId);
    _token = std::move(token);
}

base::Task<> AllianceLoginManager::Login(std::string playerId, Token token) {
    const auto hold = Hold();
    const int login = ++_login;
    // Changing alliances first logs the managers out of the old one. `End` gets this login's
    // number, so its `SetToken` isn't outdated. For the same alliance, only the token is replaced
    // before the callbacks run again.
    if (LocalEntityID() != token.alliance_id()) co_await End(login);
    co_await SetToken(login, std::move(playerId), std::make_unique<Token>(std::move(token)));
    if (login != _login) co_return;
    std::vector<base::AnyTask> logins;
    for (auto* const callbacks : Root().GetManagersOfType<platform::LoginCallbacks>()) {
        logins.push_back(callbacks->OnLogin());
    }
    co_await base::WhenAll(std::move(logins));
}

base::Task<> AllianceLoginManager::Logout() { return End(++_login); }

base::Task<> AllianceLoginManager::End(int login) {
    const auto hold = Hold();
    std::vector<base::AnyTask> logouts;
    if (!LocalEntityID().empty()) {
        for (auto* const callbacks : Root().GetManagersOfType<platform::LoginCallbacks>()) {
            logouts.push_back(callbacks->OnLogout());
        }
    }
    const auto all = base::WhenAll(std::move(logouts));
    // The token stays until the logouts have ended, because their calls may need it. The second
    // wait below passes on a failure once the token is gone.
    co_await all.Ended();
    co_await SetToken(login, "", nullptr);
    co_await all;
}

base::Task<> AllianceLoginManager::InterceptOutgoing(const std::string& service, const std::string&,
                                                     platform::Metadata& headers) {
    // Returns before asking for the permit, so clock calls don't wait for a renewal.
    if (service == "zek.services.clock.common.v1.ClockService") co_return;
    const auto hold = Hold();
    const auto permit = co_await _oneAtATime.Acquire();
    if (!platform::OutgoingCall::IsOf(CurrentSession(), headers)) {
        throw platform::LoginException_LoggedOut("the alliance's session has ended; not calling " +
                                                 service);
    }
    if (!_token) co_return;
    const auto now = Root().MustGetManagerOfType<platform::ClockManager>().ServerNow();
    // The permit is held during the renewal, so calls that arrive meanwhile wait and then use the
    // new token instead of renewing it again.
    if (now > base::ToUtcTime(_token->expires_at()) - expiryOffset) {
        *_token = co_await _renew();
    }
    headers.Add("Authorization", "Bearer " + _token->token());
}

std::string AllianceLoginManager::LocalEntityID() const {
    const std::lock_guard lock(_lock);
    return _allianceId;
}

std::string AllianceLoginManager::LocalParentID() const {
    const std::lock_guard lock(_lock);
    return _playerId;
}

}  // namespace social
