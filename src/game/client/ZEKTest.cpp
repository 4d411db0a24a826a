/*
 * Runs the client against a local server and checks what the two exchange: the renewed session
 * after an absence, load times, push tokens and the performance profile. The fixture provides the
 * server, a test clock and a world, and each test creates its client through `InitRoot`. Whatever
 * the client picks up at its start or login, such as files, handlers and assets, has to be in
 * place before that. Frames don't run by themselves, so tests that wait for a reaction step the
 * world.
 */
#include "game/client/ZEK.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Files.h"
#include "base/TestFolder.h"
#include "base/WorkerPool.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/services/PushMessaging.h"
#include "game/flow/GameStateManager.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/UIMessageOperator.h"
#include "game/wiring/ConnectZEK.h"
#include "localserver/AssetsService.h"
#include "localserver/ContentServer.h"
#include "localserver/Features.h"
#include "localserver/PushNotificationsService.h"
#include "localserver/Server.h"
#include "platform/assets/Any.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "platform/services/DevicePerformanceManager.h"
#include "platform/testing/SendTelemetry.h"
#include "render/device/MxTextureMipLimiter.h"
#include "render/pipeline/MxRenderingConfig.h"
#include "trov/assets/rendering/common/rendering_performance.pb.h"
#include "ui/core/messages/PushNotificationMessages.h"
#include "zek/services/telemetry/common/v1/client_telemetry.methods.h"
#include "zek/telemetry/telemetry/client/v1/load_times.pb.h"

namespace game {
namespace {

using namespace std::chrono_literals;

// The destructor's body runs before the members are destroyed, so the client shuts down while the
// server and the world still exist. `folder` is declared first and therefore removed last, after
// everything that may use its files.
class ZEKTest : public testing::Test {
protected:
    ZEKTest() {
        UseHandlerFamilies();
        // Keeps preferences and caches of the tests out of the real folders.
        engine::Device::Current().DataPath = engine::Device::Current().CachePath = folder.Path();
        localserver::AddFeatures(server, content, {});
    }
    ~ZEKTest() override {
        ZEK::DestoryIfInitialized();
        EXPECT_FALSE(ZEK::IsInitialized());
    }

    std::shared_ptr<platform::Root> InitRoot(const GameStateContext* context = nullptr) {
        platform::Config config;
        config.URL = server.Url();
        config.Cert = server.Authority();
        // Differs from the default of 60 seconds, so the session test also shows that the config's
        // value is used.
        config.FocusRegloginTimeout = 120;
        return ConnectZEK(config, context);
    }

