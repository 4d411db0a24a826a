/*
 * Tests managers against a local server, each test with a root of its own. Some handlers capture
 * local variables by reference, so a test can change the next reply or hold a call open while it
 * does something else. Several tests join the observed values into one string, which makes a
 * missing, extra or misplaced value visible.
 */
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "base/testing/Waiting.h"
#include "localserver/AssetsService.h"
#include "localserver/DiagnosticsService.h"
#include "localserver/Server.h"
#include "performance/services/device_performance/game/v1/device_performance.methods.h"
#include "platform/assets/Any.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/core/util/AsyncItemBuffer.h"
#include "platform/data/AssetManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/services/CallToActionManager.h"
#include "platform/services/DevicePerformanceManager.h"
#include "platform/services/PxManager.h"
#include "platform/services/TestManager.h"
#include "platform/services/WorkflowsManager.h"
#include "platform/testing/TestClient.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/assets/temporal/common/workflow.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/calltoaction/common/v1/errors.pb.h"
#include "zek/services/calltoaction/game/v1/calltoaction.methods.h"
#include "zek/services/px/game/v1/px.methods.h"
#include "zek/services/test/common/test.pb.h"

namespace platform {
namespace {

class ServicesTest : public testing::Test {
protected:
    // Starts a root whose list names `others` before `T`. Call it once per test: a second call
    // would replace `root` without a shutdown. The returned reference is valid as long as the root
    // keeps the manager.
    template <class T>
    T& Start(std::vector<std::shared_ptr<Manager> (*)(Root&)> others = {}) {
        Config config;
        config.URL = server.Url();
        config.Cert = server.Authority();
        config.ManagerTypes = std::move(others);
        config.ManagerTypes.push_back(CreateManager<T>);
        root = Root::Create(config);
        return *root->GetManagerOfType<T>();
    }
    // Every test has to call `Start`, since `root` is null before it. The shutdown ends before the
    // members are destroyed, so the server still exists meanwhile.
    ~ServicesTest() override { root->Shutdown().Get(); }

