#pragma once

#include <memory>

#include "platform/core/Logger.h"
#include "platform/login/ILoginListener.h"

namespace platform {

class Root;

/// Logs in without asking the player: accepts every document, chooses the greatest age and always
/// selects the same authenticator, which therefore must not fail. If the login fails, its error is
/// passed on to the caller.
class DefaultLoginListener : public ILoginListener {
public:
    DefaultLoginListener(platform::Root& root, std::string defaultAuth);

    base::Task<SelectResult> SelectAuthenticator(std::vector<std::string> validAuthenticators,
                                                 std::optional<AuthError> previousError) override;
    base::Task<> OnWaitQueue(base::Ticks estimatedWait) override;
    base::Task<> OnDisplayNotices(std::vector<LegalNotice> notices) override;
    base::Task<std::optional<AgeGateOption>> OnNewDevice(
        std::vector<AgeGateOption> ageGateOptions, std::vector<LegalDocument> documents) override;
    base::Task<> OnUpdatedTerms(std::vector<LegalDocument> documents) override;
    void OnAgeGateResult(bool ageGatePassed, std::string country) override;
    base::Task<> OnLoginFailed(std::exception_ptr error) override;
    void OnLogin() override;

protected:
    platform::Logger& Logger() const { return *_logger; }
    platform::Root& Root() const { return _root; }

private:
    const std::string _defaultAuth;
    platform::Root& _root;
    const std::shared_ptr<platform::Logger> _logger;
};

}  // namespace platform
