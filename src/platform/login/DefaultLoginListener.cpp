/*
 * Takes a login through its steps without asking a player. It names a fixed authenticator, waits
 * as long as the queue is estimated to take, picks the highest age and passes over notices and
 * terms. A failure is logged and handed back to the caller.
 */
#include "platform/login/DefaultLoginListener.h"

#include <algorithm>

#include "base/Clock.h"
#include "platform/core/Root.h"
#include "zek/assets/login/common/login.pb.h"

namespace platform {

// The listener keeps a reference to `root`, which must outlive it.
DefaultLoginListener::DefaultLoginListener(platform::Root& root, std::string defaultAuth)
    : _defaultAuth(std::move(defaultAuth)),
      _root(root),
      _logger(root.LoggerFactory().CreateLogger("defaultloginlistener")) {}

base::Task<SelectResult> DefaultLoginListener::SelectAuthenticator(std::vector<std::string>,
                                                                   std::optional<AuthError>) {
    // The offered authenticators and the previous error are ignored, so a repeated call gives the
    // same answer.
    co_return SelectResult{_defaultAuth};
}

base::Task<> DefaultLoginListener::OnWaitQueue(base::Ticks estimatedWait) {
    _logger->Logf(LogLevel::Info, "OnWaitQueue {0}", estimatedWait);
    return base::Delay(estimatedWait);
}

base::Task<> DefaultLoginListener::OnDisplayNotices(std::vector<LegalNotice>) { co_return; }

base::Task<std::optional<ILoginListener::AgeGateOption>> DefaultLoginListener::OnNewDevice(
    std::vector<AgeGateOption> ageGateOptions, std::vector<LegalDocument>) {
    const auto oldest = std::ranges::max_element(ageGateOptions, {}, &AgeGateOption::age);
    // An empty list has no maximum, so there is no choice to return. Of several options with the
    // highest age, the first is taken.
    if (oldest == ageGateOptions.end()) co_return std::nullopt;
    co_return *oldest;
}

base::Task<> DefaultLoginListener::OnUpdatedTerms(std::vector<LegalDocument>) { co_return; }

void DefaultLoginListener::OnAgeGateResult(bool, std::string) {}

base::Task<> DefaultLoginListener::OnLoginFailed(std::exception_ptr error) {
    _logger->Logf(LogLevel::Error, "Login failed: {0}", error);
    // The returned task fails with the same error, so whoever awaits it sees the failure too.
    return base::Task<>::FromError(error);
}

void DefaultLoginListener::OnLogin() { _logger->Logf(LogLevel::Info, "Login successful"); }

}  // namespace platform
