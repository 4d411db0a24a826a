/*
 * Tests two authenticators against simulated surroundings. For MarbolenAuthenticator, a fake web
 * page and a local token service record what is called, and each case compares that trace, the
 * credential and the stored token with its expectations. For GooglePlayGamesAuthenticator, a fake
 * games service counts sign-in requests, and the returned token is decoded and checked. Both tests
 * replace global objects and have to reset them at the end.
 */
#include <google/protobuf/struct.pb.h>
#include <gtest/gtest.h>

#include <deque>

#include "base/Clock.h"
#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/MainThread.h"
#include "base/Text.h"
#include "base/Unhandled.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/services/NativeWebView.h"
#include "engine/services/PlayGames.h"
#include "game/login/GooglePlayGamesAuthenticator.h"
#include "game/login/MarbolenAuthenticator.h"
#include "game/login/WebView.h"
#include "localserver/ContentServer.h"
#include "platform/core/Root.h"
#include "zek/assets/googleplaygames/common/googleplaygames.pb.h"

namespace game {
namespace {

using namespace std::chrono_literals;

// Works for URLs and for plain form bodies: without a '?', find returns npos, and npos + 1 wraps
// to 0, so the whole text is searched. The "=" in the comparison keeps "code" from matching
// "code_verifier=...". For example, "?state=1&code=secret%20code" gives "secret code" for "code".
// A missing parameter gives an empty string.
std::string Parameter(std::string_view query, const std::string& name) {
    for (const std::string_view part : base::Split(query.substr(query.find('?') + 1), '&')) {
        if (part.starts_with(name + "=")) return base::UnescapeQuery(part.substr(name.size() + 1));
    }
    return "";
}

/// Simulates the account service's page, on which the player acts as the test specifies.
struct Page : engine::NativeWebView {
    // Url refers to a variable of the test, which must outlive the page. The test reads the code
    // challenge from it.
    Page(Events events, std::string outcome, std::string& url)
        : Happens(std::move(events)), Outcome(std::move(outcome)), Url(url) {}

    void SetHookPattern(const std::string&) override {}
    void SetTextZoom(int) override {}
    void SetVisible(bool) override {}
    void LoadUrl(const std::string& url) override {
        Url = url;
        if (Outcome == "close") {
            // Posted and not called directly, so that LoadUrl has returned before the page is
            // closed.
            base::MainThread::Post([] { WebView::Get().Close(); });
        } else if (Outcome == "error") {
            Happens.Error("no network");
        } else {
            // The address contains "secret" on purpose, so that the test notices if it gets into
            // the log. The redirect that follows ends with Outcome: an empty one gives the bare
            // redirect URL, and "?error=denied" gives one without a code.
            Happens.Started("https://accounts/step-two?secret");
            Happens.Hooked(MarbolenAuthenticator::kRedirectUrl + Outcome);
        }
    }
    void SetMargins(int, int, int, int) override {}
    void Reload() override {}
    void GoBack() override {}
    void GoForward() override {}

