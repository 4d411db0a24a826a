/*
 * Runs the download steps against a local server and checks what the player sees and what
 * telemetry reports. Flow builds the device, server, services and client; its Run method ticks a
 * step frame by frame, answers dialogs from Clicks and then sends the telemetry, which the
 * server's handler turns into the text in Told. Most cases are table rows that compare Seen and
 * Told with expected strings. Two tests check through weak pointers that a step leaves no owner
 * behind, and the last two test URL rewriting and the server's download config without a Flow.
 */
#include <gtest/gtest.h>

#include <deque>

#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/MainThread.h"
#include "base/Text.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/ContentTesting.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "game/client/ZEK.h"
#include "game/config/GameConfig.h"
#include "game/downloads/Behaviour_AskForDownload.h"
#include "game/downloads/DownloadGameService.h"
#include "game/downloads/DownloadStrings.h"
#include "game/flow/GameStateManager.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/wiring/ConnectZEK.h"
#include "localserver/AssetsService.h"
#include "localserver/LoginService.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "norvu_ui/assets/corvane/client/download.pb.h"
#include "norvu_ui/services/corvane/common/v1/fail_download.pb.h"
#include "norvu_ui/telemetry/corvane/client/asset_download_failed.pb.h"
#include "platform/assets/Any.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/testing/SendTelemetry.h"
#include "platform/testing/TestClient.h"
#include "screens/ScreensTesting.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/SimpleDialogData.h"
#include "zek/services/telemetry/common/v1/client_telemetry.methods.h"

