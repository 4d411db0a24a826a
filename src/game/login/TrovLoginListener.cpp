/*
 * Puts the questions of a login to the player and reports the outcome to the rest of the game. A
 * question becomes a screen or dialog whose data hold the completion source of a task, and the
 * login's coroutine is suspended until a button completes it. The waits for the start screen, the
 * notices and the age screen are timed; those for the queue and for error dialogs are not. A
 * failed login repeats its error dialog until the player wants a retry, which leaves as an
 * exception. A successful one stores its authenticator in the preferences, where the next
 * selection looks before it asks.
 */
#include "game/login/TrovLoginListener.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/LocalTime.h"
#include "base/MainThread.h"
#include "base/Unhandled.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "engine/services/CrashReporter.h"
#include "game/client/Advertising.h"
#include "game/diagnostics/CrashReportKeys.h"
#include "game/login/LoginStrings.h"
#include "game/login/NativeAgeRange.h"
#include "game/operators/ErrorOperator.h"
#include "game/util/Screens.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Keychain.h"
#include "platform/core/Root.h"
#include "platform/login/LoginErrors.h"
#include "platform/login/LoginManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "screens/boot/LoginScreenData.h"
#include "ui/core/messages/PushNotificationMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/RefusalNotice.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "zek/assets/profile/common/playerprofile.pb.h"

