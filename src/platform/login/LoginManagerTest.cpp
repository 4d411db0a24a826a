#include "platform/login/LoginManager.h"

#include <google/protobuf/util/json_util.h>
#include <gtest/gtest.h>

#include <deque>

#include "base/Clock.h"
#include "base/MainThread.h"
#include "base/Operators.h"
#include "base/Text.h"
#include "base/Unhandled.h"
#include "base/testing/Waiting.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "platform/core/Authenticator.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/login/DefaultLoginListener.h"
#include "platform/login/LoginErrors.h"
#include "platform/notifications/NotificationsManager.h"
#include "zek/assets/login/common/login_errors.pb.h"
#include "zek/services/login/game/v1/login.methods.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"

namespace platform {
namespace {

using namespace std::chrono_literals;
using namespace zek::assets::login::common;
using namespace zek::services::login::game::v1;
using localserver::Call;
using localserver::Error;

/// Records events in their order.
class Trace {
public:
    template <class... Args>
    void Add(std::string_view format, const Args&... args) {
        const std::string line = base::CompositeFormat(format, args...);
        {
            const std::lock_guard lock(_lock);
            _lines.push_back(line);
        }
        if (OnLine) OnLine(line);
    }
    std::string Take() {
        const std::lock_guard lock(_lock);
        return base::Join(std::exchange(_lines, {}), ", ");
    }

    std::function<void(const std::string&)> OnLine;

private:
    std::mutex _lock;
    std::vector<std::string> _lines;
};

/// Records everything that is logged, on any channel and level.
struct LogTrace : Logger, LoggerFactory, std::enable_shared_from_this<LogTrace> {
    bool IsOn(LogLevel) const override { return true; }
    void Log(LogLevel, std::string_view message) override { Lines.Add("{0}", message); }
    std::shared_ptr<Logger> CreateLogger(const std::string&) override { return shared_from_this(); }

    Trace Lines;
};

/// A feature that holds state of the player.
class Feature : public Manager,
                public LoginDataCallbacks,
                public LoginCallbacks,
                public PostLoginCallbacks {
public:
    explicit Feature(platform::Root& root) : Manager(root, "feature") {}

    base::Task<> Shut() override {
        if (Waits) co_await *std::exchange(Waits, std::nullopt);
    }
    void OnLoginData(
        std::shared_ptr<const zek::services::data::game::v1::GetAssetsResponse> assets) override {
        Happened.Add("data {0}", assets->dataset_i_d());
    }
    base::Task<> OnLogin() override {
        Happened.Add("fetch");
        if (Waits) co_await *std::exchange(Waits, std::nullopt);
        if (Failure) throw *Failure;
        co_return;
    }
    base::Task<> OnPostLogin() override {
        Happened.Add("post");
        co_return;
    }
    base::Task<> OnLogout() override {
        Happened.Add("drop");
        co_return;
    }

    Trace Happened;
    std::optional<base::Task<>> Waits;  ///< awaited once
    std::optional<RpcException> Failure;
};

/// Authenticates with credentials that the test provides.
class AccountAuthenticator : public IAuthenticator {
public:
    explicit AccountAuthenticator(platform::Root&) {}
    std::string Name() const override { return "mx"; }
    bool IsSilent() const override { return false; }
    base::Task<> Init(google::protobuf::Struct data) override {
        _token = data.fields().contains("token") ? data.fields().at("token").string_value() : "";
        co_return;
    }
    base::Task<std::string> Authenicate(bool) override {
        if (Waits) co_await *Waits;
        co_return std::exchange(_token, "");
    }
    base::Task<> Logout() override { co_return; }

    std::optional<base::Task<>> Waits;

private:
    std::string _token;
};

std::string Describe(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const LoginException_Maintenance& e) {
        return "maintenance: " + e.LocalizedMessage;
    } catch (const LoginException_MinVersion& e) {
        return "version: " + e.StoreURL;
    } catch (const LoginException_Banned& e) {
        return base::CompositeFormat("banned: {0} {1:yyyy}", e.LocalizedMessage, e.BannedUntil);
    } catch (const std::exception& e) {
        return e.what();
    }
}

/// Records what the login asks. Selects the given authenticators one after the other, accepts
/// everything else, and handles failures.
class Listener : public DefaultLoginListener {
public:
    Listener(platform::Root& root, Trace& trace, std::deque<std::string> authenticators)
        : DefaultLoginListener(root, "guest"),
          _trace(trace),
          _authenticators(std::move(authenticators)) {}