namespace game {
namespace {

using localserver::Fault;
using namespace norvu_ui::telemetry::corvane::client;
using namespace zek::services::telemetry::common::v1;
using enum BehaviourStatus;

/// Replaces all screens. The test answers dialogs through their data.
struct AnyDialog : ui::Screen<ui::ScreenData> {};

/// Returns the program's content with two additional bundles, one of which takes some time to
/// download.
std::filesystem::path ContentWithMore() {
    // Both statics are initialized on the first call, in this order, so the folder exists when the
    // lambda fills it. Later calls return the same folder with the same random file.
    static const base::TestFolder folder;
    static const bool once = [] {
        std::filesystem::copy("content", folder.Path(), std::filesystem::copy_options::recursive);
        base::Json rules = base::ParseJson(base::ReadFile(folder / "assets.json"));
        rules["bundles"]["large"] = {"large/"};
        rules["bundles"]["small"] = {"small/"};
        rules["labels"].erase("DownloadSim");
        base::WriteFile(folder / "assets.json", base::WriteJson(rules));
        // Random bytes hardly compress: the 400,000 hex digits still need about 200,000 bytes, so
        // the bundle stays large whatever compression is used. The other file has only five bytes.
        base::WriteFile(folder / "large/b.txt", base::ToHex(base::RandomBytes(200'000)));
        base::WriteFile(folder / "small/a.txt", "hello");
        return true;
    }();
    return once ? folder.Path() : "";
}

/// A new device with a player who is logged in and answers dialogs, a server with content, and a
/// record of the reported telemetry.
class Flow {
public:
    /// `launchKeys` are the keys of the server's download set "launch". If they are empty, there is
    /// no such set.
    explicit Flow(const std::vector<std::string>& launchKeys = {"large/b"}, bool login = true) {
        UseHandlerFamilies();
        engine::Preferences::DeleteAll();
        engine::Device& device = engine::Device::Current();
        // Shared by all tests, because creating a new key takes time.
        static const base::TestFolder data;
        device.DataPath = device.CachePath = data.Path();

        auto& assets = _server.Add<localserver::AssetsService>();
        // Without this entry the server knows no set "launch", which the "no set" case needs in
        // order to see the step fail.
        if (!launchKeys.empty()) {
            norvu_ui::assets::corvane::client::Download launch;
            launch.set_i_d("launch");
            for (const auto& key : launchKeys) launch.add_keys(key);
            assets.Put("corvane", "launch", launch);
        }
        _server.Add<localserver::LoginService>(
            [&assets](const std::string& language) { return assets.Index(language); });
        _server.Handle(ClientTelemetryServiceMethods::SendEvents,
                       [this](const SendEventsRequest& request, localserver::Call&) {
                           for (const auto& event : request.events()) Hear(event.event());
                           return SendEventsResponse();
                       });

        _interface.Interface.Documents().Registry().Add<AnyDialog>();
        _screens = &_interface.AddScreens();

        _services.AddService(GameStateManager::GetOrCreateInstance());
        _services.AddService(DownloadGameService::Create());
        _services.Initialize(std::make_shared<GameConfig>());
        engine::ServiceLocator::Initialize(&_services);

        platform::Config config;
        config.URL = _server.Url();
        config.Cert = _server.Authority();
        const auto root = ConnectZEK(config);
        // Waits for the login to finish, so that the test body starts with a player who is logged
        // in.
        if (login) root->MustGetManagerOfType<platform::LoginManager>().Login().Get();
    }
    ~Flow() {
        // Tears down in the reverse order of the constructor: first the client, then the locator's
        // pointer to _services, and only then the services themselves. The preferences are deleted
        // here as well as at the start, so a confirmed version stored by one test can't change
        // what the next one sees.
        ZEK::DestoryIfInitialized();
        engine::ServiceLocator::Initialize(nullptr);
        _services.Shutdown();
        engine::Preferences::DeleteAll();
    }

    DownloadGameService& Service() { return _services.GetService<DownloadGameService>(); }

    // Ticks the step until it is no longer Running or the application quits. Each round runs one
    // frame and answers at most one dialog, so a step that shows several dialogs gets its clicks
    // over several rounds. The returned status is the one from the last tick.
    BehaviourStatus Run(BehaviourNode& step) {
        GameStateContext& context = GameStateManager::Instance()->Context();
        while (step.Tick(context) == Running && !_interface.Application.World().HasQuit()) {
            _interface.Application.Run(1);
            AnswerDialog();
        }
        // The tests compare Told right after Run returns, so the events must have reached the
        // server's handler by then.
        platform::SendTelemetry(*ZEK::CurrentRoot());
        return step.Status();
    }

    void Frame() { _interface.Application.Run(1); }

    // Declared before _interface, whose initializer calls Served.Settings().
    engine::Content Served{ContentWithMore()};
    std::deque<std::string> Clicks;     ///< labels of the buttons that the player will click
    std::function<void()> BeforeClick;  ///< called before each click
    std::vector<std::string> Seen;      ///< labels of the buttons of each dialog
    // Telemetry as text, one entry per event, written by Hear. Declared before _server, so it
    // outlives the server whose handler appends to it.
    std::string Told;

private:
    void AnswerDialog() {
        const auto top = _screens->TopOfOverlayStack();
        const auto dialog =
            top ? std::dynamic_pointer_cast<ui::SimpleDialogData>(top->Data) : nullptr;
        // A dialog can stay on screen for several frames, and the same buttons mean that it was
        // already answered. The comparison isn't by label: the case with the full disk gets two
        // dialogs with equal labels, and both are recorded and answered.
        if (!dialog || dialog->Buttons() == _answered) return;
        _answered = dialog->Buttons();
        std::vector<std::string> labels;
        for (const auto& button : _answered) labels.push_back(button->LabelText());
        Seen.push_back(base::Join(labels, " "));
        // Runs before the click, so that a test can repair the fault before Retry starts the next
        // attempt.
        if (BeforeClick) BeforeClick();
        // A dialog that the test didn't plan for fails here, with its button labels as the
        // message.
        ASSERT_FALSE(Clicks.empty()) << Seen.back();
        // Loops over a copy, so the list stays intact whatever a click handler does to the dialog.
        for (const auto& button : ui::StandardButtons(_answered)) {
            if (button->LabelText() == Clicks.front()) button->OnClick(*button);
        }
        Clicks.pop_front();
    }

    // Adds one entry for each of three event types and ignores other events. The parts are joined
    // without extra spaces: a successful download named "launch" ends as "complete launchdone, ",
    // one without a name as "complete done, ", and a failed one without a name as "complete , ".
    // An ask event has either a prompt or a skip reason, as in "ask first, " or "skip too_small,
    // ".
    void Hear(const zek::assets::proto2any::common::Any& event) {
        if (const auto failed = TryUnpack<AssetDownloadFailedEventData>(event)) {
            Told += "failed " + failed->error_category() + ", ";
        } else if (const auto ask = TryUnpack<AskForDownloadEventData>(event)) {
            Told += ask->action() + " " + ask->prompt() + ask->skip_reason() + ", ";
        } else if (const auto download = TryUnpack<AssetDownloadEventData>(event)) {
            Told += download->phase() + " " + download->download_name() +
                    (download->succeeded() ? "done" : "") + ", ";
        }
    }

    localserver::Server _server;
    ui::TestInterface _interface{{{"SimpleDialog.xml", "<ui:Document><AnyDialog/></ui:Document>"}},
                                 ui::TestInterface::Outputs::None,
                                 Served.Settings()};
    ui::ScreenManager* _screens = nullptr;
    engine::GameServices _services;
    ui::StandardButtons _answered;
};

TEST(Behaviour_EnsureDownload, ContinuesOnceTheContentIsDownloaded) {
    // The device is shared by all cases, so the real function is kept here to be put back after
    // those that fake a full disk.
    const auto freeBytes = engine::Device::Current().GetFreeBytes;
    // Cuts the transfer of the large bundle. With 1 only one transfer is cut, and the download
    // recovers without a dialog; -1 keeps cutting until a call with 0 ends the fault.
    const auto breakOff = [](Flow& flow, int times) {
        flow.Served.Server.SetFault(flow.Served.BundleOf("large"), Fault::Cut, times);
    };
    // Break runs before the step starts and Mend before each click. In Told, a failed attempt
    // normally shows start, failed and complete, but a full disk shows only the failure, because
    // it is detected before the download is timed.
    const struct {
        const char* Name;
        std::function<void(Flow&)> Break, Mend;
        const char *Seen, *Told;
    } cases[] = {
        {"nothing wrong", {}, {}, "", "start , complete done, "},
        {"interrupted once",
         [&](Flow& flow) { breakOff(flow, 1); },
         {},
         "",
         "start , complete done, "},
        {"broken off", [&](Flow& flow) { breakOff(flow, -1); },
         [&](Flow& flow) { breakOff(flow, 0); }, "Retry",
         "start , failed Network, complete , start , complete done, "},
        {"not there",
         [](Flow& flow) { flow.Service().RequestRedirect.ForceNotFoundBundles = true; },
         [](Flow& flow) { flow.Service().RequestRedirect.ForceNotFoundBundles = false; }, "Retry",
         "start , failed Http, complete , start , complete done, "},
        {"altered",
         [](Flow& flow) {
             // Flipping one bit keeps the length the same, so the change can be noticed only by
             // checking the content.
             std::string bytes = flow.Served.Read(flow.Served.BundleOf("large"));
             bytes.back() ^= 1;
             flow.Served.Server.Put(flow.Served.BundleOf("large"), bytes);
         },
         [](Flow& flow) {
             // Break replaced only the server's copy, so Read still returns the original bytes to
             // put back.
             const std::string bundle = flow.Served.BundleOf("large");
             flow.Served.Server.Put(bundle, flow.Served.Read(bundle));
         },
         "Retry", "start , failed DataProcessing, complete , start , complete done, "},
        {"no room",
         [](Flow&) { engine::Device::Current().GetFreeBytes = [](const auto&) { return 0; }; },
         [&](Flow&) { engine::Device::Current().GetFreeBytes = freeBytes; }, "Settings Quit Retry",
         "failed DiskFull, start , complete done, "},
        {"the disk is still full at the first retry",
         [](Flow&) { engine::Device::Current().GetFreeBytes = [](const auto&) { return 0; }; },
         [&, dialogs = 0](Flow&) mutable {
             // The counter lives in the stored lambda and persists between clicks. At the first
             // dialog it becomes 1 and the disk stays full, so Retry fails again; at the second it
             // becomes 2 and the space returns before the click.
             if (++dialogs == 2) engine::Device::Current().GetFreeBytes = freeBytes;
         },
         "Settings Quit Retry, Settings Quit Retry",
         "failed DiskFull, failed DiskFull, start , complete done, "},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.Name);
        Flow flow;
        if (test.Break) test.Break(flow);
        // Set only when there is something to mend, because calling an empty std::function throws.
        if (test.Mend) flow.BeforeClick = [&] { test.Mend(flow); };
        // Enough for the longest case, which shows two dialogs. Clicks that are left over don't
        // matter here.
        flow.Clicks = {"Retry", "Retry"};
        Behaviour_EnsureDownload step("Sim", {"large/b"});
        EXPECT_EQ(flow.Run(step), Succeeded);
        EXPECT_EQ(base::Join(flow.Seen, ", "), test.Seen);
        EXPECT_EQ(flow.Told, test.Told);
        // Interactive time is expected exactly in the cases with a Mend, which are also the ones
        // that show a dialog.
        EXPECT_EQ(step.InteractiveTime() > base::Ticks::zero(), test.Mend != nullptr);
        EXPECT_TRUE(flow.Service().Manager().AreDownloaded({"large/b"}));
    }
    // The checks in the loop are EXPECT, so a failed one doesn't keep this line from running.
    engine::Device::Current().GetFreeBytes = freeBytes;
}

TEST(Behaviour_EnsureDownload, DoesNotKeepTheDownloadManagerAlive) {
    std::weak_ptr<downloads::DownloadManager> manager;
    {
        Flow flow;
        manager = flow.Service().Manager().weak_from_this();
        Behaviour_EnsureDownload step("Sim", {"large/b"});
        // A single tick leaves the download under way when the step and then the flow are
        // destroyed.
        EXPECT_EQ(step.Tick(GameStateManager::Instance()->Context()), Running);
    }
    // Drops callbacks that are still queued, since they could hold references of their own.
    base::MainThread::Clear();
    EXPECT_TRUE(manager.expired());
}

TEST(Behaviour_RunStatusSweep, DoesNotKeepThePlatformClientAlive) {
    std::weak_ptr<platform::Root> root;
    {
        // Nobody logs in here, and the step is expected to stay Running throughout, even once the
        // content is initialized.
        Flow flow({}, false);
        root = ZEK::CurrentRoot()->weak_from_this();
        Behaviour_RunStatusSweep step;
        const auto content = engine::AddressableManager::Instance().EnsureInitializationStarted();
        // IsDone adds 0 until the content is ready and 1 per round from then on. The loop
        // therefore runs the round in which it becomes ready and two more, which gives the step
        // time to react before it is destroyed.
        for (int after = 0; after < 3; after += content.IsDone()) {
            ASSERT_EQ(step.Tick(GameStateManager::Instance()->Context()), Running);
            flow.Frame();
        }
    }
    base::MainThread::Clear();
    EXPECT_TRUE(root.expired());
}

TEST(Behaviour_AskForDownload, AsksOncePerVersionAndOnlyBeforeLargeDownloads) {
    const std::string yes = AskForDownloadStrings::ConfirmButton,
                      no = AskForDownloadStrings::DeclineButton,
                      exit = AskForDownloadStrings::RedeclineButton;
    const std::string version = engine::Device::Current().AppVersion;
    // ConfirmedVersion is the stored preference before the step and ConfirmedThen the one after
    // it. A different version such as "0.1" leads to a new question, while the current one skips
    // it. Confirming the first prompt stores the version; confirming the second downloads too but
    // leaves the preference empty. Declining twice still counts as Succeeded, and only a missing
    // set makes the step fail.
    const struct {
        const char* Name;
        std::vector<std::string> LaunchKeys;
        std::string ConfirmedVersion;
        std::deque<std::string> Clicks;
        BehaviourStatus Status;
        bool Downloads;
        std::string ConfirmedThen, Told;
    } cases[] = {
        {"agrees",
         {"large/b"},
         "0.1",
         {yes},
         Succeeded,
         true,
         version,
         "ask first, confirm first, start launch, complete launchdone, "},
        {"asked before",
         {"large/b"},
         version,
         {},
         Succeeded,
         false,
         version,
         "skip already_confirmed, "},
        {"little", {"small/a"}, "", {}, Succeeded, false, "", "skip too_small, "},
        {"hesitates",
         {"large/b"},
         "",
         {no, yes},
         Succeeded,
         true,
         "",
         "ask first, decline first, ask second, confirm second, start launch, complete "
         "launchdone, "},
        {"declines",
         {"large/b"},
         "",
         {no, exit},
         Succeeded,
         false,
         "",
         "ask first, decline first, ask second, decline second, "},
        {"unknown key",
         {"none"},
         "",
         {},
         Succeeded,
         false,
         "",
         "failed InvalidKey, skip too_small, "},
        {"no set", {}, "", {}, Failed, false, "", ""},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.Name);
        Flow flow(test.LaunchKeys);
        // Has to follow the construction of the flow, which deletes all preferences.
        engine::Preferences::SetString("last_ask_for_download_confirmation_version",
                                       test.ConfirmedVersion);
        flow.Clicks = test.Clicks;
        const auto sweep = std::make_shared<Behaviour_RunStatusSweep>();
        // The asking step receives this sweep, which has to be finished first.
        ASSERT_EQ(flow.Run(*sweep), Succeeded);
        // Forgets what the sweep reported, so that Told covers the asking step alone.
        flow.Told.clear();
        Behaviour_AskForDownload step(sweep);
        EXPECT_EQ(flow.Run(step), test.Status);
        // Leftover clicks would mean that an expected prompt never appeared.
        EXPECT_TRUE(flow.Clicks.empty());
        EXPECT_EQ(flow.Told, test.Told);
        EXPECT_EQ(flow.Service().Manager().AreDownloaded({"large/b"}), test.Downloads);
        EXPECT_EQ(engine::Preferences::GetString("last_ask_for_download_confirmation_version"),
                  test.ConfirmedThen);
    }
}

// The suffix goes right after the file name, wherever that is: before the query in "x.json?v=1",
// but inside the query when a path parameter names the file, where it ends at the next "&" or at
// the end of the URL.
TEST(DownloadRequestRedirect, ChangesTheUrlToAMissingFile) {
    const std::pair<const char*, const char*> cases[] = {
        {"https://cdn/b/x.bundle", "https://cdn/b/x.bundle.missing"},
        {"https://cdn/x.json?v=1", "https://cdn/x.json.missing?v=1"},
        {"https://cdn/get?path=/x.bundle&v=1", "https://cdn/get?path=/x.bundle.missing&v=1"},
        {"https://cdn/get?path=/x.bundle", "https://cdn/get?path=/x.bundle.missing"},
    };
    for (const auto& [url, missing] : cases) {
        EXPECT_EQ(DownloadRequestRedirect::ForceNotFound(url), missing);
    }
}

TEST(DownloadInfoManager, FollowsTheDownloadConfigOfTheServer) {
    using namespace platform;
    TestClient client({CreateManager<NotificationsManager>, CreateManager<DownloadInfoManager>});
    auto& manager = client.Get<DownloadInfoManager>();
    const auto ready = manager.WaitUntilReady();
    // Both entries use the ID "launch", and "hud" is a key as well as a label. The expected result
    // has the keys of the "menu" entry only, with "hud" listed once and in sorted order.
    for (const char* key : {"menu", "other"}) {
        norvu_ui::assets::corvane::client::Download download;
        download.set_i_d("launch");
        download.add_keys(key);
        download.add_keys("hud");
        download.add_labels("hud");
        client.Assets.Put("corvane", key, download);
    }
    // The manager must not report ready before the assets are loaded.
    EXPECT_FALSE(ready.IsDone());
    client.LoadAssets();
    EXPECT_NO_THROW(ready.Get());
    EXPECT_EQ(manager.GetDownloadEntry("launch")->Keys, (std::vector<std::string>{"hud", "menu"}));

    norvu_ui::services::corvane::common::v1::FailDownloadNotification failure;
    failure.set_download_id("launch");
    // Two downloads of "launch" pass and the third fails, once. In the loop below "other" neither
    // fails nor counts, so the failure falls on the fourth call and the fifth passes again:
    // "...x.".
    failure.set_after_downloads(2);
    NotificationsManager::Notification push;
    localserver::Pack(failure, push);
    client.Get<NotificationsManager>().InternalNotify(push);
    // Runs the work queued on the main thread, so that the notification is handled before the
    // first download is tried.
    base::MainThread::Pump();
    std::string failed;
    for (const char* download : {"launch", "other", "launch", "launch", "launch"}) {
        failed += manager.TryConsumeInjectedFailure(download) ? "x" : ".";
    }
    EXPECT_EQ(failed, "...x.");
}

}  // namespace
}  // namespace game
