#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "base/AsyncSemaphore.h"
#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "base/UtcTime.h"
#include "platform/core/Manager.h"
#include "platform/core/net/Interceptors.h"
#include "zek/services/login/game/v1/login.client.h"

namespace platform {

class DeviceAuthenticator;
class IAuthenticator;
class ILoginListener;

/// Whether the player has asked for the account to be deleted.
struct AccountDeletionStatus {
    bool IsPending = false;
    std::optional<base::UtcTime> RequestedAt;
    std::optional<base::UtcTime> DeleteAfter;
};

/// Logs the player in and holds the session: who plays, and the token that every call carries and
/// that is renewed before it expires. The properties may be read on any thread; the operations
/// belong to the main thread.
class LoginManager : public Manager,
                     public IOutgoingCallInterceptor,
                     public ILocalEntityProvider,
                     public INotificationTimeProvider {
public:
    using ServerInfoMessage = zek::services::login::game::v1::ServerInfo;
    using LinkedAccountInfo = zek::services::login::game::v1::LinkedAccountInfo;
    using LegalDocument = zek::assets::login::common::LegalDocument;

    /// The authenticator that needs no account of the player's, only the device.
    static constexpr const char* GuestAuthenticatorName = "guest";

    explicit LoginManager(platform::Root& root);
    ~LoginManager() override;
    void Init() override;

    /// Logs in as a guest and asks nobody anything.
    base::Task<std::string> Login();
    /// Ends the present session, then makes one attempt and gives the player's id: empty when it
    /// failed and the listener has dealt with that. One at a time.
    base::Task<std::string> Login(std::shared_ptr<ILoginListener> listener);
    /// Renews the session after a long pause and lets every manager fetch its state again. Does
    /// nothing without a session.
    base::Task<> Relogin();
    /// Ends the session here; the server isn't told.
    base::Task<> Logout();
    /// Ends the session because of an error after which nothing can go on.
    base::Task<> OnFatalError(std::exception_ptr error);
    /// Each end of a session: the error that caused it, or null when the player logged out.
    base::Observable<std::exception_ptr> OnLogout() const { return _onLogout; }

    bool IsLoggedIn() const { return Session() != nullptr; }
    // These are empty without a session.
    std::string LocalPlayerID() const;
    std::string LocalAccountID() const;
    std::string SessionID() const;
    std::shared_ptr<const ServerInfoMessage> ServerInfo() const;
    std::string ServerDeployment() const;

    // These stay what the last login said.
    std::string SelectedAuthName() const;
    base::UtcTime InstalledAt() const { return _installedAt; }
    int32_t LocalTimeOffset() const { return _localTimeOffset; }
    /// The key of what is stored of the config data; empty means that it isn't encrypted.
    std::string CacheEncryptionKey() const { return _cacheEncryptionKey.Value(); }
    std::string CdnUrl() const { return _cdnUrl.Value(); }
    base::Observable<std::string> CdnUrlObservable() const { return _cdnUrl; }
    bool IsAgeRestricted() const { return _isAgeRestricted.Value(); }
    base::Observable<bool> IsAgeRestrictedObservable() const { return _isAgeRestricted; }
    bool IsMarketingOptIn() const { return _marketingOptIn.Value(); }
    base::Observable<bool> IsMarketingOptInObservable() const { return _marketingOptIn; }

    std::string LocalEntityID() const override { return LocalPlayerID(); }
    std::string LocalParentID() const override { return LocalAccountID(); }
    int64_t MinNotificationID() const override { return _minNotificationId; }

    /// None when there is none of that name.
    std::shared_ptr<IAuthenticator> GetAuthenticator(const std::string& name) const;

    // What the player does with the account. Nothing of it changes the session.
    base::Task<std::vector<LinkedAccountInfo>> GetLinkedAccounts();
    base::Task<> LinkAccount(std::string authType, bool silent);
    base::Task<> UnlinkAccount(LinkedAccountInfo account);
    base::Task<std::vector<LegalDocument>> GetLegalDocuments();
    base::Task<> SetMarketingOptIn(bool optIn);
    base::Task<AccountDeletionStatus> RequestAccountDeletion();
    base::Task<> CancelAccountDeletion();
    base::Task<AccountDeletionStatus> GetAccountDeletionStatus();

    /// Adds the token, renewed first when it is about to expire. Refuses calls without a session,
    /// and those that have begun in an earlier one.
    base::Task<> InterceptOutgoing(const std::string& service, const std::string& method,
                                   Metadata& headers) override;
    std::string CurrentSession() const override { return std::to_string(Logouts()); }

private:
    using LoginResponse = zek::services::login::game::v1::LoginResponse;
    using LoginQueueInfo = zek::services::login::game::v1::LoginQueueInfo;
    using LoginTokenResponse = zek::services::login::game::v1::LoginTokenResponse;
    using AssetsPtr = std::shared_ptr<const zek::services::data::game::v1::GetAssetsResponse>;
    using SessionPtr = std::shared_ptr<const LoginResponse>;
    using ListenerPtr = std::shared_ptr<ILoginListener>;
    struct TokenOptions;
    struct Credential;
    /// One login. Whatever it waits for, somebody may log out meanwhile.
    struct Attempt {
        ListenerPtr Listener;
        int Logouts;  ///< before it
    };

    /// For the calls without which nothing goes on: a server may fall silent.
    static CallOptions InTime();

    // The steps of a login.
    base::Task<std::string> RunLogin(ListenerPtr listener);
    /// Gives the number of logouts with its own.
    base::Task<int> Cleanup();
    base::Task<LoginQueueInfo> LoginInit();
    base::Task<LoginTokenResponse> GetLoginToken(LoginQueueInfo queue, Attempt login);
    base::Task<LoginTokenResponse> LoginToken(TokenOptions options, Attempt login);
    /// False when there was nothing to wait for.
    base::Task<bool> WaitQueue(base::UtcTime until, Attempt login);
    base::Task<Credential> Authenticate(std::string loginToken, Attempt login);
    base::Task<> Store(LoginResponse response, std::string authName, Attempt login);

    // What follows a login, a relogin and a logout.
    void FireLoginData(AssetsPtr assets);
    base::Task<> FireLoginCallbacks(int logouts);
    base::Task<> NotifyLoggedOut(std::exception_ptr error);

    SessionPtr Session() const;
    /// Puts `next` in the place of `expected`; false when that is no longer the session.
    bool ReplaceSession(const SessionPtr& expected, SessionPtr next);
    /// Ends the session, if there is one, and the login that is under way.
    int EndSession();
    int Logouts() const { return _logouts; }
    /// Fails what has begun after that many, if there have been more.
    void ThrowIfLoggedOutSince(int logouts) const;
    void SetSelectedAuthName(std::string name);
    /// False when the known one is as new.
    bool RaiseMinNotificationId(int64_t id);

    struct Renewed;
    /// Exchanges the session's refresh token. `_lock` must be held.
    base::Task<Renewed> RefreshToken(SessionPtr session, bool fetchAssets);
    /// The same for a call that waits for it: fails with the error that the call is to have.
    base::Task<SessionPtr> RefreshForCall(SessionPtr session);
    void OnLoggedOutPush(const std::string& newSessionId);

    /// For the log: the server's time where it is known.
    base::UtcTime Now() const;

    const zek::services::login::game::v1::GameLoginServiceClient _client;
    const zek::services::login::game::v1::GameAccountServiceClient _accountClient;
    const std::shared_ptr<DeviceAuthenticator> _deviceAuthenticator;
    std::vector<std::shared_ptr<IAuthenticator>> _authenticators;

    /// Held while the session is looked at for a call, renewed or replaced by a login.
    base::AsyncSemaphore _lock;
    std::exception_ptr _renewalError;  ///< of the last renewal that failed, under that lock
    std::atomic<int> _failedRenewals = 0;
    mutable std::mutex _responseLock;
    SessionPtr _response;           ///< none while logged out; never changed, only replaced
    std::atomic<int> _logouts = 0;  ///< how many sessions have ended
    std::string _selectedAuthName;

    std::atomic<int64_t> _minNotificationId = 0;
    std::atomic<base::UtcTime> _installedAt{};
    std::atomic<int32_t> _localTimeOffset = 0;
    bool _shownNotices = false;

    const base::BehaviorSubject<bool> _isAgeRestricted;
    const base::BehaviorSubject<bool> _marketingOptIn;
    const base::BehaviorSubject<std::string> _cacheEncryptionKey;
    const base::BehaviorSubject<std::string> _cdnUrl;
    const base::Subject<std::exception_ptr> _onLogout;
    base::DisposableCollection _subscriptions;
};

}  // namespace platform
