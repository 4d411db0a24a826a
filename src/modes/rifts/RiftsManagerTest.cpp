/*
 * Runs the rift manager against a server inside the test process and checks what it schedules on
 * the phone and what it shows the player. The fixture supplies the configuration of push
 * notifications and a schedule with a single rift, then logs in, so its tests start with loaded
 * content. Announced turns the pending notifications into one string for comparison. The last test
 * uses a bare client instead, because it is about a login before any content exists.
 */
#include "modes/rifts/RiftsManager.h"

#include "base/Files.h"
#include "base/TestFolder.h"
#include "base/testing/Waiting.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "engine/services/DesktopNotificationCenter.h"
#include "localserver/PackConfig.h"
#include "localserver/PushNotificationsService.h"
#include "localserver/RiftsService.h"
#include "localserver/trials.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/testing/MissionsTest.h"
#include "platform/core/ClockManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/push/PushNotificationsManager.h"

namespace modes {
namespace {

using namespace std::chrono_literals;
using platform::Parse;

class RiftsManagerTest : public missions::MissionsTest {
protected:
    RiftsManagerTest()
        : MissionsTest({platform::CreateManager<platform::PushNotificationsManager>,
                        platform::CreateManager<RiftsManager>}) {
        // Members are initialized before this body runs, so phone already exists here. It is
        // installed before the login, so that Announced can read what is scheduled from then on.
        engine::NotificationCenter::SetCurrent(phone);
        client.Server.Get<localserver::RiftsService>();
        client.Server.Get<localserver::PushNotificationsService>();
        const std::string config = base::ReadFile("content/config/push_notifs.json");
        const base::TestFolder folder;
        base::WriteFile(folder / "push_notifs.chunk",
                        localserver::ReadConfig(config).SerializeAsString());
        client.Assets.Load(folder / "");
        client.Assets.Put(
            "server-rifts", "rifts",
            Parse<localserver::RiftSchedule>("mission_i_ds: 'harbor_rifts_tide' every_minutes: 60 "
                                             "open_minutes: 40"));
        LoadContent();
        Login();
    }

    /// Lists the scheduled notifications about rifts, with the minutes until each of them.
    std::string Announced() {
        std::string text;
        for (const auto& [id, item] : phone->Schedule()) {
            // The search is case-sensitive. It matches both "A rift has opened" and "The rift is
            // closing", and drops notifications about other things.
            if (item.Notification.Title.find("rift") == std::string::npos) continue;
            text += item.Notification.Title + " in " + std::to_string(item.Delay / 1min) + ". ";
        }
        return text;
    }

    const std::shared_ptr<engine::DesktopNotificationCenter> phone =
        std::make_shared<engine::DesktopNotificationCenter>();
    RiftsManager& rifts = client.Get<RiftsManager>();
};

TEST_F(RiftsManagerTest, SchedulesNotificationsForTheNextRiftAndTheCurrentOnesEnd) {
    // A step of 10 minutes can't jump over the 40 minutes in which a rift is open. The login is
    // repeated after each step, so that the manager looks at the new time.
    while (rifts.ActiveRiftMissionIDs().empty()) {
        rifts.OnLogin().Get();
        if (rifts.ActiveRiftMissionIDs().empty()) client.Clock.Advance(10min);
    }
    client.Get<platform::PushNotificationsManager>().RescheduleLocalNotifications().Get();
    const auto next = rifts.NextRiftAvailableAt();
    ASSERT_TRUE(next);
    const auto left = (*next - client.Get<platform::ClockManager>().ServerNow()) / 1min;
    const std::string opens = "A rift has opened in " + std::to_string(left) + ". ";
    EXPECT_EQ(Announced(), opens);

    // The rift closes 20 minutes before the next one opens, and the player is notified half an hour
    // in advance.
    missions.StartMission("harbor_rifts_tide").Get();
    // The notifications may change some time after the mission has started, so poll for it.
    WaitFor([&] { return Announced() != opens; });
    // With 55 minutes left until the next opening, the current rift closes in 35 and the warning
    // is due in 5, which is 55 - 50.
    EXPECT_EQ(Announced(), "The rift is closing in " + std::to_string(left - 50) + ". " + opens);
    rifts.OnLogout().Get();
    client.Get<platform::PushNotificationsManager>().RescheduleLocalNotifications().Get();
    EXPECT_EQ(Announced(), "");
}

TEST_F(RiftsManagerTest, AnOpenedRiftIsShownEvenIfItsMissionIsUnknown) {
    const auto show = [this](const char* id) {
        const auto entries = rifts.TryGetPresentationEntry(
            std::make_shared<economy::SimpleBrokerageEntry>("mact", id, 1), 1);
        // The entry may take several frames, so the client is updated until the task is done.
        base::RunFramesUntil([&] {
            client.Root->Update();
            return entries.IsDone();
        });
        return entries.Get() ? entries.Get()->at(0)->Title : "none";
    };
    EXPECT_EQ(show("harbor_rifts_tide"), "Tide Rift");
    EXPECT_NE(show("lost_rifts_x"), "");
    EXPECT_EQ(show("harbor-lights"), "none");
}

TEST(RiftsManager, DoesNotDelayTheLoginUntilConfigDataArrives) {
    platform::TestClient client({platform::CreateManager<platform::NotificationsManager>,
                                 platform::CreateManager<platform::PushNotificationsManager>,
                                 platform::CreateManager<RiftsManager>});
    client.Server.Get<localserver::RiftsService>();
    // Nothing has loaded assets at this point, so a login that waited for them would not get done.
    const auto login = client.Get<RiftsManager>().OnLogin();
    base::RunFramesUntil([&] { return login.IsDone(); });
}

}  // namespace
}  // namespace modes
