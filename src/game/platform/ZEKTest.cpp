/*
 * Tests the platform client against a local server that the fixture owns. Time, focus and frames
 * are driven by hand: a test changes the clock or sends a message, then steps the world and waits
 * for the worker pool until the effect shows.
 */
#include "game/platform/ZEK.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/TestFolder.h"
#include "base/WorkerPool.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/services/PushMessaging.h"
#include "game/operators/UIMessageOperator.h"
#include "localserver/ContentServer.h"
#include "localserver/Features.h"
#include "localserver/PushNotificationsService.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "ui/core/messages/PushNotificationMessages.h"

namespace game {
namespace {

using namespace std::chrono_literals;

class ZEKTest : public testing::Test {
protected:
    ZEKTest() {
        // Both paths lead to the fixture's own folder, so tests don't find each other's files.
        engine::Device::Current().DataPath = engine::Device::Current().CachePath = folder.Path();
        localserver::AddFeatures(server, content, {});
    }
    ~ZEKTest() override {
        // The client ends here, in the destructor's body, while the server, clock and world that
        // it uses still exist. Members are destroyed only afterwards.
        ZEK::DestoryIfInitialized();
        EXPECT_FALSE(ZEK::IsInitialized());
    }

    std::shared_ptr<platform::Root> InitRoot() {
        platform::Config config;
        config.URL = server.Url();
        config.Cert = server.Authority();
        // The cases of the session test lie on both sides of this value.
        config.FocusRegloginTimeout = 120;
        return ZEK::GetOrCreateInstance().InitRoot(config);
    }

    const base::TestFolder folder;
    base::TestClock clock;
    localserver::Server server;
    localserver::ContentServer content;
    engine::World world;
};

TEST_F(ZEKTest, RenewsTheSessionOnlyAfterALongAbsence) {
    EXPECT_FALSE(ZEK::IsInitialized());
    EXPECT_THROW(ZEK::Instance(), ZEK::NotInitialized);
    const auto root = InitRoot();
    UIMessageOperator::Instance();  // answers
    auto& login = root->MustGetManagerOfType<platform::LoginManager>();
    login.Login().Get();

    // An absence of 119 is just below the timeout of 120 and keeps the session, while exactly 120
    // already renews it.
    const std::pair<base::Ticks, bool> cases[] = {{119s, false}, {120s, true}};
    for (const auto& [absence, isRenewed] : cases) {
        SCOPED_TRACE(absence.count());
        const auto before = login.ServerInfo();
        world.SetFocus(false);
        clock.Advance(absence);
        world.SetFocus(true);
        // An expected renewal is awaited for as many steps as it needs. That none happens can only
        // be shown by giving it time, here 200 steps.
        for (int i = 0; isRenewed ? login.ServerInfo() == before : i < 200; ++i) {
            world.Step();
            base::WorkerPool::WaitIdle();
        }
        EXPECT_EQ(login.ServerInfo() != before, isRenewed);
    }
}

TEST_F(ZEKTest, TellsTheServerHowToReachTheDevice) {
    // Supplies a fixed token through GetToken alone, as both observables are default ones.
    class Phone : public engine::PushMessaging {
    public:
        base::Observable<Message> Received() const override { return {}; }
        base::Task<std::string> GetToken() override { co_return "token"; }
        base::Observable<std::string> TokenReceived() const override { return {}; }
    };
    engine::PushMessaging::SetCurrent(std::make_shared<Phone>());
    // Atomic, so that the callback may set it on another thread than the one that polls it.
    std::atomic<bool> isRegistered = false;
    const auto registrations =
        server.Add<localserver::PushNotificationsService>().Registered().Subscribe(
            [&](const std::string& registration) {
                // The part before the slash must be the token from Phone::GetToken.
                isRegistered = registration.starts_with("token/");
            });
    // The operator subscribes when it is created, so this has to come before the message is sent.
    UIMessageOperator::Instance();
    InitRoot()->MustGetManagerOfType<platform::LoginManager>().Login().Get();
    ui::GameUIManager::SendUIMessage(ui::TrovRequestDeviceToken());
    while (!isRegistered) {  // for as long as the server takes
        world.Step();
        base::WorkerPool::WaitIdle();
    }
}

}  // namespace
}  // namespace game