namespace game {

using namespace std::chrono_literals;
using platform::LogLevel;
namespace Preferences = engine::Preferences;

namespace {

constexpr const char* PREVIOUS_AUTH_PREFS_KEY = "PREV_AUTH_SELECTION";

void Quit() { engine::World::Current().Quit(); }

void SetPlayerNameCrashKey(const platform::PlayerProfileManager::ProfilePtr& profile) {
    const auto& details = profile->details().fields();
    const auto name = details.find("displayName");
    // A profile without the field leaves the crash key as it was.
    if (name == details.end()) return;
    engine::CrashReporter::Current().SetCustomKey(CrashReportKeys::PlayerName,
                                                  name->second.string_value());
}

// For each question, only the screen's data own the pending answer, so the wait ends if the screen
// is destroyed.

/// Keeps the screen open when the player presses the back button or taps beside it.
void KeepOpen(ui::ScreenData& data) {
    data.ClickBlockerToDismiss = false;
    data.OnBackOverride = [] {};
}

/// Creates a dialog that can only be closed with its buttons.
std::shared_ptr<ui::ModalConfirmationScreenData> NewQuestion() {
    auto data = std::make_shared<ui::ModalConfirmationScreenData>();
    // One dialog can directly follow another of the same screen name, as when the start over
    // question comes after the error that offered it, so duplicates must not be ignored.
    data->IncludeCancelButton = data->IncludeCloseButton = data->IgnoreDuplicates = false;
    KeepOpen(*data);
    return data;
}

/// Asks for confirmation before the player's account is abandoned.
void AskToStartOver(const platform::DamagedKeychainException& damaged,
                    const base::TaskCompletionSource<>& retry) {
    using namespace LoginErrorStrings;
    const auto data = NewQuestion();
    data->Title = StartOverTitle;
    data->Description = StartOverDescription;
    data->ConfirmButtonText = StartOverButton;
    // Cancel has no handler here and so doesn't complete `retry`. Once the dialog is gone the wait
    // ends without a retry, and `OnLoginFailed` shows the original error again.
    data->IncludeCancelButton = true;
    // `damaged` may be gone when the button is pressed, so the handler keeps its own copy of
    // `SetAside`. The copied `retry` completes the same task that `AskForRetry` has returned.
    data->OnConfirmClicked = [setAside = damaged.SetAside, retry] {
        // If this fails, the next login attempt shows the question again.
        base::FireAndForget(
            setAside(), [](const auto& error) { engine::Log::Exception(error); },
            [retry] { retry.TrySetResult(); });
    };
    Screens().ShowOverlay("ModalConfirmation", data);
}

/// Shows a login error to the player. The task succeeds if the player wants to try again.
base::Task<> AskForRetry(const std::exception_ptr& error) {
    using namespace LoginErrorStrings;
    const base::TaskCompletionSource<> retry;
    const auto data = NewQuestion();
    // Fills in the texts and the confirm button. With a null `action` the button completes the
    // task, which means a retry. With an action it only runs that action, so the task stays open
    // until the dialog is destroyed.
    const auto say = [&](const ui::Text& title, std::string description, const ui::Text& button,
                         std::function<void()> action) {
        data->Title = title;
        data->Description = std::move(description);
        data->ConfirmButtonText = button;
        data->OnConfirmClicked = [retry, action = std::move(action)] {
            if (action) {
                action();
            } else {
                retry.TrySetResult();
            }
        };
    };
    // Rethrowing lets the type of the error select the dialog. All handlers work on the same
    // `data`, which is shown once after them.
    try {
        std::rethrow_exception(error);
    } catch (const platform::LoginException_Maintenance& maintenance) {
        say(ui::RefusalStrings::MaintenanceTitle, maintenance.LocalizedMessage, RetryButton,
            nullptr);
        data->ButtonCountdown = 10;
    } catch (const platform::LoginException_NotAvailableInStore&) {
        say(RegionTitle, RegionDescription, CloseAppButton, Quit);
    } catch (const platform::LoginException_MinVersion& version) {
        // The URL is copied into the action, because the exception may no longer exist when the
        // button is pressed.
        say(ui::RefusalStrings::VersionTitle, ui::RefusalStrings::VersionDescription,
            UpdateAppButton, [url = version.StoreURL] { engine::Device::Current().OpenUrl(url); });
        // The confirm button leads to the store here, so quitting moves to the cancel button.
        data->IncludeCancelButton = true;
        data->CancelButtonText = CloseButton;
        data->OnCancelClicked = Quit;
    } catch (const platform::LoginException_Banned& banned) {
        std::string description = banned.LocalizedMessage;
        // A ban without an end shows just the message. Otherwise a second line gives the end in
        // local time, formatted for the device's culture: "M" becomes "M", a line break, the word
        // for "until" and the time.
        if (banned.BannedUntil) {
            description = base::CompositeFormat(base::Culture::Device(), "{0}\n{1} {2:g}",
                                                description, std::string(ui::BootStrings::Until),
                                                base::ToLocalTime(*banned.BannedUntil));
        }
        say(BannedTitle, description, CloseAppButton, Quit);
    } catch (const platform::LoginException_LoggedOut&) {
        using namespace ui::ErrorStrings;
        say(LoggedOutTitle, LoggedOutDescription, LoggedOutLogin, nullptr);
    } catch (const platform::FullKeychainException&) {
        say(NoRoomTitle, NoRoomDescription, RetryButton, nullptr);
    } catch (const platform::KeychainException& keychain) {
        say(KeychainTitle, KeychainDescription, RetryButton, nullptr);
        // Damage is a special case of a keychain error. It keeps the text and the retry button and
        // only gains a second button.
        const auto* const damaged =
            dynamic_cast<const platform::DamagedKeychainException*>(&keychain);
        if (damaged) {
            data->IncludeCancelButton = true;
            data->CancelButtonText = StartOverButton;
            // The button passes `retry` on to a second dialog instead of completing it, so an
            // account is set aside only after two clicks. `damaged` is captured by value because
            // the click comes after this handler has ended.
            data->OnCancelClicked = [damaged = *damaged, retry] { AskToStartOver(damaged, retry); };
        }
    } catch (...) {
        // Every error without a handler above gets the general text and can be retried.
        say(ServerTitle, ServerDescription, RetryButton, nullptr);
    }
    Screens().ShowOverlay("ModalConfirmation", data);
    return retry.Task();
}

// The task returns the name that the screen passes to its callback. A second press has no effect,
// because `TrySetResult` accepts a task that is already complete.
base::Task<std::string> AskForAuthenticator(const std::vector<std::string>& names) {
    const base::TaskCompletionSource<std::string> choice;
    const auto data = std::make_shared<ui::StartScreenData>();
    data->Available = names;
    data->ButtonCallback = [choice](const std::string& name) { choice.TrySetResult(name); };
    KeepOpen(*data);
    Screens().ShowScreen("StartScreen", data);
    return choice.Task();
}

// The task ends when the last notice has been acknowledged. `notices` must not be empty, since
// without a screen no callback could set the result.
base::Task<> ShowNotices(const std::vector<platform::ILoginListener::LegalNotice>& notices) {
    const base::TaskCompletionSource<> allSeen;
    // The callbacks of all screens share this counter, which has to outlive the function. Three
    // notices count it down from 3 to 0, and the callback that reaches 0 completes the task.
    const auto unseen = std::make_shared<size_t>(notices.size());
    for (size_t i = 0; i < notices.size(); ++i) {
        const auto data = std::make_shared<ui::ServerNoticeData>(notices[i], [allSeen, unseen] {
            if (--*unseen == 0) allSeen.SetResult();
        });
        using Priority = ui::ScreenData::PriorityType;
        // Three notices get Immediate, Queue and Queue, so one is shown at once and the others
        // wait for their turn.
        data->priority = i == 0 ? Priority::Immediate : Priority::Queue;
        data->IgnoreDuplicates = false;
        Screens().ShowScreen("ServerNotice", data);
    }
    return allSeen.Task();
}

// The completion source is a member of the screen's data here, so the screen answers by itself and
// no callback is set. `ages` has default values if the platform gave no age range.
base::Task<std::optional<platform::ILoginListener::AgeGateOption>> AskForAge(
    std::vector<platform::ILoginListener::AgeGateOption> options,
    std::vector<platform::ILoginListener::LegalDocument> documents, const AgeGateResolution& ages) {
    const auto data = std::make_shared<ui::AgeVerificationScreenData>();
    data->AgeGateOptions = std::move(options);
    data->LegalDocuments = std::move(documents);
    data->NativeMinimumAge = ages.MinimumAge;
    data->NativeMaximumAge = ages.MaximumAge;
    KeepOpen(*data);
    Screens().ShowScreen("AgeVerificationScreen", data);
    return data->AgeGateOptionCompletion.Task();
}

}  // namespace

LoginRetryRequestedException::LoginRetryRequestedException(const std::exception_ptr& failure)
    : Exception("login retry requested: " + base::MessageOf(failure), failure) {}

// The base class is initialized first and gets `defaultAuth` while it still has its value; only
// then is the string moved into the member.
TrovLoginListener::TrovLoginListener(platform::Root& root, std::string defaultAuth,
                                     bool skipLoginScreens)
    : DefaultLoginListener(root, defaultAuth),
      _defaultAuth(std::move(defaultAuth)),
      _skipLoginScreens(skipLoginScreens) {}

/// Waits for the player's answer and adds the time to `InteractionTime`.
template <class T>
base::Task<T> TrovLoginListener::RunInteractiveTask(const char* screen, base::Task<T> task) {
    // `screen` is used again after the wait but kept only as a pointer, so callers must pass a
    // string that lives long enough, such as a literal.
    Logger().Logf(LogLevel::Info,
                  "Started interaction stopwatch for load time; name = login; screen = {0}",
                  screen);
    // The stopwatch isn't reset between questions or attempts: one second on the age screen and
    // one on the start screen add up to two.
    _interaction.Start();
    // Waits for the end without throwing, so that the stopwatch is also stopped if the task fails.
    // The second await below then returns the result or throws the error.
    co_await task.Ended();
    _interaction.Stop();
    Logger().Logf(LogLevel::Info,
                  "Stopped interaction stopwatch for load time; name = login; screen = {0}; "
                  "elapsed time = {1}",
                  screen, _interaction.Elapsed());
    co_return co_await task;
}

base::Task<platform::SelectResult> TrovLoginListener::SelectAuthenticator(
    std::vector<std::string> validAuthenticators,
    std::optional<platform::AuthError> previousError) {
    // The default comes before the remembered authenticator and isn't looked up in the valid ones.
    // If it is empty, the remembered one is tried even without login screens.
    if (_skipLoginScreens && !_defaultAuth.empty()) {
        co_return platform::SelectResult{_defaultAuth};
    }
    const std::string previous = Preferences::GetString(PREVIOUS_AUTH_PREFS_KEY);
    // After an error the remembered authenticator is passed over, as it would otherwise be chosen
    // again without asking. It also has to be among those that are valid now.
    if (!previousError &&
        std::ranges::find(validAuthenticators, previous) != validAuthenticators.end()) {
        co_return platform::SelectResult{previous, true};
    }
    const auto choice = AskForAuthenticator(validAuthenticators);
    // The start screen has been requested by now, so an error dialog lies above it and the player
    // returns to the choice after closing it.
    if (previousError) (void)ErrorOperator::Instance().Process(previousError->Error);
    co_return platform::SelectResult{co_await RunInteractiveTask("StartScreen", choice)};
}

base::Task<> TrovLoginListener::OnWaitQueue(base::Ticks estimatedWait) {
    const auto data = std::make_shared<ui::LogInQueueData>(estimatedWait);
    KeepOpen(*data);
    Screens().ShowOverlay("LogInQueueScreen", data);
    // The base class does the waiting; the overlay is only there to be looked at and is closed by
    // this method, not by the player.
    co_await DefaultLoginListener::OnWaitQueue(estimatedWait);
    Screens().CloseOverlay("LogInQueueScreen");
}

base::Task<> TrovLoginListener::OnDisplayNotices(std::vector<LegalNotice> notices) {
    if (_skipLoginScreens) co_return;
    // A notice counts as acknowledged if its key exists, whatever the value. With ids a, b and c
    // and a key for b, the player sees a and c.
    std::erase_if(notices, [](const LegalNotice& notice) {
        return Preferences::HasKey(ui::ServerNoticeData::AcknowledgedKey(notice.id()));
    });
    if (!notices.empty()) co_await RunInteractiveTask("ServerNotice", ShowNotices(notices));
}

base::Task<std::optional<platform::ILoginListener::AgeGateOption>> TrovLoginListener::OnNewDevice(
    std::vector<AgeGateOption> ageGateOptions, std::vector<LegalDocument> documents) {
    Logger().Logf(LogLevel::Info,
                  "OnNewDevice: age gate starting with {0} age option(s), skipLoginScreens={1}.",
                  ageGateOptions.size(), _skipLoginScreens);
    std::optional<AgeGateOption> chosen;
    if (_skipLoginScreens) {
        chosen = co_await DefaultLoginListener::OnNewDevice(ageGateOptions, documents);
    } else {
        // This comes before the stopwatch is started, so the time that the request takes doesn't
        // count as interaction.
        const auto range = co_await NativeAgeRange::RequestAsync();
        // Must be resolved before the options are moved into `AskForAge` below.
        const AgeGateResolution ages =
            range ? AgeGateResolver::Resolve(*range, ageGateOptions) : AgeGateResolution();
        chosen = co_await RunInteractiveTask(
            "AgeVerificationScreen",
            AskForAge(std::move(ageGateOptions), std::move(documents), ages));
    }
    // If the player ends the age screen without an option, the age isn't set at all. Without login
    // screens it is set in any case, to 0 if the base class chose nothing.
    if (chosen || _skipLoginScreens) Advertising::SetAge(chosen ? chosen->age() : 0);
    co_return chosen;
}

void TrovLoginListener::OnAgeGateResult(bool ageGatePassed, std::string country) {
    Logger().Logf(LogLevel::Info, "AGE GATE RESULT: {0}, {1}", ageGatePassed, country);
    auto& store = ui::GameUIManager::Instance().Store;
    store.Dispatch(ui::SetAgeGatePassed(ageGatePassed));
    store.Dispatch(ui::SetCountry(std::move(country)));
}

base::Task<> TrovLoginListener::OnLoginFailed(std::exception_ptr error) {
    // The login may have failed on another thread, but the dialogs need the main thread.
    co_await base::SwitchToMainThread();
    Logger().Logf(LogLevel::Error, "OnLoginFailed: {0}", error);
    // The method never returns normally: the loop ends only with a retry, and then it throws. Each
    // pass builds a new dialog from the same error.
    for (bool wantsRetry = false; !wantsRetry;) {
        const auto retry = AskForRetry(error);
        co_await retry.Ended();
        // Without a retry, show the error again, for example when the player returns from the app's
        // store page.
        wantsRetry = !retry.Error();
        // Separates a dialog that was closed without an answer from the next one. The pause also
        // applies to a retry, which therefore starts 100 ms after the click at the earliest.
        co_await base::Delay(100ms);
    }
    Logger().Log(LogLevel::Info, "Retrying login");
    throw LoginRetryRequestedException(error);
}

void TrovLoginListener::OnLogin() {
    auto& login = Root().MustGetManagerOfType<platform::LoginManager>();
    const std::string player = login.LocalPlayerID();
    Advertising::OnLoggedIn(player);
    engine::CrashReporter::Current().SetUserId(player);
    // The subscription is kept in a member because a profile can arrive after this method has
    // returned. Null profiles are filtered out, as the handler dereferences its argument without a
    // check.
    _playerName = Root()
                      .MustGetManagerOfType<platform::PlayerProfileManager>()
                      .LocalPlayer()
                      .WhereNotNull()
                      .Subscribe(SetPlayerNameCrashKey);
    // Remembers the authenticator that was really used, which may differ from the default.
    SetNextAuthSelection(login.SelectedAuthName());
    ui::GameUIManager::SendUIMessage(ui::TrovRequestDeviceToken());
    auto& store = ui::GameUIManager::Instance().Store;
    store.Dispatch(
        ui::SetLoginTime(Root().MustGetManagerOfType<platform::ClockManager>().ServerNow()));
    store.Dispatch(ui::SetServerInfo(login.ServerInfo()));
}

void TrovLoginListener::SetNextAuthSelection(const std::string& authenticator) {
    // Saved at once, so the choice doesn't depend on a later save.
    Preferences::SetString(PREVIOUS_AUTH_PREFS_KEY, authenticator);
    Preferences::Save();
}

void TrovLoginListener::ClearNextAuthSelection() {
    // Without the key no authenticator matches, so the next selection shows the start screen,
    // unless login screens are skipped and there is a default.
    Preferences::DeleteKey(PREVIOUS_AUTH_PREFS_KEY);
    Preferences::Save();
}

}  // namespace game
