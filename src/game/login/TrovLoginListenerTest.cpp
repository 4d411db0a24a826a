/*
 * Runs logins against a local server and plays the part of the player. A loop runs the application
 * one step at a time, moves a test clock forward and answers the topmost screen through its data.
 * Each answer leaves a short text, so an expected string reads as the sequence of screens that the
 * player saw. The server fails once for each prepared error before it accepts a login. Some tests
 * call the listener directly instead, to look at one question, a dialog that is closed or the back
 * button.
 */
#include "game/login/TrovLoginListener.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "base/Files.h"
#include "base/TestFolder.h"
#include "base/Text.h"
#include "engine/device/Preferences.h"
#include "game/handlers/HandlerFamilies.h"
#include "localserver/LoginService.h"
#include "localserver/Server.h"
#include "platform/core/ClockManager.h"
#include "platform/core/FileKeychain.h"
#include "platform/core/Root.h"
#include "platform/localization/ClientStringsManager.h"
#include "platform/login/LoginErrors.h"
#include "platform/login/LoginManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "screens/ScreensTesting.h"
#include "screens/boot/LoginScreenData.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "zek/assets/client_strings/common/client_strings.pb.h"
#include "zek/assets/login/common/login_errors.pb.h"
#include "zek/services/login/game/v1/login.methods.h"

namespace game {
namespace {

using namespace std::chrono_literals;
using namespace zek::assets::login::common;
using namespace zek::services::login::game::v1;

/// Replaces all screens. The test answers through their data.
struct AnyScreen : ui::Screen<ui::ScreenData> {};

// The keys must match the names under which the listener opens its screens, for example
// "StartScreen.xml" for "StartScreen".
std::map<std::string, std::string> Documents() {
    std::map<std::string, std::string> documents;
    for (const std::string id : {"StartScreen", "ServerNotice", "LogInQueueScreen",
                                 "AgeVerificationScreen", "ModalConfirmation"}) {
        documents[id + ".xml"] = "<ui:Document><AnyScreen/></ui:Document>";
    }
    return documents;
}

class TrovLoginListenerTest : public testing::Test {
protected:
    TrovLoginListenerTest() {
        UseHandlerFamilies();
        // Stored preferences decide which screens appear, so a remembered authenticator or an
        // acknowledged notice from another test would change the results.
        engine::Preferences::DeleteAll();
        Test.Interface.Documents().Registry().Add<AnyScreen>();
        Screens = &Test.AddScreens();

        Server.Add<localserver::LoginService>();
        // Each call takes one error from the end of `Failures`; when none is left, the login gets
        // `Init`.
        Server.Handle(GameLoginServiceMethods::LoginInit,
                      [this](const LoginInitRequest&, localserver::Call&) {
                          if (!Failures.empty()) {
                              const localserver::Error failure = Failures.back();
                              Failures.pop_back();
                              throw failure;
                          }
                          return Init;
                      });
        platform::Config config;
        config.URL = Server.Url();
        config.Cert = Server.Authority();
        config.ManagerTypes = {platform::CreateManager<platform::ClockManager>,
                               platform::CreateManager<platform::LoginManager>,
                               platform::CreateManager<platform::NotificationsManager>,
                               platform::CreateManager<platform::PlayerProfileManager>};
        Root = platform::Root::Create(config);
    }
    ~TrovLoginListenerTest() override {
        // The shutdown is waited for while the UI manager still exists, because the login code
        // uses its store.
        Root->Shutdown().Get();
        ui::GameUIManager::Destroy();
        engine::Preferences::DeleteAll();
    }

