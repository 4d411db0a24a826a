#include <gtest/gtest.h>

#include "base/Clock.h"
#include "localserver/LoginService.h"
#include "localserver/Server.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "zek/services/login/game/v1/login.pb.h"

namespace platform {
namespace {

using namespace std::chrono_literals;

TEST(GuestLogin, KnowsTheDeviceAgain) {
    base::TestClock clock;
    localserver::Server server;
    server.Add<localserver::LoginService>();
    Config config;
    config.URL = server.Url();
    config.Cert = server.Authority();
    config.ManagerTypes = {CreateManager<ClockManager>, CreateManager<LoginManager>};
    const auto play = [&] {
        const auto root = Root::Create(config);
        auto& login = root->MustGetManagerOfType<LoginManager>();
        std::string player = login.Login().Get();
        EXPECT_EQ(login.LocalPlayerID(), player);
        EXPECT_FALSE(login.IsAgeRestricted());
        for (int i = 0; i < 2; ++i) {
            clock.Advance(10min);
            EXPECT_TRUE(login.GetLinkedAccounts().Get().empty());
        }
        login.Relogin().Get();
        root->Shutdown().Get();
        return player;
    };
    const std::string player = play();
    EXPECT_FALSE(player.empty());
    EXPECT_EQ(play(), player);
    config.Keychain = std::make_shared<MemoryKeychain>();
    EXPECT_NE(play(), player);
}

}  // namespace
}  // namespace platform
