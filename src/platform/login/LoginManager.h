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

/// The state of the player's request to delete the account.
struct AccountDeletionStatus {
    bool IsPending = false;
    std::optional<base::UtcTime> RequestedAt;
    std::optional<base::UtcTime> DeleteAfter;
};

/// Logs the player in and holds the session: the player's identity and the token that is sent with
/// every call and renewed before it expires. Properties may be read on any thread; call the
/// operations on the main thread.
class LoginManager : public Manager,
                     public IOutgoingCallInterceptor,
                     public ILocalEntityProvider,
                     public INotificationTimeProvider {
public:
    using ServerInfoMessage = zek::services::login::game::v1::ServerInfo;
    using LinkedAccountInfo = zek::services::login::game::v1::LinkedAccountInfo;
    using LegalDocument = zek::assets::login::common::LegalDocument;

    /// The authenticator that needs only the device, not an account of the player's.
    static constexpr const char* GuestAuthenticatorName = "guest";

    explicit LoginManager(platform::Root& root);
    ~LoginManager() override;
    void Init() override;

    /// Logs in as a guest, without asking the player anything.
    base::Task<std::string> Login();
    /// Ends the current session, then tries once to log in. Returns the player's id, or an empty
    /// string if the login failed and the listener has handled the error. Only one login may run at
    /// a time.
    base::Task<std::string> Login(std::shared_ptr<ILoginListener> listener);
    /// Renews the session after a long pause and lets every manager fetch its state again. Does
    /// nothing without a session.
    base::Task<> Relogin();
    /// Ends the session on this device. The server isn't told.
    base::Task<> Logout();
    /// Ends the session because of an error from which the game can't recover.
    base::Task<> OnFatalError(std::exception_ptr error);
    /// Publishes each end of a session, with the error that caused it, or null if the player logged
    /// out.
    base::Observable<std::exception_ptr> OnLogout() const { return _onLogout; }

    bool IsLoggedIn() const { return Session() != nullptr; }
    // These are empty without a session.
    std::string LocalPlayerID() const;
    std::string LocalAccountID() const;
    std::string SessionID() const;
    std::shared_ptr<const ServerInfoMessage> ServerInfo() const;
    std::string ServerDeployment() const;

    // These keep the values from the last login.
    std::string SelectedAuthName() const;
    base::UtcTime InstalledAt() const { return _installedAt; }
    int32_t LocalTimeOffset() const { return _localTimeOffset; }
    /// The key that encrypts the cached config data. If empty, the data isn't encrypted.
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

    /// Returns null if there is no authenticator with this name.
    std::shared_ptr<IAuthenticator> GetAuthenticator(const std::string& name) const;

    // Operations on the player's account. They don't affect the session.
    base::Task<std::vector<LinkedAccountInfo>> GetLinkedAccounts();
    base::Task<> LinkAccount(std::string authType, bool silent);
    base::Task<> UnlinkAccount(LinkedAccountInfo account);
    base::Task<std::vector<LegalDocument>> GetLegalDocuments();
    base::Task<> SetMarketingOptIn(bool optIn);
    base::Task<AccountDeletionStatus> RequestAccountDeletion();
    base::Task<> CancelAccountDeletion();
    base::Task<AccountDeletionStatus> GetAccountDeletionStatus();

    /// Adds the access token, after renewing it if it is about to expire. Rejects calls without a
    /// session and calls that were started in an earlier one.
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
    /// A login in progress. Whenever it waits for something, the player may log out in the
    /// meantime.
    struct Attempt {
        ListenerPtr Listener;
        int Logouts;  ///< number of logouts when the login started
    };

    /// Options for calls on which all further steps depend. Sets a deadline, because the server may
    /// stop responding.
    static CallOptions InTime();

    // The steps of a login.
    base::Task<std::string> RunLogin(ListenerPtr listener);
    /// Ends the previous session. Returns the number of logouts so far, including this one.
    base::Task<int> Cleanup();
    base::Task<LoginQueueInfo> LoginInit();
    base::Task<LoginTokenResponse> GetLoginToken(LoginQueueInfo queue, Attempt login);
    base::Task<LoginTokenResponse> LoginToken(TokenOptions options, Attempt login);
    /// Returns false if there was nothing to wait for.
    base::Task<bool> WaitQueue(base::UtcTime until, Attempt login);
    base::Task<Credential> Authenticate(std::string loginToken, Attempt login);
    base::Task<> Store(LoginResponse response, std::string authName, Attempt login);

    // Notify the other managers of a login, a relogin or a logout.
    void FireLoginData(AssetsPtr assets);
    base::Task<> FireLoginCallbacks(int logouts);
    base::Task<> NotifyLoggedOut(std::exception_ptr error);

    SessionPtr Session() const;
    /// Replaces the session with `next` if it is still `expected`. Otherwise returns false.
    bool ReplaceSession(const SessionPtr& expected, SessionPtr next);
    /// Ends the session, if there is one, and any login in progress. Returns the number of logouts
    /// so far.
    int EndSession();
    int Logouts() const { return _logouts; }
    /// Throws if there have been more than `logouts` logouts. This stops operations that were
    /// started before a logout.
    void ThrowIfLoggedOutSince(int logouts) const;
    void SetSelectedAuthName(std::string name);
    /// Returns false if the known id is at least as new.
    bool RaiseMinNotificationId(int64_t id);

    struct Renewed;
    /// Exchanges the session's refresh token for new tokens. `_lock` must be held.
    base::Task<Renewed> RefreshToken(SessionPtr session, bool fetchAssets);
    /// Like `RefreshToken`, for a call that is waiting. Fails with the error that the call should
    /// receive.
    base::Task<SessionPtr> RefreshForCall(SessionPtr session);
    void OnLoggedOutPush(const std::string& newSessionId);

    /// The server's time, or the device's if that isn't known. For log messages.
    base::UtcTime Now() const;

    const zek::services::login::game::v1::GameLoginServiceClient _client;
    const zek::services::login::game::v1::GameAccountServiceClient _accountClient;
    const std::shared_ptr<DeviceAuthenticator> _deviceAuthenticator;
    std::vector<std::shared_ptr<IAuthenticator>> _authenticators;

    /// Held while the session is checked for a call, renewed, or replaced by a login.
    base::AsyncSemaphore _lock;
    std::exception_ptr _renewalError;  ///< the last renewal's error; guarded by `_lock`
    std::atomic<int> _failedRenewals = 0;
    mutable std::mutex _responseLock;
    SessionPtr _response;           ///< null while logged out; replaced but never modified
    std::atomic<int> _logouts = 0;  ///< number of logouts so far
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