    /// Answers the topmost screen or overlay and returns a description of it.
    std::string Answer() {
        // Overlays lie above the screens, so they are answered first. This is why an error dialog
        // is described before the start screen below it.
        const auto overlay = Screens->TopOfOverlayStack();
        const auto top = overlay ? overlay : Screens->TopOfScreenStack();
        // A screen may stay on the stack for some steps after its answer, as the queue does until
        // the listener closes it, and must not be answered twice. `Answered` shares ownership of
        // the data, so a new screen's data can't have the same address.
        if (!top || top->Data == Answered) return "";
        Answered = top->Data;
        if (const auto modal =
                std::dynamic_pointer_cast<ui::ModalConfirmationScreenData>(top->Data)) {
            // Cancel is chosen only where the dialog has a handler for it. The start over question
            // has none, so it is confirmed even if `StartsOver` is set.
            const bool startsOver = StartsOver && modal->OnCancelClicked;
            // The overlay is closed before the handler runs, because the handler can open another
            // dialog under the same name, which would then be the one that is closed.
            Screens->CloseOverlay(top->Id);
            startsOver ? modal->OnCancelClicked() : modal->OnConfirmClicked();
            return modal->Title + ": " +
                   (startsOver ? modal->CancelButtonText : modal->ConfirmButtonText);
        }
        if (const auto queue = std::dynamic_pointer_cast<ui::LogInQueueData>(top->Data)) {
            // Moving the clock by the whole remaining time ends the wait in the listener, which
            // then closes the overlay itself. A wait of 5 s gives "queue 5".
            const auto remaining = queue->TimeRemaining;
            Clock.Advance(remaining);
            return base::CompositeFormat("queue {0}", remaining / 1s);
        }
        // The player takes one second for each of the screens below. Dialogs and the queue have
        // returned above, so they don't get this second.
        Clock.Advance(1s);
        if (const auto age = std::dynamic_pointer_cast<ui::AgeVerificationScreenData>(top->Data)) {
            // Takes the last option, so a test must provide at least one.
            age->AgeGateOptionCompletion.TrySetResult(age->AgeGateOptions.back());
            Screens->CloseScreen(top->Data);
            return "age";
        }
        if (const auto start = std::dynamic_pointer_cast<ui::StartScreenData>(top->Data)) {
            start->ButtonCallback("guest");
            Screens->CloseScreen(top->Data);
            return "start";
        }
        // Only notices are left here, as the listener opens no other kind of screen.
        const auto notice = std::dynamic_pointer_cast<ui::ServerNoticeData>(top->Data);
        notice->ButtonCallback();
        Screens->CloseScreen(top->Data);
        return notice->Notice.id();
    }

    /// Runs until the task has ended, and returns descriptions of the screens that the player saw.
    std::string Play(const base::AnyTask& task) {
        std::vector<std::string> seen;
        // Each step takes 10 ms of test time, so the listener's delays pass without real waiting.
        // The loop ends only with the task, so a screen that the task waits for needs a branch in
        // `Answer`.
        while (!task.IsDone()) {
            Test.Application.Run(1);
            Clock.Advance(10ms);
            if (const std::string text = Answer(); !text.empty()) seen.push_back(text);
        }
        return base::Join(seen, ", ");
    }

    /// Logs in like the game, including all retries.
    std::string LogIn(bool skipScreens = false, const char* authenticator = "guest") {
        // All attempts share one listener, so its interaction time covers the whole login and not
        // just the last attempt.
        const auto listener =
            std::make_shared<TrovLoginListener>(*Root, authenticator, skipScreens);
        auto& manager = Root->MustGetManagerOfType<platform::LoginManager>();
        std::string seen;
        while (true) {
            const auto login = manager.Login(listener);
            seen += Play(login);
            Interaction = listener->InteractionTime();
            try {
                // Throws the error of the attempt. Only a retry request leads to another one, and
                // adds "; " to the text; other errors leave this function and fail the test.
                login.Get();
                return seen;
            } catch (const LoginRetryRequestedException&) {
                seen += "; ";
            }
        }
    }

