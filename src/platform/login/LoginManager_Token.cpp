#include "base/Clock.h"
#include "base/Unhandled.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/core/net/CallInvokerCreator.h"
#include "platform/core/net/OutgoingCall.h"
#include "platform/login/LoginErrors.h"
#include "platform/login/LoginManager.h"
#include "platform/login/LoginMessages.h"
#include "zek/services/framework/common/richerror.pb.h"
#include "zek/services/login/game/v1/login.pb.h"

/// The session after the login: the renewal of its tokens, and its end.
namespace platform {

using namespace std::chrono_literals;
using zek::services::login::game::v1::DescribeExpiry;
using zek::services::login::game::v1::RefreshTokenRequest;

namespace {

/// A token is renewed this long before it expires.
constexpr base::Ticks tokenExpiryOffset = 30s;

/// True if the server rejects the player rather than just this call.
bool IsTerminal(const std::exception_ptr& error) {
    int code = 0;
    try {
        std::rethrow_exception(error);
    } catch (const GenericErrorException& e) {
        code = e.ErrorStatus().code();
    } catch (const RpcException& e) {
        code = e.Code();
    } catch (const LoginException_Banned&) {
        return true;
    } catch (...) {
    }
    return code == grpc::INVALID_ARGUMENT || code == grpc::PERMISSION_DENIED ||
           code == grpc::UNAUTHENTICATED;
}

/// Fails all pending calls, because another player may be logged in when their replies arrive.
void EndCalls(Root& root) {
    const auto calls = std::dynamic_pointer_cast<ChannelWithInterceptor>(root.CallInvoker());
    if (!calls) return;
    calls->EndSession(
        std::make_exception_ptr(LoginException_LoggedOut("logged out during the call")));
}

}  // namespace

struct LoginManager::Renewed {
    SessionPtr Session;
    AssetsPtr Assets;
};

LoginManager::SessionPtr LoginManager::Session() const {
    const std::lock_guard lock(_responseLock);
    return _response;
}

int LoginManager::EndSession() {
    SessionPtr ended;
    int logouts = 0;
    {
        const std::lock_guard lock(_responseLock);
        ended = std::exchange(_response, nullptr);
        logouts = ++_logouts;
    }
    if (ended) EndCalls(Root());
    return logouts;
}

bool LoginManager::ReplaceSession(const SessionPtr& expected, SessionPtr next) {
    const bool isEnd = !next;
    {
        const std::lock_guard lock(_responseLock);
        if (_response != expected) return false;
        _response = std::move(next);
        if (isEnd) ++_logouts;
    }
    if (isEnd) EndCalls(Root());
    return true;
}

void LoginManager::ThrowIfLoggedOutSince(int logouts) const {
    if (_logouts != logouts) throw LoginException_LoggedOut("the player has logged out");
}

bool LoginManager::RaiseMinNotificationId(int64_t id) {
    int64_t known = _minNotificationId;
    while (known < id) {
        if (_minNotificationId.compare_exchange_weak(known, id)) return true;
    }
    return false;
}

std::string LoginManager::LocalPlayerID() const {
    const auto session = Session();
    return session ? session->player_i_d() : "";
}

std::string LoginManager::LocalAccountID() const {
    const auto session = Session();
    return session ? session->account_i_d() : "";
}

std::string LoginManager::SessionID() const {
    const auto session = Session();
    return session ? session->session_id() : "";
}

std::shared_ptr<const LoginManager::ServerInfoMessage> LoginManager::ServerInfo() const {
    const auto session = Session();
    if (!session || !session->has_server_info()) return nullptr;
    return {session, &session->server_info()};
}

std::string LoginManager::ServerDeployment() const {
    const auto info = ServerInfo();
    return info ? info->deployment() : "";
}

std::string LoginManager::SelectedAuthName() const {
    const std::lock_guard lock(_responseLock);
    return _selectedAuthName;
}

void LoginManager::SetSelectedAuthName(std::string name) {
    const std::lock_guard lock(_responseLock);
    _selectedAuthName = std::move(name);
}

base::UtcTime LoginManager::Now() const {
    const auto* const clock = Root().GetManagerOfType<ClockManager>();
    return clock ? clock->ServerNow() : base::Clock::Now();
}

base::Task<> LoginManager::InterceptOutgoing(const std::string& service, const std::string& method,
                                             Metadata& headers) {
    if (OutgoingCall::IsAuthSkipped(headers) ||
        service == "zek.services.login.game.v1.GameLoginService" ||
        service == "zek.services.clock.common.v1.ClockService") {
        co_return;
    }
    const int failedRenewals = _failedRenewals;
    const auto permit = co_await _lock.Acquire();
    SessionPtr session = Session();
    if (!session || !OutgoingCall::IsOf(CurrentSession(), headers)) {
        Logger().Logf(LogLevel::Warn, "Refusing {0}/{1}: {2}", service, method,
                      session ? "its session has ended" : "no session");
        throw LoginException_LoggedOut("not logged in, cannot call " + service + "/" + method);
    }
    const auto* const clock = Root().GetManagerOfType<ClockManager>();
    if (!clock) throw base::Exception("ClockManager is null");

    const auto* const expiry = session->has_token_expiry() ? &session->token_expiry() : nullptr;
    const base::UtcTime now = clock->ServerNow();
    const bool isRefreshNeeded = expiry && now > base::ToUtcTime(*expiry) - tokenExpiryOffset;
    Logger().Logf(LogLevel::Trace, "{0}/{1}: access token {2}, refresh needed: {3}", service,
                  method, DescribeExpiry(expiry, now), isRefreshNeeded);
    if (isRefreshNeeded) {
        // If this call has waited for a renewal that failed, it fails with the same error instead
        // of trying again.
        if (_failedRenewals != failedRenewals) std::rethrow_exception(_renewalError);
        Logger().Logf(LogLevel::Info,
                      "Access token is within {0:0}s of expiry ({1}), refreshing before {2}/{3}",
                      std::chrono::duration<double>(tokenExpiryOffset).count(),
                      DescribeExpiry(expiry, now), service, method);
        session = co_await RefreshForCall(session);
    }
    headers.Add("Authorization", "Bearer " + session->token());
}

base::Task<LoginManager::Renewed> LoginManager::RefreshToken(SessionPtr session, bool fetchAssets) {
    RefreshTokenRequest request;
    request.set_refresh_token(session->refresh_token());
    request.set_fetch_assets(fetchAssets);
    LoginResponse refreshed = co_await _client.RefreshToken(std::move(request), InTime());

    const AssetsPtr assets(refreshed.release_assets());
    const auto next = std::make_shared<const LoginResponse>(ApplyRefresh(*session, refreshed));
    if (!ReplaceSession(session, next)) {
        throw LoginException_LoggedOut("logged out while the access token was being refreshed");
    }
    RaiseMinNotificationId(refreshed.min_notification_i_d());
    Logger().Logf(LogLevel::Info, "Refreshed tokens: {0}", DescribeTokens(*next, Now()));
    if (refreshed.session_id().empty()) {
        Logger().Logf(LogLevel::Warn,
                      "Refresh response carried no session id; keeping the one from login ({0})",
                      next->session_id().empty() ? "<none>" : next->session_id());
    }
    co_return Renewed{next, assets};
}

base::Task<LoginManager::SessionPtr> LoginManager::RefreshForCall(SessionPtr session) {
    std::string refusal;
    if (session->refresh_token().empty()) {
        Logger().Logf(LogLevel::Error, "Cannot refresh: no refresh token held (session={0})",
                      session->session_id());
        refusal = "no refresh token available";
    } else {
        Logger().Logf(LogLevel::Info, "Refreshing access token: {0}",
                      DescribeTokens(*session, Now()));
        const base::Ticks expired = Now() - base::ToUtcTime(session->refresh_token_expiry());
        if (session->has_refresh_token_expiry() && expired >= 0s) {
            Logger().Logf(LogLevel::Warn,
                          "Refresh token expired {0:0.0}m ago; the server is expected to refuse "
                          "this and the session ends here",
                          std::chrono::duration<double, std::ratio<60>>(expired).count());
        }
        try {
            co_return (co_await RefreshToken(session, false)).Session;
        } catch (const LoginException_LoggedOut&) {
            throw;
        } catch (const std::exception& error) {
            Logger().Logf(LogLevel::Error, "Failed to refresh access token ({0}): {1}",
                          DescribeTokens(*session, Now()), error);
            if (!IsTerminal(std::current_exception())) {
                _renewalError = std::make_exception_ptr(RenewalException(std::current_exception()));
                ++_failedRenewals;
                std::rethrow_exception(_renewalError);
            }
            refusal = error.what();
        }
    }
    const LoginException_LoggedOut error(refusal);
    // Don't await this: managers may end their own calls in `OnLogout`, and this may be one of
    // them.
    if (ReplaceSession(session, nullptr)) {
        base::FireAndForget(NotifyLoggedOut(std::make_exception_ptr(error)));
    }
    throw error;
}

base::Task<> LoginManager::Relogin() {
    const auto hold = Hold();
    SessionPtr session;
    std::exception_ptr failure;
    try {
        AssetsPtr assets;
        int logouts = 0;
        {
            const auto permit = co_await _lock.Acquire();
            logouts = Logouts();
            session = Session();
            if (!session) co_return;
            const Renewed renewed = co_await RefreshToken(session, true);
            session = renewed.Session;
            assets = renewed.Assets;
        }
        FireLoginData(assets);
        co_await FireLoginCallbacks(logouts);
        co_return;
    } catch (...) {
        failure = std::current_exception();
    }
    // `ReplaceSession` returns false if another player has logged in meanwhile.
    if (!IsTerminal(failure) || !ReplaceSession(session, nullptr)) {
        Logger().Logf(LogLevel::Warn, "Relogin failed, keeping session: {0}", failure);
        std::rethrow_exception(failure);
    }
    co_await NotifyLoggedOut(failure);
}

base::Task<> LoginManager::Logout() {
    EndSession();
    return NotifyLoggedOut(nullptr);
}

base::Task<> LoginManager::OnFatalError(std::exception_ptr error) {
    Logger().Logf(LogLevel::Error, "ZEKLoginManager fatal error: {0}", error);
    EndSession();
    return NotifyLoggedOut(error);
}

void LoginManager::OnLoggedOutPush(const std::string& newSessionId) {
    SessionPtr session;
    do {
        session = Session();
        // The reply to a login may contain the notification about that same login.
        if (!session || newSessionId == session->session_id()) {
            Logger().Logf(LogLevel::Info,
                          "Received logged out notification for new session id {0}, ignoring",
                          newSessionId);
            return;
        }
    } while (!ReplaceSession(session, nullptr));
    base::FireAndForget(
        NotifyLoggedOut(std::make_exception_ptr(LoginException_LoggedOut("Logged out by server"))));
}

}  // namespace platform
