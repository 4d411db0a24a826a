/*
 * Builds a complete game inside a test process and drives it frame by frame against a server in
 * the same process. The constructor points process-wide state (the current device, the
 * preferences, an environment variable and static settings) at the test's folder and server, then
 * creates the application, the assets and the interface, and starts the game last. Because that
 * state is shared, two games must not exist at the same time. Frames run through RunWhile, which
 * ReadNotice also uses to wait.
 */
#include "game/startup/GameTesting.h"

#include "base/Files.h"
#include "engine/Components.h"
#include "engine/assets/PackAssets.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/services/DesktopNotificationCenter.h"
#include "game/client/ZEK.h"
#include "game/config/GameConfig.h"
#include "game/startup/GameInitialization.h"
#include "game/states/GameStateHome.h"
#include "game/steps/flow/LoadingSteps.h"
#include "localserver/Features.h"
#include "localserver/PackConfig.h"
#include "screens/Elements.h"
#include "social/discordclient/LocalDiscordClient.h"
#include "ui/Elements.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"

namespace game {

namespace {

/// The program's content, packed once for all tests.
struct Packed : base::TestFolder {
    Packed() {
        localserver::PackConfig("content", Path());
        localserver::PackTexts("content", Path());
        engine::PackAssets("content", Path());
        std::filesystem::copy("content/resources/input", Path() / "app/input");
    }
};

// The static local is built by the first call, so later games in the same process reuse the folder
// instead of packing again.
const std::filesystem::path& PackedContent() {
    static const Packed packed;
    return packed.Path();
}

}  // namespace

base::Json TestGame::AtHome() {
    return {{"FirstGameState", GameStateHome::StateName}, {"Debug", {{"SkipTutorials", true}}}};
}

TestGame::TestGame(const base::Json& config, Outputs output)
    : _content(PackedContent() / "server") {
    localserver::AddFeatures(Server, _content, PackedContent() / "server");

    engine::Device& device = engine::Device::Current();
    device.ContentPath = PackedContent() / "app";
    device.DataPath = Folder / "data";
    device.CachePath = Folder / "cache";
    engine::Preferences::Open(device.DataPath / "preferences.json");
    // The server's certificate comes from its own authority. OpenSSL reads its trusted roots from
    // the file that SSL_CERT_FILE names, so the file must exist before the first request.
    base::WriteFile(Folder / "roots.pem", Server.Authority());
    setenv("SSL_CERT_FILE", (Folder / "roots.pem").c_str(), 1);
    ZEKConfig::DefaultDevUrl = Server.Url();
    platform::Config server;
    server.URL = Server.Url();
    server.Cert = Server.Authority();
    _discord = social::LocalDiscordClient::Install(server);
    // The packed folder is shared by all games of the process, so each game puts its own start-up
    // config in place of the previous one.
    base::WriteFile(
        device.ContentPath / (std::string(GameConfigPaths::ConfigFilePathRelease) + ".data.json"),
        base::WriteJson({{"class", "GameConfigScriptObj"}, {"Config", config}}));

    Behaviour_LogoScreen::SplashTime = {};
    engine::RegisterComponents();
    Application.emplace(engine::ApplicationSettings{.Output = output});
    _assets.emplace(
        engine::AssetSettings{device.ContentPath, _content.Url(""), device.CachePath / "content"});
    _interface.emplace(*Application, std::vector<ui::UserInterface::Elements>{ui::RegisterElements,
                                                                              ui::RegisterScreens});
    if (output != Outputs::None) _renderer.emplace(*Application).LoadResources();
    GameInitialization::OnBeforeSceneLoad();
}

// Shuts the game down while its application, assets and interface still exist. The members are
// destroyed after this body, in reverse order of declaration.
TestGame::~TestGame() {
    GameInitialization::Shutdown();
    ZEK::DestoryIfInitialized();
    engine::NotificationCenter::SetCurrent(std::make_shared<engine::DesktopNotificationCenter>());
    unsetenv("SSL_CERT_FILE");
}

bool TestGame::RunWhile(const std::function<bool()>& isGoingOn) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    for (int frame = 0; frame < 100'000 || std::chrono::steady_clock::now() < end; ++frame) {
        // The hook runs before the check, so it is called once even if nothing is going on, though
        // no frame runs then.
        if (EachFrame) EachFrame();
        if (!isGoingOn()) return true;
        Application->Run(1);
    }
    return false;
}

FrameClock::FrameClock(TestGame& game) {
    // The hook keeps a pointer to this clock and stays installed, so the game must not run frames
    // through RunWhile once the clock is gone.
    game.EachFrame = [this, others = game.EachFrame] {
        const auto now = std::chrono::steady_clock::now();
        const auto passed = std::chrono::duration_cast<base::Ticks>(now - _lastFrame);
        _lastFrame = now;
        // A frame that took 250 ms counts as 16 ms, and one that took 5 ms counts as 5 ms.
        Clock.Advance(std::min<base::Ticks>(passed, std::chrono::milliseconds(16)));
        if (others) others();
    };
}

std::string TestGame::ReadNotice() {
    const auto notice = [] {
        const auto top = ui::ScreenManager::Instance()->TopOfOverlayStack();
        return top ? std::dynamic_pointer_cast<ui::ModalConfirmationScreenData>(top->Data)
                   : nullptr;
    };
    // A dialog counts only once its confirm handler is set. If none appears in time, the text is
    // empty.
    if (!RunWhile([&] { return !notice() || !notice()->OnConfirmClicked; })) return "";
    const auto read = notice();
    auto& screen = *ui::ScreenManager::Instance()->OverlayScreens().back();
    screen.Q("confirmation-modal__confirm-button")->Send(toolkit::ClickEvent());
    RunWhile([&] { return notice() == read; });
    return read->Title + ": " + read->Description;
}

}  // namespace game