    const base::TestFolder folder;
    base::TestClock clock;
    localserver::Server server;
    localserver::ContentServer content;
    engine::World world;
};

TEST_F(ZEKTest, RenewsTheSessionOnlyAfterALongAbsence) {
    // Holds only if the test before has removed its instance, which the fixture's destructor
    // checks.
    EXPECT_FALSE(ZEK::IsInitialized());
    EXPECT_THROW(ZEK::Instance(), ZEK::NotInitialized);
    const auto root = InitRoot();
    UIMessageOperator::Instance();  // creates the operator, which handles the messages of `ZEK`
    auto& login = root->MustGetManagerOfType<platform::LoginManager>();
    login.Login().Get();

    // One second below the limit and exactly at it: 119 s must keep the session and 120 s must
    // renew it.
    const std::pair<base::Ticks, bool> cases[] = {{119s, false}, {120s, true}};
    for (const auto& [absence, isRenewed] : cases) {
        SCOPED_TRACE(absence.count());
        const auto before = login.ServerInfo();
        world.SetFocus(false);
        clock.Advance(absence);
        world.SetFocus(true);
        // If a renewal is expected, the loop runs until the server info changes, so a missing one
        // shows as a test that never ends. Otherwise 200 frames give an unwanted renewal the
        // chance to appear.
        for (int i = 0; isRenewed ? login.ServerInfo() == before : i < 200; ++i) {
            world.Step();
            base::WorkerPool::WaitIdle();
        }
        EXPECT_EQ(login.ServerInfo() != before, isRenewed);
    }
}

TEST_F(ZEKTest, TheFirstLoadTimeAlreadyContainsTheBuild) {
    using namespace zek::services::telemetry::common::v1;
    // Collects type and build of each load time that arrives. A single one of type `boot` from
    // build 7 gives "boot:7"; any further one would make the text longer and fail the comparison.
    std::string told;
    server.Handle(ClientTelemetryServiceMethods::SendEvents, [&](const SendEventsRequest& request,
                                                                 localserver::Call&) {
        for (const auto& event : request.events()) {
            using LoadTime = zek::telemetry::telemetry::client::v1::LoadTimesEventData;
            // Empty for events of other types, which are skipped.
            const auto load = TryUnpack<LoadTime>(event.event());
            if (!load) continue;
            told += load->load_type() + ":";
            for (const auto& entry : load->metadata()) {
                if (entry.key() == "build") told += entry.value();
            }
        }
        return SendEventsResponse();
    });
    engine::Device& device = engine::Device::Current();
    // Lets the program find the build info written below instead of its own. The path is global,
    // so it is put back at the end for the tests that follow.
    const auto contentPath = std::exchange(device.ContentPath, folder.Path());
    base::WriteFile(folder / "cloud_build_info.json",
                    R"({"build_number": 7, "commit_sha": ")" + std::string(40, 'x') + "\"}");
    GameStateContext context(GameStateManager::GetOrCreateInstance());
    // Set before the client is created, because the context is handed over with `InitRoot`.
    context.BootLoadTime = 2s;
    const auto root = InitRoot(&context);
    root->MustGetManagerOfType<platform::LoginManager>().Login().Get();
    platform::SendTelemetry(*root);
    EXPECT_EQ(told, "boot:7");
    device.ContentPath = contentPath;
}

TEST_F(ZEKTest, SendsThePushTokenToTheServer) {
    // A phone whose token the test controls: `GetToken` answers a request, and `Tokens` announces
    // a change.
    class Phone : public engine::PushMessaging {
    public:
        base::Observable<Message> Received() const override { return {}; }
        base::Task<std::string> GetToken() override { co_return Token; }
        base::Observable<std::string> TokenReceived() const override { return Tokens; }
        std::string Token = "token";
        const base::Subject<std::string> Tokens;
    };
    const auto phone = std::make_shared<Phone>();
    // Installed before `InitRoot`, so that the client meets this phone from the start.
    engine::PushMessaging::SetCurrent(phone);
    std::atomic<int> registered = 0;
    const auto registrations =
        server.Add<localserver::PushNotificationsService>().Registered().Subscribe(
            [&](const std::string& registration) {
                // The first registration must carry the old token and later ones the new token.
                // The counter is atomic because the server may report from another thread than the
                // one that waits for it.
                EXPECT_TRUE(registration.starts_with(registered++ == 0 ? "token/" : "newer/"));
            });
    UIMessageOperator::Instance();
    InitRoot()->MustGetManagerOfType<platform::LoginManager>().Login().Get();
    const auto awaitRegistration = [&](int count) {
        while (registered < count) {  // until the server has received the registration
            world.Step();
            base::WorkerPool::WaitIdle();
        }
    };
    // The same message that `ZEK` sends when the client asks for a device registration.
    ui::GameUIManager::SendUIMessage(ui::TrovRequestDeviceToken());
    awaitRegistration(1);
    // Changes the stored token along with the announcement, so both ways to learn it agree.
    phone->Tokens.OnNext(phone->Token = "newer");
    awaitRegistration(2);
}

TEST_F(ZEKTest, AppliesTheServersPerformanceProfile) {
    // A battery saver setting left by an earlier test would select the other list of the profile.
    engine::Preferences::DeleteAll();
    using namespace trov::assets::rendering::common;
    using namespace performance::assets::device_performance::common;
    // Appends an area packed as `Any` and returns the packed message, so that the caller can
    // damage it.
    const auto add = [](PerformanceDatas& list, const google::protobuf::Message& area) {
        auto& data = *list.Add()->mutable_type_data()->mutable_data();
        data = zek::assets::proto2any::common::Pack(area);
        return &data;
    };
    DevicePerformanceProfile profile;
    PostEffectsRendering effects;
    effects.set_bloom(true);
    effects.set_grain(true);
    CharactersRendering characters;
    characters.set_character_texture_memory_runtime(1000);
    // Keeps the type but spoils the content. Read as protobuf, "b" (98 = 12 * 8 + 2) starts field
    // 12 with a length, and "r" gives that length as 114, though only four bytes follow. Parsing
    // must fail.
    add(*profile.mutable_performance_data(), characters)->set_value("broken");
    add(*profile.mutable_performance_data(), effects);
    // Without this, bloom and grain would also be part of the battery saving list.
    effects.Clear();
    effects.set_vignette(true);
    add(*profile.mutable_battery_saving_performance_data(), effects);
    add(*profile.mutable_battery_saving_performance_data(), characters);
    server.Get<localserver::AssetsService>().Put("server-performance", "phone", profile);

    const auto& flags = render::MxRenderingConfig::Instance.postFxFlags;
    auto& memory = render::MxTextureMipLimiter::sCharacterTextureMemoryBudget;
    // The budget is static and may still hold a value from another test.
    memory.reset();
    const auto root = InitRoot();
    root->MustGetManagerOfType<platform::LoginManager>().Login().Get();
    // 33 = 32 + 1 are the two flags for bloom and grain. They are applied although the area before
    // them is broken, and that area leaves the budget unset.
    EXPECT_EQ(static_cast<int>(flags), 33);
    EXPECT_FALSE(memory);
    // Saving first: vignette alone gives 2, so the flags are replaced and not added up. Back to
    // normal gives 33 again, while the budget stays at 1000 because the broken area can't change
    // it.
    for (const auto& [isSaving, expected] : {std::pair{1, 2}, {0, 33}}) {
        engine::Preferences::SetInt("settings_battery_saver_on", isSaving);
        root->MustGetManagerOfType<platform::DevicePerformanceManager>().TriggerSettingChange();
        EXPECT_EQ(static_cast<int>(flags), expected);
        EXPECT_EQ(memory, 1000);
    }
    // Resets the global config, which would otherwise keep the flags for later tests.
    render::MxRenderingConfig::Instance = {};
}

}  // namespace
}  // namespace game
