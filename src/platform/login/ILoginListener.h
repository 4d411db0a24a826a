#pragma once

#include <exception>
#include <optional>
#include <string>
#include <vector>

#include "base/Task.h"
#include "base/UtcTime.h"
#include "zek/assets/login/common/login.fwd.h"

namespace platform {

struct SelectResult {
    std::string Name;
    /// The authenticator must not prompt the player.
    bool Silent = false;
};

/// An authenticator that failed, with its error.
struct AuthError {
    std::string AuthName;
    std::exception_ptr Error;
};

/// Answers the questions that a login has for the player or the game. Called from the login's
/// coroutine, which runs on the main thread if the login was started there. The login fails if any
/// answer fails.
class ILoginListener {
public:
    using LegalNotice = zek::assets::login::common::LegalNotice;
    using LegalDocument = zek::assets::login::common::LegalDocument;
    using AgeGateOption = zek::assets::login::common::AgeGateOption;

    virtual ~ILoginListener() = default;

    /// Called again, with the error, after each failure of an authenticator.
    virtual base::Task<SelectResult> SelectAuthenticator(
        std::vector<std::string> validAuthenticators, std::optional<AuthError> previousError) = 0;
    /// Must complete when the wait is over.
    virtual base::Task<> OnWaitQueue(base::Ticks estimatedWait) = 0;
    virtual base::Task<> OnDisplayNotices(std::vector<LegalNotice> notices) = 0;
    /// Returns the age that the player has chosen, or nullopt. The options are in ascending order.
    /// By answering, the player accepts the documents.
    virtual base::Task<std::optional<AgeGateOption>> OnNewDevice(
        std::vector<AgeGateOption> ageGateOptions, std::vector<LegalDocument> documents) = 0;
    /// Must complete when the player has accepted the documents.
    virtual base::Task<> OnUpdatedTerms(std::vector<LegalDocument> documents) = 0;
    virtual void OnAgeGateResult(bool ageGatePassed, std::string country) = 0;

    /// If this fails, the login fails with the same error. Otherwise the login ends without a
    /// player.
    virtual base::Task<> OnLoginFailed(std::exception_ptr error) = 0;
    virtual void OnLogin() = 0;
};

}  // namespace platform
