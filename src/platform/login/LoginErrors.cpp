/*
 * Turns the error details that the server sends into exceptions that hold their own copies of the
 * data, and tells errors worth a retry from final ones.
 */
#include "platform/login/LoginErrors.h"

#include "base/Unhandled.h"
#include "zek/assets/login/common/login_errors.pb.h"

namespace platform {

using zek::assets::login::common::LoginErrorBanned;
using zek::assets::login::common::LoginErrorMinVersion;
using zek::assets::login::common::LoginErrorQueued;

LoginException_MinVersion::LoginException_MinVersion(const std::string& message,
                                                     const LoginErrorMinVersion& detail)
    : CustomException(message), StoreURL(detail.store_url()) {}

LoginException_Queued::LoginException_Queued(const std::string& message,
                                             const LoginErrorQueued& detail)
    : CustomException(message), EstimatedLoginTime(base::ToUtcTime(detail.estimated_time())) {}

LoginException_Banned::LoginException_Banned(const std::string& message,
                                             const LoginErrorBanned& detail)
    : CustomException(message), LocalizedMessage(detail.message()) {
    // Without an end, BannedUntil stays empty; converting the missing field would give a time long
    // past.
    if (detail.has_until()) BannedUntil = base::ToUtcTime(detail.until());
}

// The base is initialized before the member, so the message is read before reason is moved away.
RenewalException::RenewalException(std::exception_ptr reason)
    : UnsentException(grpc::UNAVAILABLE,
                      "failed to refresh access token: " + base::MessageOf(reason)),
      Reason(std::move(reason)) {}

bool IsTransient(const std::exception_ptr& error) {
    try {
        // Rethrowing lets the handlers sort the error by type. It must not be null, for which
        // rethrowing is undefined.
        std::rethrow_exception(error);
    } catch (const RpcException& e) {
        return RetryCall::CanRetry(e.Code());
    } catch (const LoginException_Maintenance&) {
        return true;
    } catch (...) {
        return false;
    }
}

}  // namespace platform
