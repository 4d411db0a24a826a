/*
 * Tests the root end to end, with a real client that calls a local server. `Start` creates the
 * root from a list of managers, and `Handle` sets what the server does with the clock call that
 * most tests make. Handlers run on other threads than the test, so what they share with it is
 * atomic, locked or passed through promises. Time stands still until a test advances it, which
 * lets retries and timeouts run without real waiting. The tests cover headers and retries, error
 * conversion, manager lookup, and failures during creation and shutdown.
 */
#include "platform/core/Root.h"

#include <gtest/gtest.h>

#include <future>

#include "base/Clock.h"
#include "localserver/Server.h"
#include "platform/core/ClockManager.h"
#include "platform/core/net/OutgoingCall.h"
#include "platform/core/net/StreamReadUtils.h"
#include "zek/services/clock/common/v1/clock.methods.h"
#include "zek/services/errors/common/v1/errors.pb.h"
#include "zek/services/framework/common/richerror.pb.h"
#include "zek/services/notifications/common/v1/notifications.client.h"
#include "zek/services/notifications/common/v1/notifications.methods.h"

namespace platform {
namespace {

using namespace std::chrono_literals;
using namespace zek::services::clock::common::v1;
using namespace zek::services::errors::common::v1;
using namespace zek::services::notifications::common::v1;

/// Adds a credential to calls, like the login manager.
class Passport : public Manager, public IOutgoingCallInterceptor {
public:
    explicit Passport(platform::Root& root) : Manager(root, "passport") {}

    base::Task<> InterceptOutgoing(const std::string& service, const std::string& method,
                                   Metadata& headers) override {
        // Calls to any other method fail the test, so this manager suits only tests that call
        // `GetNow`.
        EXPECT_EQ(service + "." + method, "zek.services.clock.common.v1.ClockService.GetNow");
        if (Lost) throw CustomException("no passport");
        // Calls made with `OutgoingCall::WithoutAuth` go out without the credential.
        if (!OutgoingCall::IsAuthSkipped(headers)) headers.Add("Authorization", "Bearer 1");
        co_return;
    }

    std::atomic<bool> Lost = false;
};

/// A client with its own server. Time advances only through `clock`.
class RootTest : public testing::Test {
protected:
    void Start(std::vector<std::shared_ptr<Manager> (*)(Root&)> managers) {
        Config config;
        config.URL = server.Url();
        config.Cert = server.Authority();
        config.AdditionalHeaders = {{"additional", "yes"}};
        config.ManagerTypes = std::move(managers);
        // If `Create` throws, `root` stays null and `client` stays unconnected.
        root = Root::Create(std::move(config));
        client = {root->CallInvoker()};
    }
    ~RootTest() override {
        // `root` is null if `Start` failed or the test released it. After a shutdown in the test
        // itself, this second one returns at once.
        if (root) root->Shutdown().Get();
    }

    template <class Handler>
    void Handle(Handler handler) {
        server.Handle(ClockServiceMethods::GetNow, std::move(handler));
    }

