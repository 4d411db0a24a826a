#include <cstdlib>
#include <cstring>
#include <iostream>

#include "base/Exception.h"
#include "base/Files.h"
#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetSystem.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "platform/core/ClockManager.h"
#include "platform/core/FileKeychain.h"
#include "platform/core/Root.h"
#include "platform/core/storage/FileCache.h"
#include "platform/data/AssetManager.h"
#include "platform/data/ClientConfigsManager.h"
#include "platform/localization/ClientStringsAssetManager.h"
#include "platform/localization/LocalizationManager.h"
#include "platform/login/LoginManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "platform/push/PushNotificationsManager.h"
#include "platform/services/ClientTelemetryManager.h"
#include "platform/services/DevicePerformanceManager.h"
#include "platform/services/PxManager.h"
#include "platform/services/WorkflowsManager.h"

namespace {

struct Arguments {
    bool Headless = false;
    int Frames = -1;
    std::string Screenshot;
    std::string Server;
    std::string Content;
};

Arguments Parse(int count, char** values) {
    Arguments arguments;
    for (int i = 1; i < count; ++i) {
        const std::string name = values[i];
        const auto value = [&]() -> std::string {
            if (i + 1 == count) throw base::ArgumentError(name + " needs a value");
            return values[++i];
        };
        if (name == "--headless") {
            arguments.Headless = true;
        } else if (name == "--frames") {
            arguments.Frames = std::atoi(value().c_str());
        } else if (name == "--screenshot") {
            arguments.Screenshot = value();
        } else if (name == "--server") {
            arguments.Server = value();
        } else if (name == "--content") {
            arguments.Content = value();
        } else {
            throw base::ArgumentError(
                "Unknown argument " + name +
                "\nUse: trov [--headless] [--frames N] [--screenshot FILE.png] [--server URL] "
                "[--content URL]");
        }
    }
    if (!arguments.Screenshot.empty() && !arguments.Headless) {
        throw base::ArgumentError("--screenshot needs --headless");
    }
    return arguments;
}

std::shared_ptr<platform::Root> Connect(const std::string& url) {
    platform::Config config;
    config.URL = url;
    config.Keychain = std::make_shared<platform::FileKeychain>(engine::Device::Current().DataPath /
                                                               "keychain.json");
    config.CacheFactory =
        std::make_shared<platform::FileCacheFactory>(engine::Device::Current().CachePath);
    config.ManagerTypes = {platform::CreateManager<platform::ClockManager>,
                           platform::CreateManager<platform::LoginManager>,
                           platform::CreateManager<platform::NotificationsManager>,
                           platform::CreateManager<platform::AssetManager>,
                           platform::CreateManager<platform::ClientConfigsManager>,
                           platform::CreateManager<platform::ClientStringsAssetManager>,
                           platform::CreateManager<platform::LocalizationManager>,
                           platform::CreateManager<platform::ClientTelemetryManager>,
                           platform::CreateManager<platform::PlayerProfileManager>,
                           platform::CreateManager<platform::PxManager>,
                           platform::CreateManager<platform::WorkflowsManager>,
                           platform::CreateManager<platform::PushNotificationsManager>,
                           platform::CreateManager<platform::DevicePerformanceManager>};
    auto root = platform::Root::Create(std::move(config));
    root->StartUpdateTask();
    return root;
}

base::Task<> ShowHome() {
    co_await engine::AddressableManager::Instance().EnsureInitializationStarted();
    const auto home = engine::AssetSystem::Current().LoadScene("Assets/Scenes/home.norvu");
    co_await home.Task();
    if (home.Error()) std::rethrow_exception(home.Error());
}

void Run(const Arguments& arguments) {
    using Outputs = engine::ApplicationSettings::Outputs;
    engine::Preferences::Open(engine::Device::Current().DataPath / "preferences.json");
    engine::Application application(
        {.Output = arguments.Headless ? Outputs::Offscreen : Outputs::Window});

    const engine::Device& device = engine::Device::Current();
    engine::RegisterComponents();
    engine::AssetSystem assets(
        {device.ContentPath, arguments.Content, device.CachePath / "content"});
    const base::Task<> shown = ShowHome();

    // There is no game to start yet.
    std::shared_ptr<platform::Root> root;
    base::Task<std::string> player;
    if (!arguments.Server.empty()) {
        root = Connect(arguments.Server);
        player = root->MustGetManagerOfType<platform::LoginManager>().Login();
    }
    while (!shown.IsDone()) application.Run(1);
    shown.Get();
    const int frames = arguments.Frames >= 0 ? arguments.Frames : 120;
    application.Run(frames);
    std::cout << "Ended after " << application.World().Clock.frame
              << " frames: the game itself isn't built yet.\n";
    if (root) {
        std::cout << "Logged in as player " << player.Get() << ".\n";
        root->Shutdown().Get();
    }
    if (!arguments.Screenshot.empty()) {
        base::WriteFile(arguments.Screenshot, engine::EncodePng(application.ReadScreen()));
    }
}

}  // namespace

int main(int count, char** values) {
    try {
        Run(Parse(count, values));
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "trov: " << error.what() << "\n";
        return 1;
    }
}