    base::Task<SelectResult> SelectAuthenticator(std::vector<std::string>,
                                                 std::optional<AuthError> error) override {
        if (error) _trace.Add("{0}", Describe(error->Error));
        SelectResult result{_authenticators.empty() ? "guest" : _authenticators.front()};
        if (!_authenticators.empty()) _authenticators.pop_front();
        co_return result;
    }
    base::Task<> OnWaitQueue(base::Ticks wait) override {
        _trace.Add("wait {0}", wait / 1s);
        co_return;
    }
    base::Task<> OnDisplayNotices(std::vector<LegalNotice> notices) override {
        _trace.Add("notice {0}", notices.front().id());
        co_return;
    }
    base::Task<std::optional<AgeGateOption>> OnNewDevice(
        std::vector<AgeGateOption> ages, std::vector<LegalDocument> documents) override {
        std::vector<std::string> names;
        for (const auto& age : ages) names.push_back(age.id() + "=" + age.text().translated());
        _trace.Add("{0} ages{1}", ages.size(),
                   ages.size() < 10 ? ": " + base::Join(names, " ") : "");
        return DefaultLoginListener::OnNewDevice(ages, documents);
    }
    base::Task<> OnUpdatedTerms(std::vector<LegalDocument> documents) override {
        _trace.Add("{0} terms", documents.size());
        co_return;
    }
    void OnAgeGateResult(bool passed, std::string country) override {
        _trace.Add("{0} {1}", passed ? "of age" : "a child", country);
    }
    base::Task<> OnLoginFailed(std::exception_ptr error) override {
        _trace.Add("failed: {0}", Describe(error));
        co_return;
    }
    void OnLogin() override { _trace.Add("in"); }

private:
    Trace& _trace;
    std::deque<std::string> _authenticators;
};

/// A client and a server whose replies the test defines. Every secret contains the word "secret",
/// so that it would be noticed in the log.
class LoginManagerTest : public testing::Test {
protected:
    LoginManagerTest() {
        Handle<LoginInitRequest>("LoginInit", [this](const LoginInitRequest&) {
            if (InitError) throw *InitError;
            return Init;
        });
        Handle<LoginTokenRequest>("LoginToken", [this](const LoginTokenRequest& request) {
            std::string said;
            if (request.age_gate_response()) {
                said += " " + std::to_string(request.age_gate_response());
            }
            for (const auto& [id, version] : request.accepted_docs()) {
                said += " " + id + ":" + version;
            }
            trace.Add("token{0}", said);
            LoginTokenResponse response;
            response.set_install_country("FR");
            if (!Tokens.empty()) {
                const auto next = Tokens.front();
                Tokens.pop_front();
                if (const auto* error = std::get_if<Error>(&next)) throw *error;
                response.MergeFrom(std::get<LoginTokenResponse>(next));
            }
            response.set_login_token("secret login token");
            return response;
        });
        Handle<LoginRequest>("Login", [this](const LoginRequest& request) {
            trace.Add("login by {0}", request.auth().auth_type());
            EXPECT_EQ(request.auth().auth_token(), request.auth().auth_type() == "guest"
                                                       ? "secret login token"
                                                       : "secret credential");
            return Login;
        });
        Handle<RefreshTokenRequest>("RefreshToken", [this](const RefreshTokenRequest& request) {
            trace.Add("refresh{0}", request.fetch_assets() ? " all" : "");
            EXPECT_EQ(request.refresh_token(), "secret refresh token");
            if (RefreshError) throw *RefreshError;
            return Refreshed;
        });
        server.Handle(GameAccountServiceMethods::GetLinkedAccounts,
                      [this](const GetLinkedAccountsRequest&, Call& call) {
                          trace.Add("{0}", call.Header("authorization"));
                          return GetLinkedAccountsResponse();
                      });

        Login.set_player_i_d("player");
        Login.set_account_i_d("account");
        Login.set_session_id("session");
        Login.set_token("secret 1");
        Login.set_refresh_token("secret refresh token");
        Login.set_cache_encryption_key("secret key");
        *Login.mutable_token_expiry() = base::ToTimestamp(base::Clock::Now() + 10min);
        Refreshed.set_token("secret 2");
        *Refreshed.mutable_token_expiry() = base::ToTimestamp(base::Clock::Now() + 20min);

        Create({CreateManager<ClockManager>, CreateManager<LoginManager>, CreateManager<Feature>});
    }