    // Declared first, so the clock is there before the other members are created and until they
    // are destroyed.
    base::TestClock Clock;
    ui::TestInterface Test{Documents()};
    // Set in the constructor; the fixture doesn't delete it.
    ui::ScreenManager* Screens;
    localserver::Server Server;
    // The response to a login that isn't made to fail. Tests change it between logins.
    LoginInitResponse Init;
    std::vector<localserver::Error> Failures;  ///< the last one is returned first
    std::shared_ptr<platform::Root> Root;
    ui::ScreenDataPtr Answered;
    bool StartsOver = false;  ///< whether the player starts over when that is offered
    base::Ticks Interaction{0};
};

TEST_F(TrovLoginListenerTest, AsksThePlayerAndRemembersTheLoginMethod) {
    LoginErrorMaintenance maintenance;
    // The list is used from its end, so the language error comes first. The listener has no dialog
    // of its own for it and shows the general server error.
    Failures = {localserver::Error(grpc::UNAVAILABLE, "no").With(maintenance),
                localserver::Error(grpc::INVALID_ARGUMENT, "no").With(LoginErrorInvalidLanguage())};
    EXPECT_EQ(LogIn(), "Server Error: Retry; Server Maintenance In Progress: Retry; age, start");
    // The age screen and the start screen take one second each. The upper limit leaves room for
    // the 10 ms steps and shows that the rest of the login isn't counted.
    EXPECT_GE(Interaction, 2s);
    EXPECT_LT(Interaction, 3s);
    const auto state = ui::GameUIManager::Instance().Store.State();
    EXPECT_TRUE(state->AgeGatePassed);
    EXPECT_TRUE(state->ServerInfo);

    *Init.mutable_queue_info()->mutable_estimated_time() =
        base::ToTimestamp(base::Clock::Now() + 1h);
    // Only "queue " is compared, because the number after it depends on how far the clock has
    // moved since the estimate was made.
    EXPECT_EQ(LogIn().substr(0, 6), "queue ");
    Init.clear_queue_info();
    // The default is empty here, so only the authenticator remembered from the earlier logins can
    // prevent the start screen.
    EXPECT_EQ(LogIn(true, ""), "") << "the previous login method is used again";
    TrovLoginListener::ClearNextAuthSelection();
    // The reverse case: nothing is remembered, and the default is used because login screens are
    // skipped.
    EXPECT_EQ(LogIn(true), "");
    TrovLoginListener::ClearNextAuthSelection();
    // With login screens the default isn't enough, so the player is asked again. The age screen
    // doesn't return.
    EXPECT_EQ(LogIn(), "start");
}

TEST_F(TrovLoginListenerTest, AFailedSignInShowsAnErrorAndTheChoiceAgain) {
    const auto listener = std::make_shared<TrovLoginListener>(*Root, "guest", false);
    const auto after = [&](std::exception_ptr error) {
        // The previous error makes the listener ask in each case, so the three results differ only
        // in the dialog that comes before the start screen.
        return Play(listener->SelectAuthenticator({"guest", "mx"}, {{"mx", std::move(error)}}));
    };
    EXPECT_EQ(after(std::make_exception_ptr(base::Exception("no account service"))),
              std::string(ui::ErrorStrings::UnexpectedErrorTitle) + ": OK, start");
    EXPECT_EQ(after(std::make_exception_ptr(platform::RpcException(grpc::UNAVAILABLE, ""))),
              std::string(ui::ZEKErrorStrings::RpcErrorTitle) + ": OK, start");
    EXPECT_EQ(after(std::make_exception_ptr(platform::LoginException_AuthFailed("mx"))), "start")
        << "the player closed the login page";
}

TEST_F(TrovLoginListenerTest, OffersANewAccountOnlyIfTheKeychainIsDamaged) {
    class Keychain : public platform::FileKeychain {
    public:
        using FileKeychain::FileKeychain;
        base::Task<std::optional<std::string>> Read(std::string key,
                                                    platform::KeychainScope scope) override {
            const int attempt = ++_attempts;
            // The first two reads fail with errors that only offer a retry. From the third on the
            // file itself is read, and its lone "{" counts as damage.
            if (attempt == 1) throw platform::KeychainException("locked");
            if (attempt == 2) throw platform::FullKeychainException("full");
            co_return co_await FileKeychain::Read(key, scope);
        }

    private:
        int _attempts = 0;
    };
    const base::TestFolder folder;
    base::WriteFile(folder / "keys", "{");
    // The keychain is replaced after the root was created but before the first login, which is
    // what reads it.
    Root->Config().Keychain = std::make_shared<Keychain>(folder / "keys");
    StartsOver = true;
    // Three attempts fail, and each ends with "; ". `StartsOver` has no effect on the first two,
    // as their dialogs have no cancel handler. The third leads to two dialogs, and the fourth
    // attempt succeeds without a screen, so nothing follows the last separator.
    EXPECT_EQ(LogIn(true),
              "Your Account Can't Be Read: Retry; No Room Left: Retry; "
              "Your Account Can't Be Read: Start Over, Start Over?: Start Over; ");
    const auto files = base::ListFiles(folder.Path());
    // Starting over must keep the damaged data: some file in the folder still has the old content,
    // whatever its name is now.
    EXPECT_TRUE(std::ranges::any_of(
        files, [](const auto& file) { return base::ReadFile(file.Path) == "{"; }));
}

TEST_F(TrovLoginListenerTest, AnErrorStaysVisibleUntilThePlayerRetries) {
    const auto listener = std::make_shared<TrovLoginListener>(*Root, "guest", true);
    const auto failed = listener->OnLoginFailed(std::make_exception_ptr(base::Exception("no")));
    const auto run = [&] {
        // 100 steps make one second of test time, well over the 100 ms that the listener waits
        // between two dialogs.
        for (int i = 0; i < 100; ++i) {
            Test.Application.Run(1);
            Clock.Advance(10ms);
        }
    };
    run();
    // The pointer must not own the data. A shared one would keep the unanswered task alive after
    // the overlay is closed, and the listener would go on waiting instead of showing the error
    // again.
    const auto* const modal = Screens->TopOfOverlayStack()->Data.get();
    ui::BackButtonManager::Get().TryGoBack();
    run();
    EXPECT_EQ(Screens->TopOfOverlayStack()->Data.get(), modal);
    // Closes the dialog without pressing a button, so its data are destroyed and the wait ends
    // without a retry. `Play` below then finds and answers a new dialog.
    Screens->CloseOverlay("ModalConfirmation");
    run();
    EXPECT_EQ(Play(failed), "Server Error: Retry");
    EXPECT_THROW(failed.Get(), LoginRetryRequestedException);
}

TEST_F(TrovLoginListenerTest, TheBackButtonEndsNeitherAQuestionNorTheQueue) {
    const auto listener = std::make_shared<TrovLoginListener>(*Root, "guest", false);
    // One option is needed because `Answer` takes the last one. The common task type lets waits
    // with different results share an array.
    const std::function<base::AnyTask()> waits[] = {
        [&] { return listener->OnNewDevice(std::vector<AgeGateOption>(1), {}); },
        [&] { return listener->SelectAuthenticator({"guest"}, {}); },
        [&] { return listener->OnWaitQueue(5s); }};
    std::string seen;
    for (const auto& wait : waits) {
        const base::AnyTask task = wait();
        // The 200 steps take 2 s, less than the 5 s in the queue, so the wait can't end by itself.
        // Back is pressed halfway, when the screen is open and there is time left for a wrong
        // ending to show.
        for (int i = 0; i < 200; ++i) {
            Test.Application.Run(1);
            Clock.Advance(10ms);
            if (i == 100) ui::BackButtonManager::Get().TryGoBack();
        }
        seen += Play(task) + " ";
        EXPECT_FALSE(task.Error());
    }
    // Each text comes from `Play`, after the back button was pressed. A task that had ended
    // earlier would leave its text out.
    EXPECT_EQ(seen, "age start queue 5 ");
}

TEST_F(TrovLoginListenerTest, ABanIsExplainedInThePlayersLanguage) {
    auto& strings = platform::ClientStringsManager::Get();
    platform::ClientStringsManager::StringForLookupBank bank;
    bank.add_strings()->set_lookup("ID_ERRORS_LOGIN_BASE_CLOSE_APP");
    // Only the text for closing the app is translated, so the buttons for the update and for
    // closing in the second case stay English.
    bank.mutable_strings(0)->mutable_value()->set_translated("App schließen");
    strings.AddStringsFromBank(bank);

    LoginErrorBanned ban;
    *ban.mutable_until() = base::ToTimestamp(base::Clock::Now());
    const std::pair<std::exception_ptr, const char*> cases[] = {
        {std::make_exception_ptr(platform::LoginException_NotAvailableInStore("no")),
         "REGION NOT AVAILABLE: We're sorry, [App schließen]"},
        {std::make_exception_ptr(platform::LoginException_MinVersion("no", LoginErrorMinVersion())),
         "VERSION IS OUT OF DATE: Your version [Update App] [Close]"},
        {std::make_exception_ptr(platform::LoginException_Banned("no", ban)),
         "Account Banned: \nUNTIL [App schließen]"},
    };
    const auto listener = std::make_shared<TrovLoginListener>(*Root, "guest", true);
    for (const auto& [error, expected] : cases) {
        const auto failed = listener->OnLoginFailed(error);
        // One step is enough for the dialog to appear. It isn't answered, so the next case finds
        // its own dialog on top of the stack.
        Test.Application.Run(1);
        const auto modal = std::dynamic_pointer_cast<ui::ModalConfirmationScreenData>(
            Screens->TopOfOverlayStack()->Data);
        std::string text = modal->Title + ": " + modal->Description;
        // Cuts title and description to the length of the expected part before " [". For the ban
        // these are 22 characters, up to "UNTIL", which drops the time that depends on the local
        // time zone.
        text = text.substr(0, std::string_view(expected).find(" [")) + " [" +
               modal->ConfirmButtonText + "]";
        if (modal->IncludeCancelButton) text += " [" + modal->CancelButtonText + "]";
        EXPECT_EQ(text, expected);
    }
    // The translation is in an instance shared by the whole process and would otherwise reach
    // other tests.
    strings.Dispose();
}

TEST_F(TrovLoginListenerTest, ShowsOnlyNoticesThatWereNotAccepted) {
    // Marks notice b as accepted; the listener only checks that the key exists.
    engine::Preferences::SetInt("ACKNOWLEDGED_b", 1);
    std::vector<LegalNotice> notices(3);
    // The ids are "a", "b" and "c".
    for (size_t i = 0; i < 3; ++i) notices[i].set_id(std::string(1, static_cast<char>('a' + i)));
    const auto listener = std::make_shared<TrovLoginListener>(*Root, "guest", false);
    EXPECT_EQ(Play(listener->OnDisplayNotices(notices)), "a, c");
    notices = {notices[1]};
    // The only notice left is the accepted one, so the task ends without opening a screen.
    EXPECT_EQ(Play(listener->OnDisplayNotices(notices)), "");
}

}  // namespace
}  // namespace game