    Events Happens;
    const std::string Outcome;
    std::string& Url;
};

struct Answer {
    int Status;
    std::string Body;
};
// All the confidential values in these answers contain the word "secret", which the test looks for
// in the log at the end.
const Answer granted{200, R"({"access_token": "secret access", "refresh_token": "secret new"})"};
// Without a new refresh token, the stored one has to remain.
const Answer withoutRefresh{200, R"({"access_token": "secret access"})"};
const Answer refused{400, "invalid_grant"};
const Answer down{503, "try later"};
const Answer garbled{200, "secret garbage"};

// Runs through the combinations of silent or visible login, stored token and service answers. In
// "silent, refused", the stored token is rejected, the page opens, its code is exchanged, and the
// answer has no refresh token, so the trace is "refresh page code in" and "secret old" stays
// stored. Three unavailable answers in a row lead to the page, while one is followed by another
// attempt.
TEST(MarbolenAuthenticator, SignsInOnTheWebPageAndRenewsTheTokenWithoutIt) {
    const std::string redirect = "?state=1&code=secret%20code";
    const struct {
        const char* Name;
        bool Silent;
        const char* Stored;
        std::string Page;
        std::vector<Answer> Answers;
        /// The requests to the service, followed by the credential.
        std::string Expected;
        const char* StoredThen;
    } cases[] = {
        {"silent, nothing stored", true, "", redirect, {}, "", ""},
        {"silent", true, "secret old", redirect, {granted}, "refresh in", "secret new"},
        {"silent, refused",
         true,
         "secret old",
         redirect,
         {refused, withoutRefresh},
         "refresh page code in",
         "secret old"},
        {"silent, service unavailable",
         true,
         "secret old",
         "close",
         {down, down, down},
         "refresh refresh refresh page",
         "secret old"},
        {"silent, garbled", true, "secret old", "close", {garbled}, "refresh page", "secret old"},
        {"silent, service temporarily unavailable",
         true,
         "secret old",
         "",
         {down, granted},
         "refresh refresh in",
         "secret new"},
        {"page", false, "secret old", redirect, {granted}, "page code in", "secret new"},
        {"page, refused", false, "", redirect, {refused}, "page code failed", ""},
        {"page, garbled", false, "", redirect, {garbled}, "page code failed", ""},
        {"page without code", false, "", "?error=denied", {}, "page", ""},
        {"page without query", false, "", "", {}, "page", ""},
        {"page with a damaged query", false, "", "?code=%2", {}, "page", ""},
        {"page can't be loaded", false, "", "error", {}, "page", ""},
        {"page closed", false, "", "close", {}, "page", ""},
    };
    std::string lines;
    // Listens during all the cases, as the text is checked once after the loop.
    const base::Subscription log = engine::Log::Listen(
        [&](const engine::Log::Message& message) { lines += message.Text + "\n"; });
    for (const auto& test : cases) {
        SCOPED_TRACE(test.Name);
        base::TestClock clock;
        std::string url;
        std::vector<std::string> trace;
        // Adds "page" to the trace whenever the authenticator opens a web view.
        engine::NativeWebView::SetFactory([&](engine::NativeWebView::Events events) {
            trace.push_back("page");
            return std::make_unique<Page>(std::move(events), test.Page, url);
        });
        localserver::ContentServer service;
        // The service gives these answers in order, one per request. The check for an empty queue
        // below shows that no expected request was left out.
        std::deque<Answer> answers(test.Answers.begin(), test.Answers.end());
        service.SetAnswer(
            "/oauth/token", [&](const std::string& body) -> std::pair<int, std::string> {
                EXPECT_EQ(Parameter(body, "client_secret"), "secret client");
                if (Parameter(body, "grant_type") == "refresh_token") {
                    trace.push_back("refresh");
                    EXPECT_EQ(Parameter(body, "refresh_token"), "secret old");
                } else {
                    trace.push_back("code");
                    EXPECT_EQ(Parameter(body, "code"), "secret code");
                    // This is the PKCE rule: the challenge sent with the page's URL must be the
                    // Base64Url form of the SHA-256 hash of the verifier sent with the code.
                    EXPECT_EQ(base::ToBase64Url(base::Sha256(Parameter(body, "code_verifier"))),
                              Parameter(url, "code_challenge"));
                }
                // Copied, because pop_front destroys the element.
                const Answer answer = answers.front();
                answers.pop_front();
                return {answer.Status, answer.Body};
            });

        const auto root = platform::Root::Create({.URL = "https://localhost"});
        const auto keychain = root->Config().Keychain;
        // Tests the first character, so an empty string writes nothing to the keychain.
        if (*test.Stored) {
            keychain->Write("mx_refresh_token", test.Stored, platform::KeychainScope::Account)
                .Get();
        }
        MarbolenAuthenticator authenticator(*root);
        google::protobuf::Struct settings;
        (*settings.mutable_fields())["base_url"].set_string_value(service.Url("/oauth"));
        (*settings.mutable_fields())["client_secret"].set_string_value("secret client");
        authenticator.Init(settings).Get();

        // The loop moves the test clock in steps of 10 ms until the login is done, so pauses
        // between attempts pass in simulated time.
        const auto login = authenticator.Authenicate(test.Silent);
        while (!login.IsDone()) clock.Advance(10ms);
        // There are three outcomes: an error adds "failed", a credential adds "in", and an empty
        // credential adds nothing. That is why a closed page leaves just "page".
        if (login.Error()) {
            trace.push_back("failed");
        } else if (!login.Get().empty()) {
            EXPECT_EQ(login.Get(), "secret access");
            trace.push_back("in");
        }
        EXPECT_EQ(base::Join(trace, " "), test.Expected);
        EXPECT_TRUE(answers.empty());
        const auto stored =
            keychain->Read("mx_refresh_token", platform::KeychainScope::Account).Get();
        EXPECT_EQ(stored.value_or(""), test.StoredThen);
        // Runs what is still posted to the main thread while the variables of this case exist.
        base::MainThread::Pump();
    }
    EXPECT_EQ(lines.find("secret"), lines.npos) << lines;
    // The factory refers to variables of the loop that are gone by now, so it must not stay
    // installed.
    engine::NativeWebView::SetFactory(nullptr);
}

/// Simulates the phone's games service.
struct Games : engine::PlayGames {
    std::string ApplicationId() const override { return "app"; }
    std::string WebClientId() const override { return Client; }
    bool IsAuthenticated() const override { return IsIn; }
    base::Task<bool> Authenticate() override {
        // Counts the requests, so that the test can tell whether a player who is already signed in
        // was asked again.
        ++Asked;
        co_return IsIn = AgreesToSignIn;
    }
    base::Task<std::string> RequestServerSideAccess() override { co_return "code"; }