    void Create(std::vector<std::shared_ptr<Manager> (*)(Root&)> managers) {
        Config config;
        config.URL = server.Url();
        config.Cert = server.Authority();
        config.LoggerFactory = log;
        // Shared by all tests, because generating a key takes time.
        static const auto keychain = std::make_shared<MemoryKeychain>();
        config.Keychain = keychain;
        config.ManagerTypes = std::move(managers);
        config.AdditionalAuthenicatorTypes = {CreateAuthenticator<AccountAuthenticator>};
        root = Root::Create(std::move(config));
        manager = root->GetManagerOfType<LoginManager>();
        feature = root->GetManagerOfType<Feature>();
        logouts = manager->OnLogout().Subscribe([this](const std::exception_ptr& error) {
            trace.Add("out: {0}", error ? base::MessageOf(error) : "by choice");
        });
    }
    ~LoginManagerTest() override {
        root->Shutdown().Get();
        const std::string lines = log->Lines.Take();
        EXPECT_EQ(lines.find("secret"), lines.npos) << lines;
        EXPECT_EQ(lines.find("eyJ"), lines.npos)
            << "the log contains the device's token: " << lines;
    }

    template <class Request, class Handler>
    void Handle(const std::string& method, Handler handler) {
        using Reply = std::invoke_result_t<Handler, const Request&>;
        server.Handle<Request, Reply>(
            "zek.services.login.game.v1.GameLoginService", method,
            [handler](const Request& request, Call&) { return handler(request); });
    }

    base::Task<std::string> LogIn(std::deque<std::string> authenticators = {}) {
        return manager->Login(std::make_shared<Listener>(*root, trace, std::move(authenticators)));
    }

    base::TestClock clock;
    localserver::Server server;
    localserver::NotificationsService& pushes = server.Add<localserver::NotificationsService>();
    LoginInitResponse Init;
    std::optional<Error> InitError;
    std::deque<std::variant<LoginTokenResponse, Error>> Tokens;
    LoginResponse Login;
    LoginResponse Refreshed;
    std::optional<Error> RefreshError;

    Trace trace;
    const std::shared_ptr<LogTrace> log = std::make_shared<LogTrace>();
    std::shared_ptr<Root> root;
    LoginManager* manager;
    Feature* feature;
    base::Subscription logouts;
};

template <class Message>
Message Make(const std::string& json) {
    Message message;
    const auto status = google::protobuf::util::JsonStringToMessage(json, &message);
    EXPECT_TRUE(status.ok()) << status << json;
    return message;
}

struct LoginRun {
    const char* Name;
    std::string Expected;
    std::string Init = "{}";
    std::vector<std::variant<std::string, Error>> Tokens = {};
    std::optional<Error> InitError = {};
    std::deque<std::string> Authenticators = {};
    int Pauses = 0;

