#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/Files.h"
#include "base/Json.h"
#include "base/TestFolder.h"
#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/assets/AssetSystem.h"
#include "engine/assets/PackAssets.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/services/DesktopNotificationCenter.h"
#include "game/platform/ZEK.h"
#include "game/startup/GameConfig.h"
#include "game/startup/GameInitialization.h"
#include "game/steps/flow/LoadingSteps.h"
#include "localserver/ContentServer.h"
#include "localserver/Features.h"
#include "localserver/PackConfig.h"
#include "render/Renderer.h"
#include "screens/Elements.h"
#include "social/discord/client/LocalDiscordClient.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"

namespace game {

/// For tests: the whole game on a new device, with the program's content and a platform of its own.
/// A frame takes 1/60 s of the game's time.
class TestGame {
public:
    using Outputs = engine::ApplicationSettings::Outputs;

    /// `config` is the start-up config: {{"FirstGameState", "GameStateHome"}}.
    explicit TestGame(const base::Json& config, Outputs output = Outputs::None);
    ~TestGame();

    /// Runs frames for as long as `isGoingOn` says so; false if that takes too many.
    bool RunWhile(const std::function<bool()>& isGoingOn);
    /// Runs until the player is told something, and confirms it. Gives the text, title first.
    std::string ReadNotice();

    /// Called before each of those frames: whoever plays along.
    std::function<void()> EachFrame;

    const base::TestFolder Folder;

private:
    std::optional<localserver::ContentServer> _content;

public:
    localserver::Server Server;
    std::optional<engine::Application> Application;

private:
    base::Subscription _discord;
    std::optional<engine::AssetSystem> _assets;
    std::optional<ui::UserInterface> _interface;
    std::optional<render::Renderer> _renderer;
};

inline TestGame::TestGame(const base::Json& config, Outputs output) {
    const auto packed = Folder / "packed";
    localserver::PackConfig("content", packed);
    localserver::PackTexts("content", packed);
    engine::PackAssets("content", packed);
    std::filesystem::copy("content/resources/input", packed / "app/input");
    _content.emplace(packed / "server");
    localserver::AddFeatures(Server, *_content, packed / "server");

    engine::Device& device = engine::Device::Current();
    device.ContentPath = packed / "app";
    device.DataPath = Folder / "data";
    device.CachePath = Folder / "cache";
    engine::Preferences::Open(device.DataPath / "preferences.json");
    base::WriteFile(Folder / "roots.pem", Server.Authority());
    setenv("SSL_CERT_FILE", (Folder / "roots.pem").c_str(), 1);
    ZEKConfig::DefaultDevUrl = Server.Url();
    platform::Config server;
    server.URL = Server.Url();
    server.Cert = Server.Authority();
    _discord = social::LocalDiscordClient::Install(server);
    base::WriteFile(
        device.ContentPath / (std::string(GameConfigPaths::ConfigFilePathRelease) + ".data.json"),
        base::WriteJson({{"class", "GameConfigScriptObj"}, {"Config", config}}));

    Behaviour_LogoScreen::SplashTime = {};
    engine::RegisterComponents();
    Application.emplace(engine::ApplicationSettings{.Output = output});
    _assets.emplace(
        engine::AssetSettings{device.ContentPath, _content->Url(""), device.CachePath / "content"});
    _interface.emplace(*Application, ui::RegisterScreens);
    if (output != Outputs::None) _renderer.emplace(*Application).LoadResources();
    GameInitialization::OnBeforeSceneLoad();
}

inline TestGame::~TestGame() {
    GameInitialization::Shutdown();
    ZEK::DestoryIfInitialized();
    engine::NotificationCenter::SetCurrent(std::make_shared<engine::DesktopNotificationCenter>());
    unsetenv("SSL_CERT_FILE");
}

inline bool TestGame::RunWhile(const std::function<bool()>& isGoingOn) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    for (int frame = 0; frame < 100'000 || std::chrono::steady_clock::now() < end; ++frame) {
        if (EachFrame) EachFrame();
        if (!isGoingOn()) return true;
        Application->Run(1);
    }
    return false;
}

inline std::string TestGame::ReadNotice() {
    const auto notice = [] {
        const auto top = ui::ScreenManager::Instance()->TopOfOverlayStack();
        return top ? std::dynamic_pointer_cast<ui::ModalConfirmationScreenData>(top->Data)
                   : nullptr;
    };
    if (!RunWhile([&] { return !notice() || !notice()->OnConfirmClicked; })) return "";
    const auto read = notice();
    auto& screen = *ui::ScreenManager::Instance()->OverlayScreens().back();
    screen.Q("confirmation-modal__confirm-button")->Send(toolkit::ClickEvent());
    RunWhile([&] { return notice() == read; });
    return read->Title + ": " + read->Description;
}

}  // namespace game
