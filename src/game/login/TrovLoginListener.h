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

/// The player wants another attempt after the failure that is the inner error.
class LoginRetryRequestedException : public base::Exception {
public:
    using Base = base::Exception;
    explicit LoginRetryRequestedException(const std::exception_ptr& failure);
};

/// Lets the player answer what a login asks, on screens of its own, and tells the game how it went.
/// One listener serves all attempts of a login. Main thread.
class TrovLoginListener : public platform::DefaultLoginListener {
public:
    /// Without the screens the player is only shown the queue and failures.
    TrovLoginListener(platform::Root& root, std::string defaultAuth, bool skipLoginScreens);

    base::Task<platform::SelectResult> SelectAuthenticator(
        std::vector<std::string> validAuthenticators,
        std::optional<platform::AuthError> previousError) override;
    base::Task<> OnWaitQueue(base::Ticks estimatedWait) override;
    base::Task<> OnDisplayNotices(std::vector<LegalNotice> notices) override;
    base::Task<std::optional<AgeGateOption>> OnNewDevice(
        std::vector<AgeGateOption> ageGateOptions, std::vector<LegalDocument> documents) override;
    void OnAgeGateResult(bool ageGatePassed, std::string country) override;
    /// Ends with a `LoginRetryRequestedException` once the player wants that.
    base::Task<> OnLoginFailed(std::exception_ptr error) override;
    void OnLogin() override;

    /// How long the screens have waited for the player.
    base::Ticks InteractionTime() const { return _interaction.Elapsed(); }

    /// The next start logs in this way without asking.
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