    friend std::ostream& operator<<(std::ostream& out, const LoginRun& run) {
        return out << run.Name;
    }
};

class LoginRuns : public LoginManagerTest, public testing::WithParamInterface<LoginRun> {};

Error Refuse(const google::protobuf::Message& detail) {
    return Error(grpc::FAILED_PRECONDITION, "no").With(detail);
}

const std::string guest = "of age FR, login by guest, in";

/// The time is 2024-01-01, midnight.
const LoginRun runs[] = {
    {.Name = "AtOnce", .Expected = "token, " + guest},
    {.Name = "Queue",
     .Expected = "wait 91, token, " + guest,
     .Init = R"({"queueInfo": {"estimatedTime": "2024-01-01T00:01:30Z"}})"},
    {.Name = "QueueIsOver",
     .Expected = "token, " + guest,
     .Init = R"({"queueInfo": {"estimatedTime": "2024-01-01T00:00:00Z"}})"},
    {.Name = "QueuedAgain",
     .Expected = "token, wait 31, token, token, " + guest,
     .Tokens = {Refuse(Make<LoginErrorQueued>(R"({"estimatedTime": "2024-01-01T00:00:30Z"})")),
                Refuse(LoginErrorQueued())},
     .Pauses = 1},
    {.Name = "AgeGate",
     .Expected = "token, notice n, 5 ages: 13=13 x=y 14=14 15=15 15_over=15+, token 16 terms:2, "
                 "a child FR, login by guest, in",
     .Tokens = {R"({"notices": [{"id": "n"}],
                    "docs": [{"id": "terms", "version": "1"}, {"id": "terms", "version": "2"}],
                    "ageGateOptions": [{"id": "x", "age": 14, "text": {"translated": "y"}}],
                    "ageRangeOptions": [{"minAge": 13, "maxAge": 15, "addOverMax": true}]})",
                R"({"ageRestricted": true, "docs": [{"id": "not looked at"}]})"}},
    {.Name = "AgesOutOfAllBounds",
     .Expected = "token, 152 ages, token 151, " + guest,
     .Tokens = {R"({"ageRangeOptions": [
                    {"minAge": -2147483648, "maxAge": 2147483647, "addOverMax": true},
                    {"minAge": 3, "maxAge": -2147483648, "addOverMax": true}]})"}},
    {.Name = "Terms",
     .Expected = "token, 1 terms, token terms:1, " + guest,
     .Tokens = {R"({"docs": [{"id": "terms", "version": "1"}]})"}},
    {.Name = "Maintenance",
     .Expected = "failed: maintenance: soon",
     .InitError = Refuse(Make<LoginErrorMaintenance>(R"({"message": "soon"})"))},
    {.Name = "OldVersion",
     .Expected = "failed: version: store",
     .InitError = Refuse(Make<LoginErrorMinVersion>(R"({"storeUrl": "store"})"))},
    {.Name = "Ban",
     .Expected = "token, failed: banned: you 2030",
     .Tokens = {Refuse(
         Make<LoginErrorBanned>(R"({"message": "you", "until": "2030-01-01T00:00:00Z"})"))}},
    {.Name = "BanWithoutEnd",
     .Expected = "token, failed: banned: you ",
     .Tokens = {Refuse(Make<LoginErrorBanned>(R"({"message": "you"})"))}},
    {.Name = "UnderAge", .Expected = "token, failed: no", .Tokens = {Refuse(LoginErrorUnderAge())}},
    {.Name = "Account",
     .Expected = "token, of age FR, login by mx, in",
     .Init = R"({"authData": {"mx": {"token": "secret credential"}}})",
     .Authenticators = {"mx"}},
    {.Name = "AccountFails",
     .Expected = "token, of age FR, failed to login using mx, empty token, login by guest, in",
     .Authenticators = {"mx", "guest"},
     .Pauses = 1},
    {.Name = "NoSuchAuthenticator",
     .Expected = "token, of age FR, failed: Invalid authenticator gpg",
     .Authenticators = {"gpg"}},
};

INSTANTIATE_TEST_SUITE_P(Login, LoginRuns, testing::ValuesIn(runs),
                         [](const auto& run) { return run.param.Name; });

TEST_P(LoginRuns, FollowsTheExpectedSteps) {
    const LoginRun& run = GetParam();
    Init = Make<LoginInitResponse>(run.Init);
    InitError = run.InitError;
    for (const auto& token : run.Tokens) {
        if (const auto* json = std::get_if<std::string>(&token)) {
            Tokens.push_back(Make<LoginTokenResponse>(*json));
        } else {
            Tokens.push_back(std::get<Error>(token));
        }
    }
    const auto login = LogIn(run.Authenticators);
    for (int i = 0; i < run.Pauses; ++i) {
        clock.WaitForTimers(1);
        clock.Advance(1s);
    }
    const bool succeeds = run.Expected.ends_with("in");
    EXPECT_EQ(login.Get(), succeeds ? "player" : "");
    EXPECT_EQ(manager->IsLoggedIn(), succeeds);
    EXPECT_EQ(trace.Take(), run.Expected);
}

