#pragma once

#include <optional>
#include <string>

#include "base/UtcTime.h"
#include "platform/core/Errors.h"
#include "platform/core/net/RetryCall.h"
#include "zek/assets/login/common/login_errors.fwd.h"

/// Errors that explain why a login or a call was refused.
namespace platform {

class LoginException_Maintenance : public ClosedException {
public:
    using Base = ClosedException;
    LoginException_Maintenance(const std::string& message, std::string localizedMessage)
        : ClosedException(message), LocalizedMessage(std::move(localizedMessage)) {}

    std::string LocalizedMessage;
};

class LoginException_InvalidLanguage : public CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

class LoginException_NotAvailableInStore : public CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

class LoginException_MinVersion : public CustomException {
public:
    using Base = CustomException;
    LoginException_MinVersion(const std::string& message,
                              const zek::assets::login::common::LoginErrorMinVersion& detail);

    /// Where the player can get the newer version.
    std::string StoreURL;
};

class LoginException_Queued : public CustomException {
public:
    using Base = CustomException;
    LoginException_Queued(const std::string& message,
                          const zek::assets::login::common::LoginErrorQueued& detail);

    /// When the player can log in, by the server's clock. In the distant past if the server named
    /// no time.
    base::UtcTime EstimatedLoginTime;
};

class LoginException_Banned : public CustomException {
public:
    using Base = CustomException;
    LoginException_Banned(const std::string& message,
                          const zek::assets::login::common::LoginErrorBanned& detail);

    std::string LocalizedMessage;
    std::optional<base::UtcTime> BannedUntil;
};

/// The sign-in to be linked belongs to another account.
class LoginException_AlreadyLinked : public CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

/// An authenticator returned no credential.
class LoginException_AuthFailed : public CustomException {
public:
    using Base = CustomException;
    explicit LoginException_AuthFailed(const std::string& authType)
        : CustomException("failed to login using " + authType + ", empty token") {}
};

/// There is no session, or it has just ended.
class LoginException_LoggedOut : public CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

/// A call that wasn't sent because the session couldn't be renewed.
class RenewalException : public UnsentException {
public:
    using Base = UnsentException;
    explicit RenewalException(std::exception_ptr reason);

    std::exception_ptr Reason;
};

/// Returns true if the server didn't respond or is closed for maintenance, so that a retry may
/// succeed later.
bool IsTransient(const std::exception_ptr& error);

}  // namespace platform