    // Declared first, so it is destroyed last, after the server and the root that run on its time.
    base::TestClock clock;
    localserver::Server server;
    std::shared_ptr<Root> root;
    ClockServiceClient client;
};

// Makes three calls: one that is retried twice, one without a credential and one with its own
// nonce.
TEST_F(RootTest, EachAttemptHasItsOwnHeaders) {
    Start({CreateManager<Passport>});
    std::mutex lock;
    std::vector<std::map<std::string, std::string>> attempts;
    Handle([&](const GetNowRequest&, localserver::Call& call) {
        const std::lock_guard guard(lock);
        attempts.emplace_back(call.Headers.begin(), call.Headers.end());
        // The attempt is recorded first, so the sizes 1 and 2 fail and the third attempt succeeds.
        if (attempts.size() < 3) throw localserver::Error(grpc::UNAVAILABLE, "busy");
        return GetNowResponse();
    });

    const auto call = client.GetNow({});
    // The retry's timer must exist before time moves, or the advance would be lost on it and the
    // call would wait forever. The first delay ends within 500 ms and the second within another
    // second.
    clock.WaitForTimers(1);
    clock.Advance(500ms);
    clock.WaitForTimers(1);
    clock.Advance(1s);
    call.Response().Get();
    EXPECT_EQ(call.GetStatus(), grpc::OK);
    EXPECT_TRUE(call.GetHeaders().ContainsKey("zek-time"));

    client.GetNow({}, OutgoingCall::WithoutAuth()).Response().Get();
    CallOptions options;
    options.Headers.Add("zek-nonce", "mine");
    client.GetNow({}, options).Response().Get();

    // Three attempts of the first call and one for each of the other two.
    ASSERT_EQ(attempts.size(), 5);
    const std::string nonce = attempts[0]["zek-nonce"];
    EXPECT_EQ(nonce.size(), 36);
    // The columns are the nonce, the number of earlier attempts and the credential. Retries of one
    // call keep its nonce and count up from an absent header to "1" and "2".
    const std::array<std::string, 3> expected[] = {{nonce, "", "Bearer 1"},
                                                   {nonce, "1", "Bearer 1"},
                                                   {nonce, "2", "Bearer 1"},
                                                   {attempts[3]["zek-nonce"], "", ""},
                                                   {"mine", "", "Bearer 1"}};
    for (size_t i = 0; i < attempts.size(); ++i) {
        // Not const, because `operator[]` inserts an empty string for a missing header, which is
        // how "" in the table stands for absent.
        auto& headers = attempts[i];
        EXPECT_EQ((std::array{headers["zek-nonce"], headers["grpc-previous-rpc-attempts"],
                              headers["authorization"]}),
                  expected[i]);
        EXPECT_EQ(headers["additional"], "yes");
        // The mark that suppresses the credential is for the client's own use and must not reach
        // the server.
        EXPECT_FALSE(headers.contains("zek-skip-auth"));
    }
    EXPECT_NE(attempts[3]["zek-nonce"], nonce);
}

struct NoGold : CustomException {
    using Base = CustomException;
    explicit NoGold(const StatusErrorDetails& details)
        : CustomException("gold: " + std::to_string(details.code())) {}
};

// The server answers with the timeout's status, which the client must treat as final.
TEST_F(RootTest, DoesNotRetryAfterATimeout) {
    Start({});
    std::atomic<int> asked = 0;
    Handle([&](const GetNowRequest&, localserver::Call&) -> GetNowResponse {
        // Lets the whole answer timeout pass while the first attempt is still being handled.
        if (++asked == 1) clock.Advance(root->Config().AnswerTimeout);
        throw localserver::Error(grpc::DEADLINE_EXCEEDED, "");
    });
    const base::Task<GetNowResponse> response = client.GetNow({}).Response();
    while (!response.IsDone()) {
        // Time moves only after the server has the call, so that the timeout can't strike earlier.
        // It then keeps moving so that a retry, if one were scheduled, would fire and raise
        // `asked` to 2.
        if (asked > 0) clock.Advance(10ms);
        std::this_thread::yield();
    }
    EXPECT_TRUE(response.Error());
    EXPECT_EQ(asked, 1) << "the call must not be repeated after a timeout";
}

TEST_F(RootTest, TurnsErrorDetailsIntoTypedErrors) {
    Start({CreateManager<Passport>});
    root->RegisterException<StatusErrorDetails>(
        [](const auto&, const StatusErrorDetails& details) { return NoGold(details); });
    // A second converter for the same type must have no effect, since the first match is used.
    root->RegisterException<StatusErrorDetails>([](const auto&, const StatusErrorDetails&) {
        return CustomException("the second converter");
    });

    StatusErrorDetails gold;
    gold.set_code(7);
    LocalizedErrorDetails text;
    text.set_localized_message("Zu spät");
    // No converter is registered for this type, so it ends as a `GenericErrorException` with the
    // status message "no".
    const AuthenticationErrorDetails unknown;
    using localserver::Error;
    // Each case has the server's failure, the exact type expected and its message. The localized
    // case relies on the converter that `Root::Create` registers. The last has two details, which
    // appear in the order in which they were attached.
    const std::tuple<Error, const std::type_info*, std::string> cases[] = {
        {Error(grpc::NOT_FOUND, "no").With(gold), &typeid(NoGold), "gold: 7"},
        {Error(grpc::NOT_FOUND, "no").With(text), &typeid(LocalizedErrorException), "Zu spät"},
        {Error(grpc::NOT_FOUND, "no").With(unknown), &typeid(GenericErrorException), "no"},
        {Error(grpc::NOT_FOUND, "no").With(unknown).With(gold), &typeid(MultiErrorException),
         "multiple errors: [no, gold: 7]"},
    };
    for (const auto& [failure, type, message] : cases) {
        Handle([&](const GetNowRequest&, localserver::Call&) -> GetNowResponse { throw failure; });
        try {
            client.GetNow({}).Response().Get();
            // Reached only if the call succeeds, which is wrong in every case.
            ADD_FAILURE() << message;
        } catch (const std::exception& error) {
            // `typeid` of a reference gives the thrown object's own type, so a subclass or base
            // class wouldn't pass.
            EXPECT_EQ(typeid(error), *type);
            EXPECT_EQ(error.what(), message);
        }
    }

    // An error that the client itself raises is final too, and nothing is sent.
    Handle([&](const GetNowRequest&, localserver::Call&) -> GetNowResponse {
        ADD_FAILURE() << "sent";
        return {};
    });
    // From now on the interceptor throws before the request leaves the client.
    root->MustGetManagerOfType<Passport>().Lost = true;
    EXPECT_THROW(client.GetNow({}).Response().Get(), CustomException);
}

// Copying fills in the services that are null and keeps the rest: `Downloader` must still be the
// same object.
TEST(Config, ACopyReplacesMissingServicesByDefaults) {
    Config config;
    config.Keychain = nullptr;
    config.CacheFactory = nullptr;
    const auto downloader = config.Downloader;
    config.AdditionalHeaders["a"] = "1";
    const Config copy = config;
    EXPECT_TRUE(copy.Keychain && copy.CacheFactory && copy.LoggerFactory);
    EXPECT_EQ(copy.Downloader, downloader);
    EXPECT_EQ(copy.AdditionalHeaders, config.AdditionalHeaders);
}

// A reply header or error details that can't be parsed must not turn into failures of their own.
TEST_F(RootTest, SurvivesMalformedHeadersAndDetails) {
    Start({CreateManager<ClockManager>});
    std::atomic<int> calls = 0;
    Handle([&](const GetNowRequest&, localserver::Call& call) {
        ++calls;
        // "noon" isn't a number. The call must still succeed, and on its first attempt.
        call.ReplyHeaders.emplace_back("zek-time", "noon");
        return GetNowResponse();
    });
    client.GetNow({}).Response().Get();
    EXPECT_EQ(calls, 1);

    // A lone 0xff byte begins a protobuf varint that never ends, so the status can't be parsed.
    const auto garbage = std::make_exception_ptr(
        RpcException(grpc::INTERNAL, "", Metadata({{"grpc-status-details-bin", "\xff"}})));
    // Exception pointers are equal only if they refer to the same object, so this proves that the
    // original came back.
    EXPECT_EQ(root->ConvertException(garbage), garbage);
}

// Leaves a unary call and a stream open, then checks that the shutdown ends both and what remains
// usable afterwards.
TEST_F(RootTest, ShutsDownWithCallsInFlight) {
    Start({CreateManager<ClockManager>});
    std::promise<void> held, opened;
    Handle([&](const GetNowRequest&, localserver::Call& call) {
        // Keeps the call open although the handler returns, so only the shutdown can end it.
        call.Hold();
        held.set_value();
        return GetNowResponse();
    });
    server.HandleDuplex(NotificationsServiceMethods::Stream,
                        [&](const auto&) { opened.set_value(); });

    const auto call = client.GetNow({});
    std::promise<std::exception_ptr> streamEnded;
    const auto stream = NotificationsServiceClient{root->CallInvoker()}.Stream();
    const auto subscription = StreamReadUtils::Observe(stream).Subscribe(
        [] {}, [&](const std::exception_ptr& error) { streamEnded.set_value(error); });
    // Without these waits, the shutdown could begin before the calls have reached the server.
    held.get_future().wait();
    opened.get_future().wait();
    EXPECT_FALSE(root->IsIdle());
    // A weak pointer, so that the test itself doesn't keep the manager alive.
    const auto manager = root->MustGetManagerOfType<ClockManager>().weak_from_this();

    root->Shutdown().Get();
    EXPECT_THROW(call.Response().Get(), RpcException);
    EXPECT_TRUE(streamEnded.get_future().get());
    EXPECT_TRUE(root->IsIdle());
    EXPECT_EQ(root->CallInvoker(), nullptr);
    EXPECT_EQ(root->GetManagerOfType<ClockManager>(), nullptr);
    // `client` still has its own reference to the closed invoker, so a late call fails with an
    // ordinary error.
    EXPECT_THROW(client.GetNow({}), RpcException);

    // The shutdown only hides managers from lookups; they are destroyed when the last reference to
    // the root goes.
    EXPECT_FALSE(manager.expired());
    root = nullptr;
    EXPECT_TRUE(manager.expired());
}

// Checks what can be found at each stage, so it must be configured before `Passport`. The failed
// lookup in the constructor also caches an empty result, and `Init` succeeds only because adding
// `Passport` clears it.
class Login : public Manager, public LoginCallbacks {
public:
    explicit Login(platform::Root& root) : Manager(root, "login") {
        EXPECT_FALSE(root.GetManagerOfType<Passport>());
    }
    void Init() override { EXPECT_TRUE(Root().GetManagerOfType<Passport>()); }
    base::Task<> OnLogin() override { co_return; }
    base::Task<> OnLogout() override { co_return; }
    // Not a coroutine, so it throws right away instead of returning a failed task, which is the
    // case that `Root::Shutdown` catches separately.
    base::Task<> Shut() override { throw base::IoError("cannot save"); }
};

class Failing : public Login {
public:
    using Login::Login;
    // Starts a call and drops it before throwing, so the root is destroyed with a call possibly in
    // flight and its destructor has to wait for it.
    void Init() override {
        (void)ClockServiceClient{Root().CallInvoker()}.GetNow({});
        throw base::IoError("cannot load");
    }
};

TEST_F(RootTest, FindsManagersByClassAndInterface) {
    // Two instances of one class show that lookups keep the order of creation, and `Passport`
    // comes last as `Login` requires.
    Start({CreateManager<Login>, CreateManager<Login>, CreateManager<Passport>});
    const auto logins = root->GetManagersOfType<Login>();
    ASSERT_EQ(logins.size(), 2);
    EXPECT_TRUE(logins[0]->IsInitialized());
    EXPECT_EQ(root->GetManagerOfType<LoginCallbacks>(), logins[0]);
    EXPECT_EQ(root->GetManagersOfType<LoginCallbacks>().back(), logins[1]);
    try {
        root->MustGetManagerOfType<ClockManager>();
        ADD_FAILURE();
    } catch (const base::Exception& error) {
        EXPECT_STREQ(error.what(), "manager is null: ClockManager");
    }

    // A manager that fails to shut down doesn't keep the others from closing.
    EXPECT_THROW(root->Shutdown().Get(), base::IoError);
    // Both `Login` managers threw, yet the channel was closed before the error came out.
    EXPECT_EQ(root->CallInvoker(), nullptr);
    root = nullptr;
}

// The second manager's `Init` throws out of `Root::Create`, after the first was initialized and
// before `Passport` is. The fixture never receives the root, so only the root's destructor cleans
// up.
TEST_F(RootTest, FailsWithAManagersError) {
    EXPECT_THROW(
        Start({CreateManager<ClockManager>, CreateManager<Failing>, CreateManager<Passport>}),
        base::IoError);
}

}  // namespace
}  // namespace platform