TEST_F(LoginManagerTest, ManagersGetTheSessionAndALogoutClearsIt) {
    Login.mutable_assets()->set_dataset_i_d("1");
    Login.mutable_server_info()->set_deployment("local");
    Login.set_min_notification_i_d(5);
    EXPECT_EQ(LogIn().Get(), "player");
    EXPECT_EQ(feature->Happened.Take(), "data 1, fetch, post");
    EXPECT_EQ(manager->LocalEntityID() + manager->LocalParentID() + manager->SessionID() +
                  manager->ServerDeployment() + manager->SelectedAuthName(),
              "playeraccountsessionlocalguest");
    EXPECT_EQ(manager->CacheEncryptionKey(), "secret key");

    manager->Logout().Get();
    EXPECT_EQ(feature->Happened.Take(), "drop");
    EXPECT_EQ(manager->LocalPlayerID() + manager->SessionID() + manager->ServerDeployment(), "");

    Login = {};
    Login.set_player_i_d("other");
    Login.set_min_notification_i_d(4);
    feature->Failure = RpcException(grpc::UNKNOWN, "no");
    EXPECT_EQ(LogIn().Get(), "");
    EXPECT_EQ(feature->Happened.Take(), "fetch");
    EXPECT_EQ(manager->LocalPlayerID() + manager->LocalAccountID() + manager->SessionID(), "other");
    EXPECT_EQ(manager->MinNotificationID(), 5);
}

TEST_F(LoginManagerTest, ALogoutStopsALoginInEachOfItsSteps) {
    Init = Make<LoginInitResponse>(R"({"queueInfo": {"estimatedTime": "2024-01-01T00:01:30Z"}})");
    std::mutex lock;
    std::vector<std::string> steps;
    size_t last = 0;
    trace.OnLine = feature->Happened.OnLine = [&](const std::string& line) {
        if (line.starts_with("out") || line.starts_with("failed") || line == "drop") return;
        bool isLast = false;
        {
            const std::lock_guard guard(lock);
            steps.push_back(line);
            isLast = steps.size() == last;
        }
        if (isLast) base::FireAndForget(manager->Logout());
    };
    const auto run = [&](size_t stepsBeforeLogout) {
        Tokens = {Make<LoginTokenResponse>(
            R"({"docs": [{"id": "terms"}], "ageGateOptions": [{"id": "x", "age": 14}]})")};
        last = stepsBeforeLogout;
        const std::string player = LogIn().Get();
        EXPECT_EQ(manager->LocalPlayerID(), player);
        return std::exchange(steps, {});
    };
    const std::vector<std::string> all = run(0);
    ASSERT_EQ(base::Join(all, ", "),
              "wait 91, token, 1 ages: x=, token 14 terms:, of age FR, login by guest, fetch, "
              "post, in");
    for (size_t count = 1; count < all.size(); ++count) {
        EXPECT_EQ(run(count), std::vector(all.begin(), all.begin() + count));
    }
}

TEST_F(LoginManagerTest, ALoginDuringTheShutdownIsCancelled) {
    std::atomic<bool> isAsked = false;
    std::function<void()> answer;
    server.Handle(GameLoginServiceMethods::Login, [&](const LoginRequest&, Call& call) {
        answer = call.Hold();
        isAsked = true;
        return Login;
    });
    const auto login = LogIn();
    base::RunFramesUntil([&] { return isAsked.load(); });
    const base::TaskCompletionSource<> shut;
    feature->Waits = shut.Task();
    const auto shutdown = root->Shutdown();
    answer();
    EXPECT_EQ(login.Get(), "");
    EXPECT_EQ(feature->Happened.Take(), "");
    shut.SetResult();
    shutdown.Get();
}

TEST_F(LoginManagerTest, RetriesACallOnlyInItsOriginalSession) {
    LogIn().Get();
    server.Handle(GameAccountServiceMethods::GetLinkedAccounts,
                  [this](const GetLinkedAccountsRequest&, Call& call) {
                      trace.Add("{0}", call.Header("authorization"));
                      if (manager->LocalPlayerID() == "player")
                          throw Error(grpc::UNAVAILABLE, "busy");
                      return GetLinkedAccountsResponse();
                  });
    const auto call = manager->GetLinkedAccounts();
    clock.WaitForTimers(1);
    Login.set_player_i_d("another");
    LogIn().Get();
    trace.Take();
    clock.Advance(500ms);
    EXPECT_THROW(call.Get(), LoginException_LoggedOut);
    EXPECT_EQ(trace.Take(), "");
}

