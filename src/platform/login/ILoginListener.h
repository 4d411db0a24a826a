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
    /// The authenticator is to try without asking the player.
    bool Silent = false;
};

/// An authenticator that failed, and why.
struct AuthError {
    std::string AuthName;
    std::exception_ptr Error;
};

/// Answers what a login asks the player or the game. It is called from the login's own coroutine:
/// on the main thread when the login was started there. A failure of any answer ends the login.
class ILoginListener {
public:
    using LegalNotice = zek::assets::login::common::LegalNotice;
    using LegalDocument = zek::assets::login::common::LegalDocument;
    using AgeGateOption = zek::assets::login::common::AgeGateOption;

    virtual ~ILoginListener() = default;

    /// Asked again, with the error, after each authenticator that failed.
    virtual base::Task<SelectResult> SelectAuthenticator(
        std::vector<std::string> validAuthenticators, std::optional<AuthError> previousError) = 0;
    /// Ends when the wait is over.
    virtual base::Task<> OnWaitQueue(base::Ticks estimatedWait) = 0;
    virtual base::Task<> OnDisplayNotices(std::vector<LegalNotice> notices) = 0;
    /// The player's choice among the ages, which come in rising order, or none. By answering the
    /// player accepts the documents.
    virtual base::Task<std::optional<AgeGateOption>> OnNewDevice(
        std::vector<AgeGateOption> ageGateOptions, std::vector<LegalDocument> documents) = 0;
    /// Ends when the player has accepted the documents.
    virtual base::Task<> OnUpdatedTerms(std::vector<LegalDocument> documents) = 0;
    virtual void OnAgeGateResult(bool ageGatePassed, std::string country) = 0;

    /// The login fails as this does; when it ends well, the login ends without a player.
    virtual base::Task<> OnLoginFailed(std::exception_ptr error) = 0;
    virtual void OnLogin() = 0;
};

}  // namespace platform