    localserver::Server server;
    std::shared_ptr<Root> root;
};

TEST_F(ServicesTest, DoesNotAcknowledgeALinkTwiceAtTheSameTime) {
    using namespace zek::services::calltoaction::game::v1;
    const base::Subject<std::function<void()>> calls;
    AsyncItemBuffer held(calls);
    server.Handle(CallToActionServiceMethods::AcknowledgeCallToAction,
                  [&](const AcknowledgeCallToActionRequest& request, localserver::Call& call) {
                      // Hands the test the function that releases the answer. `held` buffers it,
                      // so it isn't lost if the call arrives before the test asks for it.
                      calls.OnNext(call.Hold());
                      if (request.url() == "bad") {
                          throw localserver::Error(grpc::NOT_FOUND, "no")
                              .With(zek::services::calltoaction::common::v1::
                                        FailedToAcknowledgeCallToActionError());
                      }
                      AcknowledgeCallToActionResponse response;
                      response.mutable_result()->set_transaction_i_d(request.url());
                      return response;
                  });
    auto& manager = Start<CallToActionManager>();
    // The second round shows that a link can be acknowledged again once its earlier call has
    // ended, whether by success or by failure.
    for (int time = 0; time < 2; ++time) {
        const auto good = manager.AcknowledgeCallToAction("good");
        const auto bad = manager.AcknowledgeCallToAction("bad");
        // The first call for "bad" is still held, so this one must fail by itself, and with a
        // different exception than the server's refusal.
        EXPECT_THROW(manager.AcknowledgeCallToAction("bad").Get(),
                     CallToActionException_AcknowledgementInProgress);
        for (int call = 0; call < 2; ++call) held.PullNextAsync().Get()();
        EXPECT_EQ(good.Get().transaction_i_d(), "good");
        EXPECT_THROW(bad.Get(), CallToActionException_FailedToAcknowledge);
    }
    // Two rounds with two releases each account for four calls, so an empty buffer shows that the
    // duplicates didn't reach the server.
    EXPECT_FALSE(held.HasBufferedItems());
}

TEST_F(ServicesTest, TheTestServiceFailsAsRequested) {
    namespace test = zek::services::test::common;
    server.Get<localserver::DiagnosticsService>();
    const auto& client = Start<TestManager>({CreateManager<AssetManager>}).Client;
    EXPECT_ANY_THROW(client.TestError({}).Response().Get());
    EXPECT_ANY_THROW(client.TestMultiErrorDetails({}).Response().Get());
    test::TestRetryRequest retry;
    retry.set_succeed_after(1);
    // The check is that nothing is thrown: a failure that a retry doesn't overcome would come out
    // of `Get`.
    client.TestRetry(retry).Response().Get();
    const std::string nonce = client.TestNonce({}).Response().Get().nonce();
    EXPECT_FALSE(nonce.empty());
    EXPECT_NE(client.TestNonce({}).Response().Get().nonce(), nonce);
    test::TestToolRequest tool;
    tool.set_input("echo");
    EXPECT_EQ(client.TestTool(tool).Response().Get().output(), "echo");
}

TEST_F(ServicesTest, FetchesTheContactOfThePlayerSupport) {
    using namespace zek::services::px::game::v1;
    FetchForSetupResponse setup;
    setup.set_customer_service_i_d("me");
    setup.mutable_customer_service_link()->set_url("https://help");
    const base::Subject<std::function<void()>> calls;
    AsyncItemBuffer held(calls);
    server.Handle(PxServiceMethods::FetchForSetup, [&](const auto&, localserver::Call& call) {
        calls.OnNext(call.Hold());
        return setup;
    });
    auto& manager = Start<PxManager>();
    // Waits until the request is at the server before the optional logout, so that the logout
    // falls between request and answer. A logout before `OnLogin` copies the counter would go
    // unnoticed.
    const auto login = [&](bool leavesBefore) {
        const auto running = manager.OnLogin();
        const auto answer = held.PullNextAsync().Get();
        if (leavesBefore) manager.OnLogout().Get();
        answer();
        running.Get();
        return manager.CustomerServiceID() + "," + manager.CustomerServiceLink();
    };
    EXPECT_EQ(login(true), ",");
    EXPECT_EQ(login(false), "me,https://help");
    manager.OnLogout().Get();
    EXPECT_EQ(manager.CustomerServiceID() + "," + manager.CustomerServiceLink(), ",https://help");
    // The handler returns `setup` as it is at the time of the call, so the next login receives no
    // link and must clear the old one.
    setup.clear_customer_service_link();
    EXPECT_EQ(login(false), "me,");
}

TEST_F(ServicesTest, FindsAWorkflowsTypeByLookupOrWildcard) {
    auto& assets = server.Add<localserver::AssetsService>();
    for (const auto& [name, lookup] : {std::pair("a", "*"), {"a", "b"}, {"c", "d"}, {"e", "f.*"}}) {
        WorkflowsManager::WorkflowType type;
        type.set_workflow_name(name);
        type.set_lookup(lookup);
        assets.Put("temporal", std::string(name) + lookup, type);
    }
    auto& manager =
        Start<WorkflowsManager>({CreateManager<ClockManager>, CreateManager<NotificationsManager>,
                                 CreateManager<AssetManager>});
    root->GetManagerOfType<AssetManager>()->OnLogin().Get();
    base::RunFramesUntil([&] {
        root->Update();
        return manager.FindWorkflowType("a") != nullptr;
    });
    // For "a.b.c" the part before the first dot leads to "a.*". "e.f.g" finds nothing, since its
    // fallback is "e.*" and not "e.f.*".
    const std::pair<const char*, const char*> cases[] = {
        {"a", "a.*"},   {"a.b", "a.b"}, {"a.x", "a.*"}, {"a.b.c", "a.*"}, {"c", ""},
        {"c.d", "c.d"}, {"c.x", ""},    {"e.f.g", ""},  {"", ""}};
    for (const auto& [id, expected] : cases) {
        const auto type = manager.FindWorkflowType(id);
        EXPECT_EQ(type ? type->workflow_name() + "." + type->lookup() : "", expected) << id;
    }
}

struct BatterySaver : IDevicePerformanceManagerSettingsProvider {
    bool IsBatterySavingEnabled() const override { return On; }
    bool On = false;
};

TEST_F(ServicesTest, ReturnsThePerformanceDataOfTheSelectedMode) {
    using namespace performance::assets::device_performance::common;
    using namespace performance::services::device_performance::game::v1;
    const auto add = [](PerformanceDatas& list, int target) {
        FPSPerformance performance;
        performance.set_f_p_s_target(target);
        *list.Add()->mutable_type_data()->mutable_data() =
            zek::assets::proto2any::common::Pack(performance);
    };
    PerformanceProfileResponse response;
    bool isDown = false;
    server.Handle(DevicePerformanceServiceMethods::GetPerformanceProfile,
                  [&](const auto&, localserver::Call&) {
                      if (isDown) throw localserver::BadRequest("down");
                      return response;
                  });
    auto& manager = Start<DevicePerformanceManager>();
    const auto saver = std::make_shared<BatterySaver>();
    manager.SetSettingsProvider(saver);
    std::string seen;
    const auto subscription = manager.PerformanceProfileAsObservable().Subscribe(
        [&](const DevicePerformanceManager::ProfilePtr& profile) {
            // Without a profile there is nothing to record: the first login below gets a reply
            // without one and leaves `seen` empty.
            if (!profile) return;
            const auto performance = profile->TryGetPerformanceData<FPSPerformance>();
            seen += profile->PeformanceProfileID() + " " +
                    (performance ? std::to_string(performance->f_p_s_target()) : "none") + ".";
        });
    const auto toggle = [&] {
        saver->On = !saver->On;
        manager.TriggerSettingChange();
    };

    manager.OnLogin().Get();
    EXPECT_EQ(seen, "");
    auto& profile = *response.mutable_profile();
    profile.set_profile_i_d("normal");
    add(*profile.mutable_performance_data(), 60);
    // A second entry of the same type: the results show 60, so the first one wins.
    add(*profile.mutable_performance_data(), 1);
    manager.OnLogin().Get();
    toggle();
    // One part comes from the login and one from the toggle. Battery saving is on by now, but
    // without a profile for it the ordinary one stays. `exchange` empties `seen` for the next
    // step.
    EXPECT_EQ(std::exchange(seen, ""), "normal 60.normal 60.");

    profile.set_battery_saving_profile_i_d("saving");
    add(*profile.mutable_battery_saving_performance_data(), 30);
    manager.OnLogin().Get();
    toggle();
    // Battery saving is still on from the last step, so the login gives "saving 30" and the toggle
    // back gives "normal 60".
    EXPECT_EQ(std::exchange(seen, ""), "saving 30.normal 60.");
    isDown = true;
    EXPECT_THROW(manager.OnLogin().Get(), base::Exception);
    isDown = false;
    EXPECT_EQ(seen, "");  // the previous profile is kept

    // If the list for battery saving has no usable entry, the ordinary list isn't used instead.
    profile.mutable_battery_saving_performance_data(0)->clear_type_data();
    // Battery saving is off again here, so the login still shows "normal 60" and just the toggle
    // reaches the list without usable data.
    manager.OnLogin().Get();
    toggle();
    EXPECT_EQ(seen, "normal 60.saving none.");
}

}  // namespace
}  // namespace platform
