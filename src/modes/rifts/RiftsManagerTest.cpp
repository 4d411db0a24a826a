#include "modes/rifts/RiftsManager.h"

#include "economy/brokerage/SimpleBrokerage.h"
#include "localserver/RiftsService.h"
#include "localserver/trials.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/testing/MissionsTest.h"

namespace modes {
namespace {

using namespace std::chrono_literals;
using platform::Parse;

class RiftsManagerTest : public missions::MissionsTest {
protected:
    RiftsManagerTest() : MissionsTest({platform::CreateManager<RiftsManager>}) {
        client.Server.Get<localserver::RiftsService>();
        client.Assets.Put("server-rifts", "rifts",
                          Parse<localserver::RiftSchedule>(
                              "mission_i_ds: 'harbor_rifts_tide' every_minutes: 60 "
                              "open_minutes: 40"));
        LoadContent();
        Login();
    }

    std::map<std::string, platform::LocalNotificationMetadata> Triggers() {
        std::map<std::string, platform::LocalNotificationMetadata> triggers;
        rifts.GetLocalNotificationMetadata(triggers).Get();
        return triggers;
    }

    RiftsManager& rifts = client.Get<RiftsManager>();
};

TEST_F(RiftsManagerTest, NotificationsFollowTheNextRiftAndTheEndOfTheOneBegun) {
    while (rifts.ActiveRiftMissionIDs().empty()) {
        rifts.OnLogin().Get();
        if (rifts.ActiveRiftMissionIDs().empty()) client.Clock.Advance(10min);
    }
    const auto next = rifts.NextRiftAvailableAt();
    ASSERT_TRUE(next);
    EXPECT_EQ(Triggers().size(), 1);
    EXPECT_EQ(Triggers()[RiftsManager::NextRiftTrigger].TriggerTime, *next);

    missions.StartMission("harbor_rifts_tide").Get();
    EXPECT_EQ(Triggers()[RiftsManager::RiftExpiryTrigger].TriggerTime, *next - 20min);
    rifts.OnLogout().Get();
    EXPECT_TRUE(Triggers().empty());
}

TEST_F(RiftsManagerTest, AnOpenedRiftIsShownEvenIfItsMissionIsUnknown) {
    const auto show = [this](const char* id) {
        const auto entries = rifts.TryGetPresentationEntry(
            std::make_shared<economy::SimpleBrokerageEntry>("mact", id, 1), 1);
        platform::RunFramesUntil([&] {
            client.Root->Update();
            return entries.IsDone();
        });
        return entries.Get() ? entries.Get()->at(0)->Title : "none";
    };
    EXPECT_EQ(show("harbor_rifts_tide"), "Tide Rift");
    EXPECT_NE(show("lost_rifts_x"), "");
    EXPECT_EQ(show("harbor-lights"), "none");
}

}  // namespace
}  // namespace modes