    std::string Client;
    // The two flags have no initial value, so the test sets them before it installs the object.
    bool IsIn, AgreesToSignIn;
    int Asked = 0;
};

// Without a web client ID, the login fails and the player isn't asked, even if signed in. With
// one, a signed-in player isn't asked either, and otherwise the result follows the player's
// answer.
TEST(GooglePlayGamesAuthenticator, ReturnsTheAccessCodeOfTheSignedInPlayer) {
    const struct {
        const char* Client;
        bool IsIn, Agrees;
        int Asked;
        bool Succeeds;
    } cases[] = {{"", true, true, 0, false},
                 {"web", true, false, 0, true},
                 {"web", false, true, 1, true},
                 {"web", false, false, 1, false}};
    const auto root = platform::Root::Create({.URL = "https://localhost"});
    GooglePlayGamesAuthenticator authenticator(*root);
    // Has to run before the first SetCurrent, as it tests the case without a games service.
    EXPECT_EQ(authenticator.Authenicate(true).Get(), "")
        << "Google Play Games isn't available on this device";
    for (const auto& test : cases) {
        const auto games = std::make_shared<Games>();
        games->Client = test.Client;
        games->IsIn = test.IsIn;
        games->AgreesToSignIn = test.Agrees;
        engine::PlayGames::SetCurrent(games);
        const std::string token = authenticator.Authenicate(false).Get();
        EXPECT_EQ(games->Asked, test.Asked);
        EXPECT_EQ(!token.empty(), test.Succeeds);
        zek::assets::googleplaygames::common::GooglePlayGamesAuthRequest request;
        // An empty token decodes to no bytes, which is a valid protobuf message with default
        // fields. The failing cases therefore parse too, and give an empty code and bundle ID.
        ASSERT_TRUE(request.ParseFromString(base::FromBase64(token)));
        EXPECT_EQ(request.code(), test.Succeeds ? "code" : "");
        EXPECT_EQ(request.bundle_i_d(), test.Succeeds ? engine::Device::Current().AppId : "");
    }
    // Removes the fake, so that later tests don't find it.
    engine::PlayGames::SetCurrent(nullptr);
}

}  // namespace
}  // namespace game
