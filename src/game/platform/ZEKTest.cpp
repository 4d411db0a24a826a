#include "game/platform/ZEK.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/TestFolder.h"
#include "base/WorkerPool.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "localserver/ContentServer.h"
#include "localserver/Features.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"

namespace game {
namespace {

using namespace std::chrono_literals;

TEST(ZEK, RenewsTheSessionOnlyAfterALongAbsence) {
    const base::TestFolder folder;
    engine::Device::Current().DataPath = engine::Device::Current().CachePath = folder.Path();
    base::TestClock clock;
    localserver::Server server;
    localserver::ContentServer content;
    localserver::AddFeatures(server, content, {});
    engine::World world;
    EXPECT_FALSE(ZEK::IsInitialized());
    EXPECT_THROW(ZEK::Instance(), ZEK::NotInitialized);

    platform::Config config;
    config.URL = server.Url();
    config.Cert = server.Authority();
    config.FocusRegloginTimeout = 120;
    const auto root = ZEK::GetOrCreateInstance().InitRoot(config);
    auto& login = root->MustGetManagerOfType<platform::LoginManager>();
    login.Login().Get();

    const std::pair<base::Ticks, bool> cases[] = {{119s, false}, {120s, true}};
    for (const auto& [absence, isRenewed] : cases) {
        SCOPED_TRACE(absence.count());
        const auto before = login.ServerInfo();
        world.SetFocus(false);
        clock.Advance(absence);
        world.SetFocus(true);
        for (int i = 0; isRenewed ? login.ServerInfo() == before : i < 200; ++i) {
            world.Step();
            base::WorkerPool::WaitIdle();
        }
        EXPECT_EQ(login.ServerInfo() != before, isRenewed);
    }
    ZEK::DestoryIfInitialized();
    EXPECT_FALSE(ZEK::IsInitialized());
}

}  // namespace
}  // namespace game
