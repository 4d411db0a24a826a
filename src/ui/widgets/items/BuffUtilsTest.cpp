/*
 * Covers the conversion of a preview and the live list of a mission's buffs. The first test builds
 * a preview by hand and flattens the three resulting lists into one string with targets and
 * durations. The second goes the whole way: the local server sets two active buffs, the client
 * receives them, and the subscribed list must shrink when the clock passes the end of one.
 */
#include "ui/widgets/items/BuffUtils.h"

#include <gtest/gtest.h>

#include "localserver/BuffsService.h"
#include "missions/testing/MissionsTest.h"
#include "modes/fighting/FightBuffsPreview.h"
#include "modes/fighting/FightingManager.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

namespace ui {
namespace {

TEST(BuffUtils, ListsEachBuffOnceUnderItsTarget) {
    platform::TestClient client({platform::CreateManager<platform::BuffsManager>});
    const auto buff = [](const std::string& name) {
        return platform::Parse<zek::assets::buffs::common::BuffInstancesContainer>(
            "buffs {presentable {name_localized {translated: '" + name + "'}}}");
    };
    modes::FightBuffsPreview preview;
    preview.FightBuffs = buff("storm");
    // The only buff here with a duration, because it is the only one added as an activated buff.
    preview.RightTeamBuffs.ActiveTeamBuffs.push_back(
        std::make_shared<const platform::ActiveBuffs::Buff>(
            platform::Parse<platform::ActiveBuffs::Buff>(
                "buff_instance {presentable {name_localized {translated: 'drink'}}}"
                "duration {value {duration_remaining: 2}}")));
    preview.LeftTeamBuffs.TeamBuffs = buff("banner");
    // The same name as the team buff but on the bench hero's gear, so "banner" must be listed
    // twice with different targets.
    preview.LeftTeamBuffs.BenchCharacterBuffs.GearBuffs = buff("banner");
    const auto all = BuffUtils::ConvertPreviewToBuffDataCollection(
        preview, client.Get<platform::BuffsManager>());
    std::string text;
    for (const auto* const list : {&all.BothTeamBuffs, &all.LeftTeamBuffs, &all.RightTeamBuffs}) {
        for (const BuffItemData& item : *list) {
            // The digits are the enum values: for the team 0 is both, 1 left and 2 right; for the
            // character 0 is both, 1 main and 2 bench. "banner 12" is thus a buff of the left
            // team's bench hero.
            text += item.Name + " " + std::to_string(int(item.Target.TeamTarget)) +
                    std::to_string(int(item.Target.CharacterTarget)) +
                    (item.Duration ? " lasts, " : ", ");
        }
        text += "| ";
    }
    EXPECT_EQ(text, "storm 00, | banner 10, banner 12, | drink 20 lasts, | ");
}

class ListedBuffs : public missions::MissionsTest {
protected:
    ListedBuffs() : MissionsTest({platform::CreateManager<modes::FightingManager>}) {
        // BuffUtils finds its managers through GameUIManager, not through arguments, so the
        // client's root has to be in that store before anything is subscribed.
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    }
    // Removes the shared instance so that its store does not carry this client over into another
    // test.
    ~ListedBuffs() override { GameUIManager::Destroy(); }
};

TEST_F(ListedBuffs, LeaveTheListOnceTheyExpire) {
    client.Assets.Put("missions", "m", platform::Parse<missions::Mission>("i_d: 'm'"));
    client.LoadAssets();
    Login();
    const auto active = [](const std::string& name, const std::string& duration) {
        return "activated_buff_instances {buff_instance {instance_i_d: '" + name +
               "' presentable {name_localized {translated: '" + name +
               "'}}} target_type: 'mission' target_i_d: 'm' duration {" + duration + "}} ";
    };
    // One hour ahead of the current time, the same span by which the clock is advanced below.
    const int64_t end = base::Clock::Now().UnixSeconds() + 3600;
    const auto buffs = platform::Parse<zek::services::buffs::common::ActiveBuffs>(
        active("drink", "time {end_time {seconds: " + std::to_string(end) + "}}") +
        active("flag", "endless {}"));
    client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
        client.Server.Get<localserver::BuffsService>().Set(player, buffs);
    });
    // The buffs must have reached the client before the subscription, because the first list is
    // checked right after it.
    AwaitPushes();

    std::string names;
    const auto listing =
        BuffUtils::GetMissionBuffsObservable(Open("m")).Subscribe([&](const BuffItems& items) {
            // Each emission is a complete list, so the names start over instead of adding up.
            names.clear();
            for (const BuffItemData& item : items) names += item.Name + " ";
        });
    EXPECT_EQ(names, "drink flag ");
    // Reaches the end time of "drink" exactly. "flag" has an endless duration and must stay. The
    // wait allows for the expiry being delivered later than the clock change.
    client.Clock.Advance(std::chrono::hours(1));
    WaitFor([&] { return names == "flag "; });
}

}  // namespace
}  // namespace ui
