#pragma once

#include <memory>
#include <string>

#include "base/Exception.h"
#include "base/Stopwatch.h"
#include "platform/login/DefaultLoginListener.h"

namespace ui {
struct ModalConfirmationScreenData;
}

namespace game {

/// The player wants to try again after a failed login. The inner error is the failure.
class LoginRetryRequestedException : public base::Exception {
public:
    using Base = base::Exception;
    explicit LoginRetryRequestedException(const std::exception_ptr& failure);
};

/// Shows the screens on which the player answers the questions of a login, and informs the game
/// about the result. One listener is used for all attempts of a login. Main thread only.
class TrovLoginListener : public platform::DefaultLoginListener {
public:
    /// With `skipLoginScreens`, the player sees only the queue and errors.
    TrovLoginListener(platform::Root& root, std::string defaultAuth, bool skipLoginScreens);

    base::Task<platform::SelectResult> SelectAuthenticator(
        std::vector<std::string> validAuthenticators,
        std::optional<platform::AuthError> previousError) override;
    base::Task<> OnWaitQueue(base::Ticks estimatedWait) override;
    base::Task<> OnDisplayNotices(std::vector<LegalNotice> notices) override;
    base::Task<std::optional<AgeGateOption>> OnNewDevice(
        std::vector<AgeGateOption> ageGateOptions, std::vector<LegalDocument> documents) override;
    void OnAgeGateResult(bool ageGatePassed, std::string country) override;
    /// Throws a `LoginRetryRequestedException` when the player wants to try again.
    base::Task<> OnLoginFailed(std::exception_ptr error) override;
    void OnLogin() override;

    /// Returns how long the screens have waited for the player.
    base::Ticks InteractionTime() const { return _interaction.Elapsed(); }

    /// Sets the authenticator that the next start uses without asking.
    static void SetNextAuthSelection(const std::string& authenticator);
    static void ClearNextAuthSelection();

private:
    template <class T>
    base::Task<T> RunInteractiveTask(const char* screen, base::Task<T> task);

    const std::string _defaultAuth;
    const bool _skipLoginScreens;
    base::Stopwatch _interaction;
    base::Subscription _playerName;
};

}  // namespace game
