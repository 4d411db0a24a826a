#include "game/startup/GameInitialization.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/ScopeGuard.h"
#include "base/TestFolder.h"
#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetSystem.h"
#include "engine/assets/PackAssets.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "game/platform/ZEK.h"
#include "game/startup/GameConfig.h"
#include "game/states/GameStateManager.h"
#include "localserver/ContentServer.h"
#include "localserver/Features.h"
#include "localserver/PackConfig.h"
#include "platform/core/Root.h"
#include "platform/localization/ClientStringsManager.h"
#include "platform/login/LoginManager.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

TEST(GameInitialization, LeadsFromTheStartToTheLoginAndHome) {
    const base::TestFolder folder;
    localserver::PackConfig("content", folder / "packed");
    localserver::PackTexts("content", folder / "packed");
    engine::PackAssets("content", folder / "packed");
    localserver::ContentServer content(folder / "packed/server");
    localserver::Server server;
    localserver::AddFeatures(server, content, folder / "packed/server");

    // A new device.
    engine::Device& device = engine::Device::Current();
    device.ContentPath = folder / "packed/app";
    device.DataPath = folder / "data";
    device.CachePath = folder / "cache";
    engine::Preferences::Open(device.DataPath / "preferences.json");
    base::WriteFile(folder / "roots.pem", server.Authority());
    setenv("SSL_CERT_FILE", (folder / "roots.pem").c_str(), 1);
    const base::ScopeGuard unset([] { unsetenv("SSL_CERT_FILE"); });
    ZEKConfig::DefaultDevUrl = server.Url();
    base::WriteFile(
        device.ContentPath / (std::string(GameConfigPaths::ConfigFilePathRelease) + ".data.json"),
        R"({"class": "GameConfigScriptObj", "Config": {"FirstGameState": "GameStateLaunch"}})");

    engine::RegisterComponents();
    engine::Application application({.Output = engine::ApplicationSettings::Outputs::None});
    const engine::AssetSystem assets(
        {device.ContentPath, content.Url(""), device.CachePath / "content"});
    const ui::UserInterface interface(application);
    GameInitialization::OnBeforeSceneLoad();
    ASSERT_EQ(GameInitialization::State(), GameInitialization::States::Initialized);

    ui::InputScript player(base::ReadFile("content/resources/input/NewPlayer.taps"));
    std::vector<std::string> states;
    const auto* const manager = GameStateManager::Instance();
    for (int frame = 0; frame < 100'000 && manager->IsTransitioning(); ++frame) {
        player.Play(application.World().Input);
        application.Run(1);
        const std::string& state = manager->CurrentStateName();
        if (states.empty() || states.back() != state) states.push_back(state);
    }
    EXPECT_EQ(states,
              (std::vector<std::string>{"GameStateBoot", "GameStateLaunch", "GameStateHome"}));
    EXPECT_TRUE(ZEKUtils::IsLoggedIn());
    EXPECT_EQ(application.World().ActiveScene().Name(), "home");
    EXPECT_EQ(platform::ClientStringsManager::Get().GetStringForID("ID_COMMON_BOOT_BASE_LOADING"),
              "Loading");
    EXPECT_NE(ui::ScreenManager::Instance(), nullptr);

    GameInitialization::Shutdown();
    ZEK::DestoryIfInitialized();
}

}  // namespace
}  // namespace game
