/*
 * Logs a player in step by step and publishes the resulting session. RunLogin ends the old
 * session, waits in the server's queue, obtains a login token, has an authenticator supply a
 * credential, stores the response and then calls the other managers. Ending the old session yields
 * a logout count that travels with the attempt. The steps check it after their waits, so that a
 * login stops if a logout came in between. Questions for the player go to the listener, and errors
 * reach it through Login.
 */
#include "platform/login/LoginManager.h"

#include "base/Clock.h"
#include "base/LocalTime.h"
#include "base/MainThread.h"
#include "base/Unhandled.h"
#include "platform/core/Authenticator.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/core/net/ProtobufUtils.h"
#include "platform/login/DefaultLoginListener.h"
#include "platform/login/LoginErrors.h"
#include "platform/login/LoginMessages.h"
#include "platform/login/device/DeviceAuthenticator.h"
#include "platform/notifications/NotificationsManager.h"
#include "zek/assets/login/common/login_errors.pb.h"
#include "zek/services/framework/common/richerror.pb.h"
#include "zek/services/login/game/v1/login.pb.h"

namespace platform {

using namespace std::chrono_literals;
using zek::services::login::game::v1::LoginInitRequest;
using zek::services::login::game::v1::LoginInitResponse;
using zek::services::login::game::v1::LoginRequest;
using zek::services::login::game::v1::LoginTokenRequest;

// What a login token request carries besides the device token. Age stays 0 unless the player chose
// one, and AcceptedDocs maps a document's ID to the accepted version.
struct LoginManager::TokenOptions {
    std::string QueueToken;
    int32_t Age = 0;
    google::protobuf::Map<std::string, std::string> AcceptedDocs;
};

// For the device authenticator the token is the login token itself, otherwise the non-empty token
// that the chosen authenticator returned.
struct LoginManager::Credential {
    std::string AuthName;
    std::string AuthToken;
};

namespace {

/// Starts the operation of every manager that implements T, and waits for all of them.
template <class T>
base::Task<> CallAll(platform::Root& root, base::Task<> (T::*operation)()) {
    std::vector<base::AnyTask> tasks;
    for (T* const manager : root.GetManagersOfType<T>()) {
        try {
            tasks.push_back((manager->*operation)());
        } catch (...) {
            // An operation that throws before it returns a task becomes a failed task, so the
            // remaining managers are still started and the error arrives through WhenAll.
            tasks.push_back(base::Task<>::FromError(std::current_exception()));
        }
    }
    return base::WhenAll(std::move(tasks));
}

/// Returns the device's offset from UTC in seconds.
int32_t DeviceTimeOffset() {
    // Read once, so that both sides of the subtraction mean the same instant. Two hours ahead of
    // UTC gives 7200; zones behind UTC give negative values.
    const base::UtcTime now = base::Clock::Now();
    return static_cast<int32_t>(base::ToLocalTime(now).UnixSeconds() - now.UnixSeconds());
}

}  // namespace

// The device authenticator is kept apart as well as in the list, because LoginInit and LoginToken
// need it whichever authenticator is selected. The list is filled from that member, which must
// therefore be declared before it.
LoginManager::LoginManager(platform::Root& root)
    : Manager(root, "login"),
      _client{root.CallInvoker()},
      _accountClient{root.CallInvoker()},
      _deviceAuthenticator(std::make_shared<DeviceAuthenticator>(root)),
      _authenticators{_deviceAuthenticator} {
    namespace details = zek::assets::login::common;
    // These registrations turn error details into exception types, so that callers can catch them
    // by type, as LoginToken does with LoginException_Queued.
    root.RegisterException<details::LoginErrorInvalidLanguage>(
        [](const auto& s, const auto&) { return LoginException_InvalidLanguage(s.message()); });
    root.RegisterException<details::LoginErrorMaintenance>([](const auto& s, const auto& detail) {
        return LoginException_Maintenance(s.message(), detail.message());
    });
    root.RegisterException<details::LoginErrorNotAvailableInStore>(
        [](const auto& s, const auto&) { return LoginException_NotAvailableInStore(s.message()); });
    root.RegisterException<details::LoginErrorMinVersion>([](const auto& s, const auto& detail) {
        return LoginException_MinVersion(s.message(), detail);
    });
    root.RegisterException<details::LoginErrorQueued>([](const auto& s, const auto& detail) {
        return LoginException_Queued(s.message(), detail);
    });
    root.RegisterException<details::LoginErrorBanned>([](const auto& s, const auto& detail) {
        return LoginException_Banned(s.message(), detail);
    });
    root.RegisterException<details::LoginErrorAlreadyLinked>(
        [](const auto& s, const auto&) { return LoginException_AlreadyLinked(s.message()); });
}

LoginManager::~LoginManager() = default;

void LoginManager::Init() {
    for (const auto create : Root().Config().AdditionalAuthenicatorTypes) {
        const auto authenticator = create(Root());
        // Compares with the device authenticator and those added so far. Names must be unique,
        // because GetAuthenticator returns the first match and LoginInit looks up the server's
        // data by name.
        if (GetAuthenticator(authenticator->Name())) {
            throw base::ArgumentError("There are two authenticators named " +
                                      authenticator->Name());
        }
        _authenticators.push_back(authenticator);
    }
    // The manager is optional. Without it no push reports that the session was replaced, and the
    // player finds out when a later call fails.
    if (const auto* notifications = Root().GetManagerOfType<NotificationsManager>()) {
        using zek::assets::login::common::LoggedOutNotification;
        _subscriptions.Add(notifications->ObserveNotification<LoggedOutNotification>().Subscribe(
            [this](const LoggedOutNotification& push) { OnLoggedOutPush(push.new_session_id()); }));
    }
}

// Returns null for an unknown name. Init takes that as a free name, Authenticate as an invalid
// selection.
std::shared_ptr<IAuthenticator> LoginManager::GetAuthenticator(const std::string& name) const {
    const auto found = std::ranges::find(_authenticators, name, &IAuthenticator::Name);
    return found == _authenticators.end() ? nullptr : *found;
}

base::Task<std::string> LoginManager::Login() {
    return Login(std::make_shared<DefaultLoginListener>(Root(), GuestAuthenticatorName));
}

base::Task<std::string> LoginManager::Login(ListenerPtr listener) {
    const auto hold = Hold();
    // Carries the error out of the handler, since a coroutine can't await inside a catch block.
    std::exception_ptr failure;
    try {
        co_return co_await RunLogin(listener);
    } catch (...) {
        failure = std::current_exception();
    }
    co_await listener->OnLoginFailed(failure);
    co_return "";
}

// The deadline is a fixed point of uptime, so the options must be made anew for each call. Reused
// ones would have less than 60 seconds left.
CallOptions LoginManager::InTime() {
    CallOptions options;
    options.Deadline = base::Clock::Uptime() + 60s;
    return options;
}

base::Task<std::string> LoginManager::RunLogin(ListenerPtr listener) {
    // The old session ends before the first request. The count returned marks the start of this
    // attempt, against which later logouts are noticed.
    const Attempt login{listener, co_await Cleanup()};
    const LoginQueueInfo queue = co_await LoginInit();
    ThrowIfLoggedOutSince(login.Logouts);
    co_await WaitQueue(base::ToUtcTime(queue.estimated_time()), login);
    const LoginTokenResponse token = co_await GetLoginToken(queue, login);

    // Published as soon as the token is known, so the value changes even if a later step fails.
    _isAgeRestricted.OnNext(token.age_restricted());
    listener->OnAgeGateResult(!token.age_restricted(), token.install_country());

    const Credential credential = co_await Authenticate(token.login_token(), login);
    const platform::Config& config = Root().Config();
    LoginRequest request;
    request.mutable_auth()->set_auth_type(credential.AuthName);
    request.mutable_auth()->set_auth_token(credential.AuthToken);
    request.set_client_type(zek::assets::login::common::GAME_CLIENT_TYPE_GAME);
    request.set_namespace_(config.Namespace);
    request.set_login_token(token.login_token());
    // A configured offset of 0 counts as set; the device's offset is used only if there is none.
    request.set_local_time_offset(config.LocalTimeOffset.value_or(DeviceTimeOffset()));
    request.set_snapshot_i_d(config.SnapshotID);
    LoginResponse response = co_await _client.Login(std::move(request), InTime());

    // Copied now, because Store takes over the response.
    const std::string playerId = response.player_i_d();
    // No check for a logout precedes this, because Store makes it under the lock before the
    // session takes effect.
    co_await Store(std::move(response), credential.AuthName, login);
    co_await FireLoginCallbacks(login.Logouts);
    listener->OnLogin();
    co_return playerId;
}

base::Task<int> LoginManager::Cleanup() {
    int logouts = 0;
    {
        // The block gives the permit back before the notifications manager is awaited, so the lock
        // isn't held during that wait.
        const auto permit = co_await _lock.Acquire();
        logouts = EndSession();
    }
    SetSelectedAuthName("");
    if (auto* const notifications = Root().GetManagerOfType<NotificationsManager>()) {
        co_await notifications->OnLogout();
    }
    co_return logouts;
}

base::Task<LoginManager::LoginQueueInfo> LoginManager::LoginInit() {
    // Platform, bundle and version are read from the device's token instead of the configuration,
    // so that the request agrees with what the device presents.
    const auto device = co_await _deviceAuthenticator->GetDeviceJWT();
    const platform::Config& config = Root().Config();
    LoginInitRequest request;
    request.set_platform(device.dev().pla());
    request.set_bundle_i_d(device.inst().bun());
    request.set_version(device.inst().gv());
    request.set_build_number(device.inst().bn());
    request.set_signature(config.Signature);
    request.set_namespace_(config.Namespace);
    request.set_country(config.Country);
    request.set_store(config.Store.empty() ? "none" : config.Store);
    request.set_language(config.Language);
    const LoginInitResponse response = co_await _client.LoginInit(std::move(request), InTime());

    _cdnUrl.OnNext(response.cdn_url());
    for (const auto& authenticator : _authenticators) {
        const auto& data = response.auth_data().fields();
        const auto found = data.find(authenticator->Name());
        // Authenticators are initialized one after another, including those for which the server
        // sent no data; they get an empty struct. A failure here fails the login.
        co_await authenticator->Init(found == data.end() ? google::protobuf::Struct()
                                                         : found->second.struct_value());
    }
    co_return response.queue_info();
}

/// Returns the login token once notices, age gate and terms have been dealt with.
base::Task<LoginManager::LoginTokenResponse> LoginManager::GetLoginToken(LoginQueueInfo queue,
                                                                         Attempt login) {
    TokenOptions options{.QueueToken = queue.queue_token()};
    // The first request names no age and no documents. Its response decides what follows: age
    // options lead to OnNewDevice, documents alone to OnUpdatedTerms, and without either the token
    // is final.
    LoginTokenResponse response = co_await LoginToken(options, login);
    if (!_shownNotices && !response.notices().empty()) {
        // Set before the wait, so that a later login doesn't show the notices again, even if the
        // listener fails.
        _shownNotices = true;
        co_await login.Listener->OnDisplayNotices(ToVector(response.notices()));
        ThrowIfLoggedOutSince(login.Logouts);
    }

    const std::vector<LegalDocument> documents = ToVector(response.docs());
    if (auto ages = GetAgeGateOptions(response); !ages.empty()) {
        const auto choice = co_await login.Listener->OnNewDevice(std::move(ages), documents);
        // Without a choice the age stays 0, but the second request is still sent and the documents
        // count as accepted.
        if (choice) options.Age = choice->age();
    } else if (!documents.empty()) {
        co_await login.Listener->OnUpdatedTerms(documents);
    } else {
        co_return response;
    }
    ThrowIfLoggedOutSince(login.Logouts);
    for (const LegalDocument& document : documents) {
        options.AcceptedDocs[document.id()] = document.version();
    }
    // The second response is returned as it is, without looking at its notices, ages or documents
    // again.
    co_return co_await LoginToken(std::move(options), login);
}

base::Task<LoginManager::LoginTokenResponse> LoginManager::LoginToken(TokenOptions options,
                                                                      Attempt login) {
    while (true) {
        // Each pass builds a new request, since the last one was moved into the call, and asks for
        // the device token again.
        LoginTokenRequest request;
        request.set_device_token(co_await _deviceAuthenticator->Authenicate(false));
        request.set_queue_token(options.QueueToken);
        request.set_namespace_(Root().Config().Namespace);
        request.set_age_gate_response(options.Age);
        *request.mutable_accepted_docs() = options.AcceptedDocs;

        // Set in the handler and awaited after it, because a catch block can't await. Errors other
        // than a queue leave the loop and fail the login.
        base::UtcTime next;
        try {
            LoginTokenResponse response = co_await _client.LoginToken(std::move(request), InTime());
            ThrowIfLoggedOutSince(login.Logouts);
            co_return response;
        } catch (const LoginException_Queued& queued) {
            next = queued.EstimatedLoginTime;
        }
        // If the server names no future time, pause before asking again.
        if (!co_await WaitQueue(next, login)) co_await base::Delay(1s);
        ThrowIfLoggedOutSince(login.Logouts);
    }
}

base::Task<bool> LoginManager::WaitQueue(base::UtcTime until, Attempt login) {
    // The time in until is by the server's clock, so it is compared with the server's time and not
    // with the device's.
    const base::Ticks wait = until - Root().MustGetManagerOfType<ClockManager>().ServerNow();
    // Also covers a time that the server left unset. LoginToken uses the false to add its own
    // pause; RunLogin simply goes on.
    if (wait <= 0s) co_return false;
    // The added second is a margin: if the time is 30 seconds ahead, the listener is told 31.
    co_await login.Listener->OnWaitQueue(wait + 1s);
    ThrowIfLoggedOutSince(login.Logouts);
    co_return true;
}

base::Task<LoginManager::Credential> LoginManager::Authenticate(std::string loginToken,
                                                                Attempt login) {
    std::vector<std::string> names;
    for (const auto& authenticator : _authenticators) names.push_back(authenticator->Name());
    std::optional<AuthError> previousError;
    while (true) {
        // Taken before the listener is asked, so that the time the player spends choosing counts
        // towards the second between attempts.
        const base::Ticks start = base::Clock::Uptime();
        const SelectResult selected =
            co_await login.Listener->SelectAuthenticator(names, previousError);
        ThrowIfLoggedOutSince(login.Logouts);
        const auto authenticator = GetAuthenticator(selected.Name);
        // Thrown outside the try block, so an unknown name ends the login instead of leading to
        // another selection.
        if (!authenticator) throw base::Exception("Invalid authenticator " + selected.Name);
        // Compares the object, not the name. No further sign-in is needed, because the login token
        // was already obtained with the device token.
        if (authenticator == _deviceAuthenticator) co_return {selected.Name, loginToken};
        // Still empty after the try block if the attempt failed, which is how the code below tells
        // the two cases apart.
        std::string token;
        try {
            token = co_await authenticator->Authenicate(selected.Silent);
            // Makes an empty token take the same path as an error: it is logged and handed to the
            // next selection.
            if (token.empty()) throw LoginException_AuthFailed(selected.Name);
        } catch (...) {
            previousError = AuthError{selected.Name, std::current_exception()};
            Logger().Logf(LogLevel::Warn, "Failed to log in by {0}: {1}", selected.Name,
                          previousError->Error);
        }
        // Outside the try block, so that a logout ends the login and isn't taken for a failure of
        // the authenticator.
        ThrowIfLoggedOutSince(login.Logouts);
        if (!token.empty()) co_return {selected.Name, std::move(token)};
        // A listener that doesn't ask the player may select the same failing authenticator
        // immediately. Wait, so that there is at most one attempt per second.
        if (const auto left = start + 1s - base::Clock::Uptime(); left > 0s) {
            // A selection and failure within 0.3 seconds leave 0.7 to wait; after 5 seconds there
            // is no pause.
            co_await base::Delay(left);
        }
    }
}

/// Makes the response the current session and publishes its contents.
base::Task<> LoginManager::Store(LoginResponse response, std::string authName, Attempt login) {
    // Takes ownership of the assets before the response becomes the session, which therefore
    // doesn't keep them in memory. The pointer is null if the server sent none.
    const AssetsPtr assets(response.release_assets());
    const auto session = std::make_shared<const LoginResponse>(std::move(response));
    {
        const auto permit = co_await _lock.Acquire();
        // Taken after the permit, and nothing is awaited while it is held: a mutex must be
        // unlocked by the thread that locked it, and a coroutine may resume on another.
        const std::lock_guard lock(_responseLock);
        // Cleanup ends a session under the same lock. A logout there either comes first and is
        // noticed here, or comes later and ends the new session.
        ThrowIfLoggedOutSince(login.Logouts);
        _response = session;
    }
    Logger().Logf(LogLevel::Info, "Logged in as {0}: {1}", session->player_i_d(),
                  DescribeTokens(*session, Now()));
    SetSelectedAuthName(authName);
    if (RaiseMinNotificationId(session->min_notification_i_d())) {
        Logger().Logf(LogLevel::Info, "Updated MinNotificationID to {0}", MinNotificationID());
    }
    // If the server leaves out the time, the former value stays instead of becoming 1970.
    if (session->has_installed_at()) _installedAt = base::ToUtcTime(session->installed_at());
    _localTimeOffset = session->local_time_offset();
    _marketingOptIn.OnNext(session->marketing_opt_in());
    if (!session->cache_encryption_key().empty()) {
        _cacheEncryptionKey.OnNext(session->cache_encryption_key());
    }
    // Comes last, so that managers that receive the assets find the session and its values already
    // updated.
    FireLoginData(assets);
}

// Calls the managers one by one. Unlike in CallAll, an exception keeps the remaining ones from
// being called and fails the login.
void LoginManager::FireLoginData(AssetsPtr assets) {
    if (!assets) return;
    for (auto* const manager : Root().GetManagersOfType<LoginDataCallbacks>()) {
        manager->OnLoginData(assets);
    }
}

base::Task<> LoginManager::FireLoginCallbacks(int logouts) {
    // During a shutdown, the managers have already stopped what a login would start.
    Root().Closing().ThrowIfCancelled();
    // Two rounds: OnPostLogin starts only after the OnLogin of all managers has completed, so it
    // can rely on their work. A failure or a logout in the first round skips the second.
    co_await CallAll(Root(), &LoginCallbacks::OnLogin);
    ThrowIfLoggedOutSince(logouts);
    co_await CallAll(Root(), &PostLoginCallbacks::OnPostLogin);
    ThrowIfLoggedOutSince(logouts);
}

base::Task<> LoginManager::NotifyLoggedOut(std::exception_ptr error) {
    const auto hold = Hold();
    // Subscribers and managers are called after this switch, whichever thread noticed the end of
    // the session.
    co_await base::SwitchToMainThread();
    Logger().Logf(LogLevel::Error, "ZEKLoginManager logged out: {0}",
                  error ? base::MessageOf(error) : "no exception");
    // Subscribers hear of the logout before the managers begin theirs. The error may be null, so
    // they must check it before rethrowing.
    _onLogout.OnNext(error);
    co_await CallAll(Root(), &LoginCallbacks::OnLogout);
}

}  // namespace platform