TEST_F(LoginManagerTest, APlayersMarketingConsentIsNotAppliedToTheNextPlayer) {
    LogIn().Get();
    const base::TaskCompletionSource<std::function<void()>> held;
    server.Handle(GameAccountServiceMethods::SetMarketingOptIn,
                  [&](const SetMarketingOptInRequest&, Call& call) {
                      held.SetResult(call.Hold());
                      return SetMarketingOptInResponse();
                  });
    const auto allowed = manager->SetMarketingOptIn(true);
    const auto release = held.Task().Get();
    LogIn().Get();
    EXPECT_THROW(base::Await(allowed), LoginException_LoggedOut)
        << "the logout must not wait for the response";
    release();
    EXPECT_FALSE(manager->IsMarketingOptIn());
}

TEST_F(LoginManagerTest, RefreshesOnceForAllCallsUnlessThePlayerLogsOutMeanwhile) {
    LogIn().Get();
    const GameAccountServiceClient client{root->CallInvoker()};
    const auto call = [&] {
        std::vector<base::Task<GetLinkedAccountsResponse>> calls;
        for (int i = 0; i < 10; ++i) calls.push_back(client.GetLinkedAccounts({}).Response());
        return calls;
    };
    trace.Take();
    clock.Advance(9min + 30s);
    base::WhenAll(std::vector{client.GetLinkedAccounts({}).Response()}).Get();
    EXPECT_EQ(trace.Take(), "Bearer secret 1");

    clock.Advance(1s);
    base::WhenAll(call()).Get();
    std::string expected = "refresh";
    for (int i = 0; i < 10; ++i) expected += ", Bearer secret 2";
    EXPECT_EQ(trace.Take(), expected);

    const base::TaskCompletionSource<std::function<void()>> held;
    server.Handle(GameLoginServiceMethods::RefreshToken,
                  [&](const RefreshTokenRequest&, Call& refresh) {
                      held.SetResult(refresh.Hold());
                      return Refreshed;
                  });
    clock.Advance(10min);
    const auto calls = call();
    const auto release = held.Task().Get();
    manager->Logout().Get();
    release();
    for (const auto& each : calls) EXPECT_THROW(each.Get(), LoginException_LoggedOut);
    EXPECT_FALSE(manager->IsLoggedIn());
    EXPECT_EQ(trace.Take(), "out: by choice");
}

TEST_F(LoginManagerTest, ARefusedRefreshEndsTheSessionAndAFailedOneDoesNot) {
    LogIn().Get();
    trace.Take();
    clock.Advance(10min);
    RefreshError = Refuse(LoginErrorMaintenance());
    const GameAccountServiceClient client{root->CallInvoker()};
    CallOptions once;
    once.Deadline = base::Clock::Uptime();
    try {
        client.GetLinkedAccounts({}, once).Response().Get();
        ADD_FAILURE();
    } catch (const RpcException& error) {
        EXPECT_EQ(error.Code(), grpc::UNAVAILABLE);
        EXPECT_EQ(error.Detail(), "failed to refresh access token: no");
    }
    EXPECT_TRUE(manager->IsLoggedIn());

    const Error refusals[] = {Error(grpc::UNAUTHENTICATED, "no").With(LoginErrorPlayerNotFound()),
                              Refuse(LoginErrorBanned())};
    for (const Error& refusal : refusals) {
        if (!manager->IsLoggedIn()) LogIn().Get();
        trace.Take();
        RefreshError = refusal;
        EXPECT_THROW(manager->GetLinkedAccounts().Get(), LoginException_LoggedOut);
        EXPECT_FALSE(manager->IsLoggedIn());
        base::MainThread::Pump();
        EXPECT_EQ(trace.Take(), "refresh, out: no");
        EXPECT_THROW(manager->GetLinkedAccounts().Get(), LoginException_LoggedOut);
        EXPECT_EQ(trace.Take(), "");
    }
}

TEST_F(LoginManagerTest, AFailedRenewalFailsAllWaitingCalls) {
    LogIn().Get();
    trace.Take();
    clock.Advance(10min);
    RefreshError = Error(grpc::UNAVAILABLE, "busy");
    const GameAccountServiceClient client{root->CallInvoker()};
    std::vector<base::Task<GetLinkedAccountsResponse>> calls;
    for (int i = 0; i < 5; ++i) calls.push_back(client.GetLinkedAccounts({}).Response());
    for (const base::Ticks delay : {500ms, 1000ms, 2000ms, 4000ms, 8000ms}) {
        clock.WaitForTimers(1);
        clock.Advance(delay);
    }
    for (const auto& call : calls) EXPECT_THROW(call.Get(), RpcException);
    EXPECT_EQ(trace.Take(), "refresh, refresh, refresh, refresh, refresh, refresh");
}

