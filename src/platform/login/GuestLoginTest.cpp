#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/TestFolder.h"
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
    const base::TestFolder folder;
    Config config;
    config.ManagerTypes = {CreateManager<ClockManager>, CreateManager<LoginManager>};
    const auto play = [&] {
        localserver::Server server;  // another one each time
        server.Players.Open(folder.Path());
        server.Add<localserver::LoginService>();
        config.URL = server.Url();
        config.Cert = server.Authority();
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
        const base::UtcTime installedAt = login.InstalledAt();
        root->Shutdown().Get();
        return std::pair(player, installedAt);
    };
    const auto player = play();
    EXPECT_FALSE(player.first.empty());
    EXPECT_EQ(play(), player);
    config.Keychain = std::make_shared<MemoryKeychain>();
    EXPECT_NE(play().first, player.first);
}

}  // namespace
}  // namespace platform