TEST_F(LoginManagerTest, ReloginFetchesEverythingAgain) {
    manager->Relogin().Get();
    EXPECT_EQ(trace.Take(), "");
    LogIn().Get();
    trace.Take();
    feature->Happened.Take();

    Refreshed.mutable_assets()->set_dataset_i_d("2");
    manager->Relogin().Get();
    EXPECT_EQ(trace.Take(), "refresh all");
    EXPECT_EQ(feature->Happened.Take(), "data 2, fetch, post");
    EXPECT_EQ(manager->SessionID(), "session");

    feature->Failure = RpcException(grpc::UNKNOWN, "no");
    EXPECT_THROW(manager->Relogin().Get(), RpcException);
    EXPECT_TRUE(manager->IsLoggedIn());
    feature->Failure = RpcException(grpc::PERMISSION_DENIED, "no");
    manager->Relogin().Get();
    EXPECT_FALSE(manager->IsLoggedIn());
}

TEST_F(LoginManagerTest, ReloginDoesNotAffectALaterSession) {
    LogIn().Get();
    const base::TaskCompletionSource<> fetched;
    feature->Waits = fetched.Task();
    const auto relogin = manager->Relogin();
    while (feature->Waits) base::MainThread::Pump();
    manager->Logout().Get();
    LogIn().Get();
    fetched.SetError(std::make_exception_ptr(RpcException(grpc::UNAUTHENTICATED, "no")));
    EXPECT_THROW(relogin.Get(), RpcException);
    EXPECT_TRUE(manager->IsLoggedIn());
}

TEST_F(LoginManagerTest, LogsOutWhenTheServerReportsAnotherSession) {
    root->Shutdown().Get();
    Create({CreateManager<ClockManager>, CreateManager<NotificationsManager>,
            CreateManager<LoginManager>});
    // The reply to a login may contain the notification about that same login.
    zek::services::notifications::common::v1::Notification early;
    localserver::Pack(Make<LoggedOutNotification>(R"({"newSessionId": "session"})"), early);
    root->GetManagerOfType<NotificationsManager>()->InternalNotify(early);
    EXPECT_EQ(trace.Take(), "");

    LogIn().Get();
    trace.Take();
    const auto ended = base::FirstAsync(manager->OnLogout());
    pushes.Push(Make<LoggedOutNotification>(R"({"newSessionId": "session"})"));
    pushes.Push(Make<LoggedOutNotification>(R"({"newSessionId": "another"})"));
    EXPECT_THROW(std::rethrow_exception(ended.Get()), LoginException_LoggedOut);
    EXPECT_EQ(trace.Take(), "out: Logged out by server");
    EXPECT_FALSE(manager->IsLoggedIn());
}

TEST_F(LoginManagerTest, LinksOnlyWithACredential) {
    Init = Make<LoginInitResponse>(R"({"authData": {"mx": {"token": "secret credential"}}})");
    LogIn().Get();
    trace.Take();
    server.Handle(GameAccountServiceMethods::LinkAccount,
                  [this](const LinkAccountRequest& request, Call&) -> LinkAccountResponse {
                      EXPECT_EQ(request.auth_token(), "secret credential");
                      trace.Add("link {0}", request.auth_type());
                      throw Refuse(LoginErrorAlreadyLinked());
                  });
    EXPECT_THROW(manager->LinkAccount("mx", false).Get(), LoginException_AlreadyLinked);
    EXPECT_THROW(manager->LinkAccount("mx", false).Get(), LoginException_AuthFailed);
    EXPECT_THROW(manager->LinkAccount("gpg", false).Get(), base::Exception);
    EXPECT_EQ(trace.Take(), "link mx");

    // Another player is logged in by the time the credential arrives.
    const base::TaskCompletionSource<> signedIn;
    std::static_pointer_cast<AccountAuthenticator>(manager->GetAuthenticator("mx"))->Waits =
        signedIn.Task();
    const auto late = manager->LinkAccount("mx", false);
    manager->Logout().Get();
    Login.set_player_i_d("another");
    LogIn().Get();
    trace.Take();
    signedIn.SetResult();
    EXPECT_THROW(late.Get(), base::CancelledError);
    EXPECT_EQ(trace.Take(), "");
}

}  // namespace
}  // namespace platform
